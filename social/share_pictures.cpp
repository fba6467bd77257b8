// Shares with a picture: a card of a moment, or the screen as it is.
#include <utility>

#include "ads/google_ads_manager.h"
#include "base/numbers.h"
#include "core/ddol.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "platform/services.h"
#include "remote/firebase_manager.h"
#include "social/share_card_renderer.h"
#include "social/share_cards.h"
#include "social/share_manager.h"
#include "social/share_phrases.h"
#include "social/share_pop_manager.h"

namespace QV {

using engine::Guard;
using Policy::ShareCards, Policy::SharePhrases, Policy::Text;

namespace {

// Both are waited in engine::Seconds, while the delay before a card uses RealSeconds.
constexpr float kSettle = 0.1f, kUntilPreview = 0.8f;  // before a screenshot, and after it
// Shares of the screen height that the sheet is taken to cover. The last two bound what is
// believed of a stored value.
constexpr float kUsualCoverAndroid = 0.62f, kUsualCover = 0.45f, kLeastCover = 0.2f, kMostCover = 0.8f;
// Kept as a whole number of thousandths: a cover of 0.45 is stored as 450.
constexpr Stored<int> kCover{"share_sheet_cover_pm"};

double Now() { return engine::Time::real_now(); }

// The strip behind the banner is on no screenshot.
class StripHidden {
 public:
  // Keeps the manager only if the strip is visible now, so the destructor brings back only what
  // this object hid.
  explicit StripHidden(const Ref<QVGoogleAdsManager>& ads)
      : ads_(ads && ads->Banner_Background_Visible() ? ads : Ref<QVGoogleAdsManager>()) {
    if (ads_) ads_->Hide_GAD_Banner_Ad_View_Background();
  }
  ~StripHidden() {
    if (ads_) ads_->Show_GAD_Banner_Ad_View_Background();
  }
  // A copy would show the strip again while the original still needs it hidden.
  StripHidden(const StripHidden&) = delete;
  bool was_shown() const { return static_cast<bool>(ads_); }

 private:
  Ref<QVGoogleAdsManager> ads_;
};

}  // namespace

// --- cards

bool QVShareManager::Share_Card(const Moment& moment, std::string_view from, bool consumes_fresh) {
  // Returns true once the tap is dealt with and false when no card could be made. Callers use
  // false to fall back to another share, so an exception counts as false too.
  return Guard("QVShareManager.Share_Card", false, [&] {
    if (!QVShareCards::Enabled(qvP)) return false;
    // A repeated tap is reported as handled; false would make the caller open a text share on top
    // of the card.
    if (Repeats(card_started_at, "card_ignored", from)) return true;
    const auto phrase = QVSharePhrases::Next(qvP);
    const auto card = QVShareCardRenderer::Render(qvP, moment, qvP->dark_mode, phrase.Text);
    // Nothing of this manager has changed yet, so a failed card leaves the running share intact,
    // and the two seconds don't start either.
    if (!card) return false;
    // card_phrase is set even when the phrase is empty: PresentShareView takes its presence as the
    // sign of a card. It is cleared once the sheet opens, while completion_phrase_id lives on
    // until the answer.
    card_phrase = phrase;
    completion_phrase_id = phrase.Id;
    target = card;
    card_started_at = share_trigger_at = Now();
    medal_moment_share = QVShareCards::Claims_Just_Earned(moment);
    medal_moment_level = medal_moment_share ? moment.Level : 0;
    sharing_screenshot = true;
    Log_Share_Event("card", "kind=" + moment.Kind + " from=" + std::string(from) + " phrase=" + phrase.Id + " " +
                                ShareCards::Encode(moment));
    if (qvP->qv_firebase_manager)
      qvP->qv_firebase_manager->LogFirebaseAnalyticsEventPair("share_pressed", "path", ShareCards::PathFor(moment.Kind),
                                                              "phrase", phrase.Id);
    if (consumes_fresh) QVShareCards::Mark_Shared();
    PresentShareView();
    return true;
  });
}

// The opener must be set before the card is tried, since both the card's message and the text
// fallback are composed from this manager's state. The card doesn't use up the latest fresh one,
// as the moment was chosen by the caller.
void QVShareManager::Share_Moment_Card(const Moment& moment, std::string_view from, const MaybeText& opener) {
  moment_opener = opener && !opener->empty() ? opener : std::nullopt;
  if (!Share_Card(moment, from, false)) Share_App();
}

bool QVShareManager::Share_Latest_Card(std::string_view from) {
  return Share_Card(QVShareCards::Latest_Or_Progress(qvP), from);
}

void QVShareManager::Share_Card_After(const Moment& moment, float delay, std::string_view from,
                                      std::function<void()> fallback) {
  // Has its own time, apart from the one in Share_Card. Sharing one would make the delayed card
  // look like a second tap whenever the delay is under two seconds.
  if (Repeats(card_after_requested_at, "card_after_ignored", from)) return;
  card_after_requested_at = Now();
  Run(Card_After(*this, moment, delay, std::string(from), std::move(fallback)));
}

// The routine outlives the call that started it, so the moment, the source and the fallback are
// taken by value; a string_view could dangle after the wait.
engine::Routine QVShareManager::Card_After(QVShareManager& self, Moment moment, float delay, std::string from,
                                           std::function<void()> fallback) {
  if (delay > 0) co_await engine::RealSeconds{delay};
  if (!self.Share_Card(moment, from) && fallback) Guard("QVShareManager.Share_Card_After/fallback", fallback);
}

// Looks at the same card Share_Latest_Card would send, without drawing it. Disabled cards, a card
// that claims nothing and a failure all give 0.
int QVShareManager::Latest_Card_Claim_Level() {
  return Guard("QVShareManager.Latest_Card_Claim_Level", 0, [this] {
    if (!QVShareCards::Enabled(qvP)) return 0;
    const Moment latest = QVShareCards::Latest_Or_Progress(qvP);
    return QVShareCards::Claims_Just_Earned(latest) ? latest.Level : 0;
  });
}

// --- screenshots

void QVShareManager::Share_Medal(float settle_delay) {
  // Screenshot_Success_Share uses the same time, so a tap on either blocks the other for two
  // seconds.
  if (Repeats(capture_requested_at, "capture_ignored", "medal")) return;
  capture_requested_at = share_trigger_at = Now();
  completion_phrase_id.reset();
  Log_Share_Event("medal_tap", "settle_delay=" + Text(settle_delay));
  const Moment medal = QVShareCards::Medal_Moment(qvP);
  // Settled at the tap, because the text is composed only after the capture and its waits.
  medal_moment_share = QVShareCards::Claims_Just_Earned(medal);
  medal_moment_level = medal_moment_share ? medal.Level : 0;
  sharing_screenshot = true;
  Log_Event("share_medal_pressed", "share_medal_pressed");
  Log_Event_Text("share_pressed", "path", "medal");
  Run(RecordFrame(*this, settle_delay));
}

void QVShareManager::Screenshot_Success_Share() {
  if (Repeats(capture_requested_at, "capture_ignored", "screenshot")) return;
  capture_requested_at = share_trigger_at = Now();
  completion_phrase_id.reset();
  Log_Event_Text("share_pressed", "path", "screenshot");
  Log_Share_Event("screenshot_tap", "");
  sharing_screenshot = true;
  TakeScreenshot();
}

void QVShareManager::TakeScreenshot() { Run(RecordFrame(*this, 0)); }

// Waits, captures the screen, waits again and then presents. Other shares may start during any of
// the waits, so the routine keeps its own pointer to the capture and compares it with target
// before going on.
engine::Routine QVShareManager::RecordFrame(QVShareManager& self, float settle_delay) {
  if (settle_delay > 0) co_await engine::Seconds{settle_delay};
  engine::PicturePtr capture;
  {
    // Lives across the waits below and goes at the end of the block or at the early co_return, so
    // the strip comes back on both ways out.
    const StripHidden strip(self.qvP->qv_google_ads_manager);
    co_await engine::Seconds{kSettle};
    // The screen is read when the frame has been drawn, after the strip has had time to disappear.
    co_await engine::FrameEnd{};
    capture = self.target = Guard("QVShareManager.RecordFrame.read", engine::PicturePtr(), engine::Screen::Capture);
    if (!capture) co_return self.Abort_Capture(false);
    self.Log_Share_Event("capture", "size=" + Text(capture->width()) + "x" + Text(capture->height()) +
                                        " format=RGBA32 ad_backing_was_showing=" + Text(strip.was_shown()) +
                                        " settle_delay=" + Text(settle_delay));
    co_await engine::Seconds{kUntilPreview};
  }
  // Another picture in target means that a newer share took over; an empty target means that
  // Release_Capture was called. Either way this capture must not be presented.
  if (self.target != capture) co_return self.Abort_Capture(self.target != nullptr);
  self.PresentShareView();
}

void QVShareManager::Release_Capture() { target.reset(); }

// After a newer share took over, the flags and the phrase describe that share, so they are left
// alone. Otherwise they are cleared, or the next share would inherit this one's claim.
void QVShareManager::Abort_Capture(bool superseded) {
  Log_Share_Event("capture_aborted",
                  superseded ? "superseded by a newer share" : "the capture was released or failed before the sheet");
  if (superseded) return;
  moment_opener.reset();
  card_phrase.reset();
  sharing_screenshot = medal_moment_share = false;
  medal_moment_level = 0;
}

// --- the preview and the sheet

void QVShareManager::PresentShareView() {
  using Kind = QVSharePopManager::Kind;
  // Only one preview stands at a time. Back_Pressed also clears sharing_screenshot through
  // Preview_Gone, which is why the flag is set again below.
  if (preview) preview->Back_Pressed();
  const bool shown = Guard("QVShareManager.PresentShareView", false, [&] {
    const auto& sheet = *platform::Services::Get().share_sheet;
    // Read before the preview is built, so that its placement uses the newest measure.
    if (const auto cover = sheet.Cover()) Remember_Sheet_Cover(*cover);
    const Kind kind = !card_phrase                       ? Kind::Screenshot
                      : QVShareCardRenderer::Last_Was_V2 ? Kind::UprightCard
                                                         : Kind::TiltedCard;
    preview = QVSharePopManager::Show(target, kind, Sheet_Cover_Expected());
    sharing_screenshot = true;
    return Show_Sharing_View_To_User();
  });
  if (shown) return;
  // Removed at once, without the slide out, since no sheet opened over it.
  if (preview) preview->object().Destroy();
  Abort_Capture(false);
}

bool QVShareManager::Show_Sharing_View_To_User() {
  const bool opened = Guard("QVShareManager.Show_Sharing_View_To_User", [this] {
    // The medal claim goes in here, and a card's message is then built around that text by its
    // phrase. Both need the fields that are cleared below.
    std::string text = Compose_Share_Text(medal_moment_share, true, medal_moment_level);
    if (card_phrase) text = SharePhrases::MessageFor(*card_phrase, text);
    Open_Sheet({Share_Url_For_Current_Level(), Share_Subject_For_Current_Level(), text, target}, "screenshot");
  });
  // Open_Sheet sets ignoreFocus before it opens. If it failed, no answer can be counted on to lift
  // it again.
  if (!opened) qvP->qv_ddol->ignoreFocus = false;
  // These belong to one share and go whether or not the sheet opened. The picture and
  // completion_phrase_id stay for the preview and the answer.
  card_phrase.reset();
  moment_opener.reset();
  medal_moment_share = false;
  medal_moment_level = 0;
  return opened;
}

// Prefers the cover measured in this launch, then the stored one, then the usual one for the
// platform.
float QVShareManager::Sheet_Cover_Expected() {
  const float usual = engine::Device::Get().android() ? kUsualCoverAndroid : kUsualCover;
  if (measured_sheet_cover > 0) return measured_sheet_cover;
  return Guard("QVShareManager.Sheet_Cover_Expected", usual, [&] {
    const float stored = static_cast<float>(kCover.Get()) / 1000;
    // A stored 620 gives 0.62 and is kept for the launch. A stored 0 or 900 lies outside 0.2 to
    // 0.8 and gives the usual value, which is not kept, so a later measure still replaces it.
    return stored < kLeastCover || stored > kMostCover ? usual : *measured_sheet_cover = stored;
  });
}

void QVShareManager::Remember_Sheet_Cover(float cover) {
  constexpr float kSame = 0.005f;
  // Differences under half a percent of the screen aren't worth a save: after 0.620, a cover of
  // 0.623 changes nothing.
  if (std::fabs(cover - measured_sheet_cover) < kSame) return;
  measured_sheet_cover = cover;
  kCover.Set(Policy::RoundHalfEven(cover * 1000));
  ZSecurePrefs::Save();
}

}  // namespace QV
