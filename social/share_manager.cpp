// Sharing a text, and what comes of every share.
#include "social/share_manager.h"

#include <utility>

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/ddol.h"
#include "core/install.h"
#include "core/links.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/device.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "journal/rules/codes.h"
#include "platform/services.h"
#include "remote/firebase_manager.h"
#include "social/own_promos.h"
#include "social/rules/share_results.h"
#include "social/share_pop_manager.h"
#include "social/share_record.h"

namespace QV {

using engine::Guard;
using platform::ShareResult;
using Policy::ShareDestination, Policy::ShareReward, Policy::Text;

namespace {

// Compared with >=, so a tap exactly two seconds later is a new share.
constexpr double kRepeatTapSeconds = 2;

// 0 stands for no request, which is why Take_Pass_Share_Request refuses levels below 1.
PerLaunch<int> pass_share_requested_level;

}  // namespace

// The link is worked out at once and again after delays of 3 and 12, so a link that changes
// shortly after the start shows up in the log too.
void QVShareManager::OnEnable() {
  Check_QVP();
  Prefetch_Link_Preview();
  Once("Prefetch_Link_Preview", 3, [this] { Prefetch_Link_Preview(); });
  Once("Prefetch_Link_Preview_Late", 12, [this] { Prefetch_Link_Preview(); });
}

void QVShareManager::Log_Event(std::string_view name, std::string_view parameter) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent(name, parameter);
}

void QVShareManager::Log_Event_Text(std::string_view name, std::string_view parameter, std::string_view value) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEventParam(name, parameter, value);
}

// Only reads the time: the caller stores the new one once it accepts the tap. Ignored taps
// therefore don't lengthen the window: after a share at 10, a tap at 11.5 is dropped and one at 12
// goes through. The initial -100 lets the first tap pass.
bool QVShareManager::Repeats(double& at, std::string_view stage, std::string_view from) {
  const double now = engine::Time::real_now();
  if (now - at >= kRepeatTapSeconds) return false;
  Log_Share_Event(
      stage, (from.empty() ? "a second tap inside 2s" : "from=" + std::string(from) + " (a second tap inside 2s)"));
  return true;
}

// --- sending

void QVShareManager::Open_Sheet(const platform::Share& share, std::string_view path) {
  qvP->qv_ddol->ignoreFocus = true;  // nobody who comes back from there gets an ad
  Log_Share_Config(path, share);
  // Each sheet takes the next number. If sheet 1 answers after sheet 2 was opened, its 1 no longer
  // equals share_seq and Share_Result treats the answer as stale.
  platform::Services::Get().share_sheet->Open(
      share, [self = Ref(this), seq = ++share_seq](ShareResult result, const MaybeText& target) {
        if (self) self->Share_Result(result, target, seq);
      });
}

void QVShareManager::Share_App() {
  if (Repeats(text_share_at, "text_ignored")) return;
  text_share_at = share_trigger_at = engine::Time::real_now();
  // A text share carries no card phrase. An id left from an earlier card would otherwise be logged
  // with this share's result.
  completion_phrase_id.reset();
  Guard("QVShareManager.Share_App", [this] {
    // The text is composed before moment_opener is cleared, because Share_Moment_Card leaves its
    // opener set when it falls back to this method. Clearing it afterwards keeps it out of later
    // shares.
    const std::string text = Compose_Share_Text(false);
    moment_opener.reset();
    Open_Sheet({Share_Url_For_Current_Level(), Share_Subject_For_Current_Level(), text}, "direct");
  });
}

// Opens the other app by link, which brings no result back to Share_Result. The share is therefore
// counted, logged and rewarded right after the link is opened, and without an announcement.
void QVShareManager::Share_Via_Chip(std::string_view chip) {
  Guard("QVShareManager.Share_Via_Chip", [&] {
    const bool whatsapp = chip == "whatsapp";
    // An unknown chip is reported, and the player still gets the ordinary sheet.
    if (!whatsapp && chip != "messages") {
      QVReliability::Report("QVShareManager.Share_Via_Chip", "unknown chip '" + std::string(chip) + "'");
      return Share_App();
    }
    const std::string text = Text_With_Link("chip:" + std::string(chip));
    qvP->qv_ddol->ignoreFocus = true;
    // The text is one query value, so its spaces, ampersands and line breaks must be escaped or
    // the message would be cut or garbled.
    Open_Link((whatsapp ? "whatsapp://send?text=" : "sms:?body=") + Escape_Url(text));
    Count_Share();
    Log_Event("shared_to", whatsapp ? "whatsapp" : "message");
    Grant_Reward(chip, false);
  });
}

void QVShareManager::Copy_Share_To_Clipboard() {
  Guard("QVShareManager.Copy_Share_To_Clipboard", [this] {
    const std::string text = Text_With_Link("copy");
    engine::SetClipboard(text);
    // Reading the clipboard back is the only check that the copy worked. If the text differs,
    // nothing is counted here and the sheet opens instead, whose own answer then decides.
    if (engine::Clipboard() != text) {
      QVReliability::Report("QVShareManager.Copy_Share_To_Clipboard", "the clipboard did not retain the payload");
      return Share_App();
    }
    Count_Share();
    Log_Event("shared_to", "copy");
    Log_Event("share_validated", "share_validated");
    Grant_Reward("copy", false);
    if (qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Show_Announce_View("Copied!");
  });
}

// Chips and the clipboard have no separate field for a link, so it goes at the end of the text.
// With an empty link the text stays as it is, without a trailing space.
std::string QVShareManager::Text_With_Link(std::string_view path) {
  const std::string text = Compose_Share_Text(false), link = Share_Url_For_Current_Level();
  Log_Share_Config(path, {.text = text});
  return link.empty() ? text : text + " " + link;
}

// --- what came of it

void QVShareManager::Count_Share() {
  // Common to sheets, chips and copies, so the counters and the journal treat them alike. Call it
  // once for each completed share.
  QVShares::Note_Shared(*qvP);
  QVJourneyFunnel::Shared(qvP);
  QVJourneyFunnel::Offer_Taken_If_Asked(qvP, "share");
  QVJourneyFunnel::Promo_Acted(qvP, "share");
}

// Does nothing when the policy forbids the reward or the rule declines it, given whether the
// colors are already unlocked. The unlock comes before the announcement and the event, so both
// speak of something already done.
void QVShareManager::Grant_Reward(std::string_view provenance, bool tell) {
  if (!ShareReward::RewardIsAllowed("colour") || !ShareReward::ShouldGrant(true, QVPromos::Unlocked("colors"))) return;
  QVPromos::Unlock("colors");
  if (tell && qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Show_Announce_View("Colors unlocked!");
  Log_Event_Text("share_reward_granted", "provenance", provenance);
}

void QVShareManager::Log_Day_Of_Share() {
  std::string event = Policy::EventNames::DayUser(QVInstall::Day_Of_Life());
  // Days without an event name log nothing, rather than a bare "_share".
  if (event.empty()) return;
  event += "_share";
  Log_Event(event, event);
}

// An answer may come long after the player has shared something else: it counts, but what is on show then is not its.
void QVShareManager::Share_Result(ShareResult result, const MaybeText& target, int seq) {
  const bool stale = seq != share_seq;
  // With a newer sheet open, focus must stay ignored until that sheet answers.
  if (!stale) qvP->qv_ddol->ignoreFocus = false;
  Guard("QVShareManager.ShareResultCallback", [&] {
    // Indexed by the value of ShareResult, so the order here must follow that enum.
    constexpr const char* kNames[] = {"Unknown", "Shared", "NotShared"};
    const auto code = ShareDestination::Code(target);
    Log_Share_Event("result", "stale=" + Text(stale) + " result=" + kNames[static_cast<int>(result)] + " target_raw='" +
                                  target.value_or("(null)") + "' target_code=" + std::string(code) +
                                  " reward_already_granted=" + Text(QVPromos::Unlocked("colors")) +
                                  " reward_allowed=" + Text(ShareReward::RewardIsAllowed("colour")));
    if (result == ShareResult::Shared) {
      Count_Share();
      // completion_phrase_id belongs to the newest share, so a stale answer is logged without a
      // phrase instead of with the wrong one.
      const std::string phrase = stale ? "" : completion_phrase_id.value_or("");
      if (phrase.empty())
        Log_Event("share_validated", "share_validated");
      else if (qvP->qv_firebase_manager)
        qvP->qv_firebase_manager->LogFirebaseAnalyticsEventFlagParam("share_validated", "share_validated", "phrase",
                                                                     phrase);
      Log_Day_Of_Share();
      // Whether an answer proves that something was sent depends on the platform. The reward is
      // offered either way; only the provenance in the log differs.
      const bool completed = ShareReward::CallbackMeansCompleted(engine::Device::Get().android());
      Grant_Reward(completed ? "confirmed" : "selected", true);
    } else {
      Log_Event_Text("share_not_validated", "reason", Policy::ShareNotValidatedReason::Classify(target));
    }
    // Logged for unsuccessful answers as well, unlike the events above.
    Log_Event("shared_to", code);
  });
  if (stale) return;
  // The flag is off if the player has already closed the preview, and then there is nothing to
  // dismiss.
  if (std::exchange(sharing_screenshot, false) && preview) preview->Back_Pressed();
  completion_phrase_id.reset();
}

// --- from the pass screen to the menu

void QVShareManager::Request_Pass_Share(int level) {
  *pass_share_requested_level = level;
  // A level of 0 or less withdraws the request and lets the banner go as well.
  QVAdvertisingManager::Held_For_Pass_Share = level > 0;
}

// Any call uses up the request, even one for another level: after a request for 12, asking for 13
// gives false, and so does asking for 12 afterwards. The banner stays held until
// End_Pass_Share_Banner_Hold.
bool QVShareManager::Take_Pass_Share_Request(int level) {
  const int requested = std::exchange(*pass_share_requested_level, 0);
  return level > 0 && level == requested;
}

void QVShareManager::End_Pass_Share_Banner_Hold() { QVAdvertisingManager::Held_For_Pass_Share = false; }

}  // namespace QV
