// All our apps, each with the way to its store.
#include <algorithm>

#include "ads/banner_room.h"
#include "core/alert_view_manager.h"
#include "core/icons.h"
#include "core/links.h"
#include "core/preferences.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "menu/views/house_apps_row.h"
#include "policy/rules/core/house_apps.h"
#include "remote/policy_bridge.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Align, engine::Ease, engine::Group, engine::Guard, engine::Screen, engine::Tween, engine::Vec2;
using Ink = Widgets::Ink;
using Policy::HouseApps;
using Theme::Type;

// From the screen's upper edge.
constexpr float kTitleY = 259.4f, kAppTaglineY = 330.4f, kPillY = 394.8f, kListY = 451.8f;
constexpr Vec2 kListMark{70.2f, 48};
constexpr float kListMarkX = -94, kListNameX = 46, kClose = 96, kCloseX = 526, kCloseY = 262.8f;
constexpr float kPill = 46, kPillMargins = 68;
constexpr float kAppHigh = 170, kListFade = 144, kBelow = 60;
// From the row's left end and from its right one.
constexpr float kTileIn = 80, kTile = 120, kAppWordsIn = 176, kNameUp = 28, kLineDown = 26;
constexpr Vec2 kGet{220, 92};
constexpr float kGetIn = 30, kHereInk = 0.6f;

engine::Text& Sized(engine::Text& text, float size, int weight) {
  text.style.size = size;
  text.style.weight = weight;
  return text;
}

void Fade(const Ref<engine::Object>& list, float from, float to, float seconds, std::function<void()> then = {}) {
  const auto group = list->find<Group>();
  Tween::Value(list, from, to, seconds, [group](float alpha) { group->alpha = alpha; })
      .Ease(Ease::OutCubic)
      .Then(std::move(then));
}

}  // namespace

void QVHouseAppsRow::Open_Modal() {
  if (modal) return;
  modal = engine::Object::Build("House_Apps_Modal", {}, [this](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Views);
    root.add<Group>();
    const Widgets all(root, root.add<QVLightDarkModeController>());
    auto& ground = all.Plate("Ground", {}, {}, Ink::Ground, 1, 0);
    ground.object().find<engine::Rect>()->Fill();
    ground.catches_touches = true;
    ground.object().add<engine::Button>().on_click = [this] { Close_Modal(); };
    engine::Object& page = all.Under(ground.object()).Box("Page", {}, {});
    page.find<engine::Rect>()->Fill();
    Add_Head(all.Below(page));

    const float height = Screen::canvas().y - kListY - HouseApps::ListBottomPadding(Bottom_Reserve_Units(), kBelow);
    engine::Object& window = all.Below(page).Box("Apps", {0, -kListY - height / 2}, {Theme::kContent, height});
    engine::Object& list = all.Under(window).Hanging("List", {Theme::kContent, 0});
    auto& rows = list.add<engine::List>();
    rows.top = 10;
    rows.bottom = kListFade;
    for (const App& app : apps) Make_Row(all.Under(list), app);
    auto& scroll = window.add<engine::ScrollView>();
    scroll.content = list;
    scroll.fade = kListFade;
  });
  engine::ExemptFromCancelAll(modal);
  qvP->qv_alert_view_manager->Note_Card_Opened(modal);
  Fade(modal, 0, 1, 0.22f);
  const auto page = modal->child("Ground/Page");
  page->set_y(-40);
  Tween::MoveLocalY(page, 0, 0.28f).Ease(Ease::OutCubic);
}

void QVHouseAppsRow::Close_Modal() {
  const auto closing = std::exchange(modal, {});
  if (!closing) return;
  Log("close", "jj2");
  qvP->qv_alert_view_manager->Note_Card_Closed(closing);
  closing->find<Group>()->blocks_touches = closing->find<Group>()->interactable = false;
  Fade(closing, 1, 0, 0.18f, [closing] { closing->Destroy(); });
}

void QVHouseAppsRow::Add_Head(const Widgets& page) {
  page.Picture("Mark", Launch_Mark(), {kListMarkX, -kTitleY}, kListMark, Ink::Ink);
  Sized(page.Words("Title", "Marlo", {kListNameX, -kTitleY}, Type::Row), 64, 700).style.spacing = -2;
  Sized(page.Words("Tagline", "A collection of casual games", {0, -kAppTaglineY}, Type::Row, Ink::Ink, 0.7f), 36, 500);
  auto& pill = page.Plate("Pill", {0, -kPillY}, {0, kPill}, Ink::Ink, Theme::kQuiet);
  auto& words =
      Sized(page.Under(pill.object()).Words("Label", "Loved by 100M+ people", {}, Type::Row, Ink::Ink, 0.85f), 24, 600);
  pill.object().find<engine::Rect>()->set_size({words.PreferredWidth(words.text()) + kPillMargins, kPill});
  page.Disc("Close", "close", {kCloseX, -kCloseY}, kClose, [this] { Close_Modal(); }).key = engine::Key::Back;
}

// This game says that it is being played; an app without a page has no button.
void QVHouseAppsRow::Make_Row(const Widgets& list, const App& app) {
  constexpr float kLeft = -Theme::kContent / 2, kRight = Theme::kContent / 2;
  engine::Object& box = list.Box("App_" + app.Id, {}, {Theme::kContent, kAppHigh});
  const Widgets on = list.Under(box);
  const Widgets tile = on.Under(on.Box("Tile", {kLeft + kTileIn, 0}, {kTile, kTile}));
  Make_Caster(tile, kTile, 7, 2.5f, HouseApps::TightShadowAlpha(1));
  Icon_Face(tile, app, kTile);
  Sized(on.Words("Name", app.Name, {kLeft + kAppWordsIn, kNameUp}, Type::Row), 52, 700).style.align = Align::Left;
  Sized(on.Words("Line", app.Line, {kLeft + kAppWordsIn, -kLineDown}, Type::Row, Ink::Ink, Theme::kCardText), 32, 500)
      .style.align = Align::Left;
  if (!HouseApps::Linkable(app, "jj2")) {
    Sized(on.Words("Here", "playing", {kRight - kGetIn, 0}, Type::Row, Ink::Ink, kHereInk), 32, 500).style.align =
        Align::Right;
  } else if (!Link_Of(app).empty()) {
    engine::Object& get = on.Plate("Get", {kRight - kGetIn - kGet.x / 2, 0}, kGet, Ink::Ink).object();
    Sized(on.Under(get).Words("Label", "get", {}, Type::Row, Ink::Ground), 36, 700);
    on.Press(get, [this, app] { App_Tapped(app); }).costs = true;
  }
}

std::string QVHouseAppsRow::Link_Of(const App& app) const {
  const auto& core = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::HouseAppsCore>(qvP));
  const bool ios = engine::Device::Get().ios();
  const std::string url =
      HouseApps::UrlFor(app, ios, core.house_apps_ios_fallback_url, core.house_apps_android_fallback_url);
  if (!ios || !qvP->qv_share_manager) return url;
  return HouseApps::TagIos(url, core.house_apps_ios_campaign, qvP->qv_share_manager->app_store_provider_id);
}

void QVHouseAppsRow::App_Tapped(const App& app) {
  qvP->Menu_Tap();
  Log("app_tap", app.Id);
  Open_Link(Link_Of(app));
}

// What the phone and the banner take of the lower edge.
float QVHouseAppsRow::Bottom_Reserve_Units() const {
  return (std::max(Screen::safe_area().y, 0.0f) + BannerRoom::Pixels(*qvP)) / Screen::pixels_per_unit();
}

}  // namespace QV
