#include "ads/house_ad_view.h"

#include "ads/banner_room.h"
#include "ads/house_ads.h"
#include "ads/rules/house_ads.h"
#include "base/numbers.h"
#include "core/ddol.h"
#include "core/icons.h"
#include "core/links.h"
#include "core/main_thread_dispatcher.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Screen, engine::Vec2;
using Ink = Widgets::Ink;
using Theme::Type;

constexpr int kUnderCards = 101;  // and the paid banner's strip, but under cards
constexpr Vec2 kCard{956, 480}, kStripCard{956, 160};
constexpr float kTitleUp = 60, kBodyDown = 60;
constexpr float kDisc = 96, kDiscIn = 116, kDiscDown = 40 + kDisc / 2;  // from the upper right corner

}  // namespace

Ref<QVHouseAdView> QVHouseAdView::Make(std::string_view format) {
  const Ref<engine::Object> root = engine::Object::Build("House_Ad", {}, [&](engine::Object& root) {
    auto& look = root.add<QVLightDarkModeController>();
    auto& view = root.add<QVHouseAdView>();
    view.format = format;
    const bool strip = view.Is_Strip();
    strip ? root.add<engine::Canvas>(engine::Stack::Scene, kUnderCards) : root.add<engine::Canvas>(engine::Stack::Ads);
    const Widgets all(root, look);
    auto& ground = all.Plate("Background", {}, {}, Ink::White, 1, 0);
    ground.catches_touches = true;
    auto& button = ground.object().add<engine::Button>();
    button.on_click = [&view] { view.Click_Pressed(); };
    button.costs = true;
    view.background = ground;
    view.page = all.Under(ground.object()).Box("Page", {}, {});
    const Widgets on = all.Under(*view.page);
    view.artwork = on.Picture("Artwork", {}, {}, {}, Ink::White);
    view.artwork->object().find<engine::Rect>()->Fill();

    view.card = on.Plate("Card", {}, strip ? kStripCard : kCard, Ink::Ground, 1, Theme::kCardCorner).object();
    const Widgets blank = on.Under(*view.card);
    blank.Words("Title", "House Ad", {0, strip ? 0 : kTitleUp}, strip ? Type::Row : Type::Title);
    if (strip) return;
    blank.Words("Body", "A blank card, for testers only.", {0, -kBodyDown}, Type::Text, Ink::Ink, Theme::kCardText);
    view.Add_Corner(all);
  });
  return root->find<QVHouseAdView>();
}

// One disc: it counts down, then it closes.
void QVHouseAdView::Add_Corner(const Widgets& all) {
  auto& disc = all.Plate("Corner", {}, {kDisc, kDisc}, Ink::Ground);
  disc.object().find<engine::Rect>()->set_anchors({1, 1}, {1, 1});
  const Widgets on = all.Under(disc.object());
  countdown_label = on.Words("Countdown", "", {}, Type::Row);
  close_x = on.Picture("Close", Icon("close"), {}, {kDisc * 0.6f, kDisc * 0.6f}, Ink::Ink).object();
  all.Press(disc.object(), [this] { Close_Pressed(); }).key = engine::Key::Back;
  corner = disc.object();
}

// --- each time it is shown

void QVHouseAdView::OnEnable() {
  Check_QVP();
  Apply_Safe_Area();
  Apply_Artwork();
  Start_Countdown();
}

void QVHouseAdView::Apply_Safe_Area() {
  const engine::Box2 safe = Screen::safe_area();
  const float unit = Screen::pixels_per_unit();
  const float below = safe.y / unit, above = (static_cast<float>(Screen::height()) - safe.y - safe.height) / unit;
  const auto ground = background->object().find<engine::Rect>(), inside = page->find<engine::Rect>();
  ground->Fill();
  inside->Fill();
  if (!Is_Strip()) return corner->find<engine::Rect>()->set_position({-kDiscIn, -kDiscDown - above});
  BannerRoom::Lay_Strip(*ground);
  inside->set_size({0, -below});
  inside->set_position({0, below / 2});
}

void QVHouseAdView::Apply_Artwork() {
  const bool blank = !Policy::HouseAdsCreativeOverride::UsesCampaign(QVHouseAds::Creative_Override());
  creative = blank ? "" : QVHouseAds::Creative_For(format);
  const int turn = QVHouseAds::Next_Creative_Turn();
  engine::PicturePtr picture;
  if (!creative.empty()) {
    const auto& artworks = QVHouseAds::Campaign(format).artworks;
    const int index = Policy::HouseAds::CreativeIndex(static_cast<int>(artworks.size()), turn);
    const std::string& name = artworks[static_cast<std::size_t>(index)];
    picture = engine::Picture::Load(name);
    if (picture) QVTestLog::Line("HOUSE_AD", format + " creative " + name);
  }
  artwork->picture = picture;
  artwork->object().set_active(picture != nullptr);
  card->set_active(!picture);
  background->colour = picture ? engine::kBlack : engine::kWhite;
}

// --- the way out

void QVHouseAdView::Start_Countdown() {
  if (!corner) return;
  close_left = Policy::HouseAds::CloseAfterSeconds(QVPolicyBridge::CoreFor<Policy::HouseAdsCore>(qvP), format);
  Show_Countdown();
}

void QVHouseAdView::Show_Countdown() {
  countdown_label->set_text(close_left > 0 ? Policy::Text(Policy::HouseAds::CountdownLabel(close_left)) : "");
  close_x->set_active(close_left <= 0);
}

void QVHouseAdView::OnFrame() {
  if (close_left <= 0) return;
  close_left -= engine::Time::unscaled_delta();
  Show_Countdown();
}

void QVHouseAdView::Close_Pressed() {
  if (close_left > 0) return;
  qvP->Menu_Tap();
  QVHouseAds::Log(qvP, format, "close", creative);
  Close();
}

// The strip stays when the player has followed it.
void QVHouseAdView::Click_Pressed() {
  const std::string url = creative.empty() ? "" : QVHouseAds::Campaign(format).url;
  if (url.empty()) return;
  qvP->Menu_Tap();
  QVHouseAds::Log(qvP, format, "click", creative);
  if (Open_Link(url) && qvP->qv_ddol) qvP->qv_ddol->ignoreFocus = true;
  if (!Is_Strip()) Close();
}

void QVHouseAdView::Close() {
  const auto then = std::exchange(on_closed, {});
  object().Destroy();
  if (then) engine::Guard("QVHouseAdView.Close/continuation", then);
}

// The scene has ended under it. Who waits is told when the next one stands.
void QVHouseAdView::OnDestroy() {
  if (on_closed) QVMainThreadDispatcher::Enqueue(std::exchange(on_closed, {}));
}

}  // namespace QV
