#include "menu/views/house_apps_row.h"

#include <algorithm>
#include <cstdlib>

#include "core/alert_view_manager.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "policy/rules/core/house_apps.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using engine::Vec2;
using Ink = Widgets::Ink;
using Policy::HouseApps;
using Theme::Type;

constexpr float kSectionHigh = 340, kAbove = 32;  // the section, and the air over it
constexpr float kSlotY = (kSectionHigh - kAbove) / 2,
                kSlot = 250;  // the collection's name, in the middle of the hairline
constexpr Vec2 kSectionMark{43.88f, 30};
constexpr float kSectionMarkX = -77, kSectionNameX = 29;
constexpr float kRowY = 24 - kAbove / 2, kSectionTaglineY = -136 - kAbove / 2;
constexpr float kTouchMargin = 14, kTaglineInk = 0.62f;
constexpr float kTileCorner = 0.22f, kTileLetters = 0.56f, kTileLettersWide = 0.86f;  // of a tile
constexpr float kGathered = 0.86f;  // how large tiles are before they are dealt

void Name_The_Slot(const Widgets& section) {
  section.Plate("Stroke", {0, kSlotY}, {Theme::kContent, 2}, Ink::Ink, Theme::kHairline, 0);
  const Widgets slot =
      section.Under(section.Plate("Label", {0, kSlotY}, {kSlot, kSectionMark.y}, Ink::Ground, 1, 0).object());
  slot.Picture("Mark", Launch_Mark(), {kSectionMarkX, 0}, kSectionMark, Ink::Ink);
  auto& name = slot.Words("Name", "Marlo", {kSectionNameX, 0}, Type::Row);
  name.style.size = 40;
  name.style.spacing = -2;
}

}  // namespace

Ref<QVHouseAppsRow> QVHouseAppsRow::Build_Section(const Ref<QVPreferences>& state, const Widgets& content,
                                                  const Policy::HouseAppsCore* core) {
  HouseApps::List apps = HouseApps::Parse(core);
  if (apps.empty()) return {};
  engine::Object& section = content.Box("House_Apps", {}, {Theme::kContent, kAbove + kSectionHigh});
  auto& row = section.add<QVHouseAppsRow>();
  row.qvP = state;
  row.apps = std::move(apps);
  Name_The_Slot(content.Under(section));
  row.Make(content.Under(section), Policy::OrShipped(core).house_apps_each_side);
  return row;
}

// The tiles further out come first, so that those nearer to the middle lie on them.
void QVHouseAppsRow::Make(const Widgets& section, int each_side) {
  row = section.Box("Apps_Row", {0, kRowY}, {HouseApps::RowWidth(each_side), HouseApps::TileSize + 2 * kTouchMargin});
  const Widgets on = section.Under(*row);
  const int centre = std::max(HouseApps::IndexOf(apps, "jj"), 0);
  auto places = HouseApps::RowIndices(static_cast<int>(apps.size()), centre, each_side);
  std::ranges::sort(places, std::greater(), [&](int place) { return std::abs(place - centre); });
  for (const int place : places) {
    const App& app = apps[static_cast<std::size_t>(place)];
    const int distance = place - centre;
    const float side = HouseApps::TileSize * HouseApps::TileScale(distance);
    engine::Object& tile = on.Box("Tile_" + app.Id, {}, {side, side});
    const Widgets face = on.Under(tile);
    const auto cast = [&](float blur, float drop, float alpha) {
      if (alpha > 0) casters.push_back({Make_Caster(face, side, blur, drop, alpha), alpha});
    };
    cast(44, 12, HouseApps::SoftShadowAlpha(distance));
    cast(7, 2.5f, HouseApps::TightShadowAlpha(distance));
    Icon_Face(face, app, side);
    tiles.push_back({tile, distance});
  }
  section.Press(*row, [this] { Row_Tapped(); });
  section.Words("Tagline", "a collection of casual games", {0, kSectionTaglineY}, Type::Row, Ink::Ink, kTaglineInk)
      .style.size = 26;
}

// Only a shadow, of a tile's shape.
engine::Image& QVHouseAppsRow::Make_Caster(const Widgets& tile, float side, float blur, float drop, float alpha) {
  auto& caster = tile.Plate("Caster", {}, {side, side}, Ink::White, 0, kTileCorner * side);
  caster.shadow_blur = blur;
  caster.shadow_offset = {0, -drop};
  caster.shadow_colour.a = alpha;
  return caster;
}

// An app without an icon shows its name.
void QVHouseAppsRow::Icon_Face(const Widgets& tile, const App& app, float side) {
  if (const auto icon = engine::Picture::Load(HouseApps::SpritePath(app.Id))) {
    tile.Picture("Face", icon, {}, {side, side}, Ink::White);
    return;
  }
  tile.Plate("Face", {}, {side, side}, Ink::White, 1, kTileCorner * side).colour = Theme::kAppFace;
  auto& letters = tile.Words("Letters", app.Name, {}, Type::Title, Ink::White, 1, kTileLettersWide * side);
  letters.colour = Theme::kNight;
  letters.style.wraps = false;
  letters.style.auto_size = true;
  letters.style.max_size = kTileLetters * side;
}

// --- its life

bool QVHouseAppsRow::Scrolled_Into_View() const {
  const auto view = object().find_in_parents<engine::ScrollView>();
  if (!view) return true;
  const engine::Box2 window = view->object().find<engine::Rect>()->on_screen();
  const engine::Box2 section = object().find<engine::Rect>()->on_screen();
  return section.y + section.height > window.y + 1 && section.y < window.y + window.height - 1;
}

// It moves for a moment, then it rests: stillness saves the battery. Under a card it stands still.
void QVHouseAppsRow::OnLateFrame() {
  if (since >= HouseApps::FloatSeconds || modal || !qvP->qv_alert_view_manager->Card_Name().empty()) return;
  if (since == 0 && !Scrolled_Into_View()) return Pose();
  if (!std::exchange(shown_logged, true)) Log("row_shown", "jj2");
  since = std::min(since + engine::Time::unscaled_delta(), HouseApps::FloatSeconds);
  Pose();
}

void QVHouseAppsRow::Pose() {
  row->find<engine::Rect>()->set_position({0, kRowY + HouseApps::IdleFloat(since)});
  for (const Tile& tile : tiles) {
    const float dealt = HouseApps::DealtAt(tile.distance, since);
    tile.object->set_x(dealt * HouseApps::TileOffset(tile.distance));
    tile.object->set_scale(engine::Mix(kGathered, 1.0f, dealt));
  }
  for (const Caster& caster : casters) caster.image->shadow_colour.a = HouseApps::FloatShadow(since) * caster.alpha;
}

void QVHouseAppsRow::Row_Tapped() {
  if (modal) return;
  qvP->Menu_Tap();
  Log("row_tap", "jj2");
  Open_Modal();
}

void QVHouseAppsRow::Log(std::string_view action, std::string_view app) const {
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEventPair("house_apps", "action", action, "app", app);
}

}  // namespace QV
