// The board of a maze: rooms and walls, the way with its stops, the rotors and the player's dot.
#include <algorithm>
#include <cmath>

#include "ads/banner_room.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/ze/ze_mechanic.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::ZEMaze, Policy::ZEPlan;

constexpr float kPlayerShare = 1.3f;              // of a spoke's dot
constexpr float kMarker = 1.45f, kFinish = 1.9f;  // of the player's dot
constexpr float kLine = 0.05f, kSpoke = 0.07f;    // widths
constexpr float kDash = 0.16f, kGap = 0.11f, kDashWidth = 0.04f, kClear = 0.1f;
constexpr int kFloor = -10, kWalls = -2, kWay = -1;  // sorting orders

constexpr float kFloorInk = 0.05f;
constexpr float kWallInk = 0.94f;  // all but full: what is full casts shadows
constexpr float kBehind = 0.12f, kNextLeg = 0.9f, kAhead = 0.35f, kRailInk = 0.85f, kHere = 0.5f;
constexpr float kBreath = 0.12f, kBreathPace = 5;

constexpr float kBannerWidth = 1284;  // of which the strip is drawn

constexpr float kBox = 100;  // of the drawings
engine::PicturePtr Ring() {
  static const auto picture = engine::Picture::Drawing("O50,50,46", kBox, 8);
  return picture;
}
engine::PicturePtr Double_Ring() {
  static const auto picture =
      engine::Picture::Drawing({{"O50,50,47", 6, {}, {}}, {"O50,50,26.5", 9, {}, {}}}, kBox, kBox);
  return picture;
}

}  // namespace

void ZEMechanic::Prepare(int source) {
  ze_level = Policy::ZELadder::For(source);
  board.Prep_WW_Board(ze_level.Ww());
  game.totalDots = ze_level.Moves();
}

void ZEMechanic::Build(bool /*retrying*/) {
  engine::Guard("DotGameManager.ZE_Start_Board", [this] {
    board.WW_Build_Rings();
    ZE_Place_Board();  // first: lines are as thick as the camera's size asks
    board.WW_Add_Blanks();
    ZE_Take_Spokes();
    for (std::size_t j = 1; j < game.rings.size(); ++j)  // the first hub alone says the level
      for (const char* label : {"Number_Label", "Level_Label"}) game.rings[j]->object().child(label)->set_active(false);
    ze_ink = game.dot_line_manager->Stick_Colour();
    ZE_Make_Rooms();
    ZE_Make_Path();
    ZE_Make_Player();
    game.Start_Pulses();
    ZE_Turn();
    ZE_Wait_Here();
    ZE_Paint();
  });
}

double ZEMechanic::ZE_Banner_Share() const {
  return engine::Guard("DotGameManager.ZE_Banner_Share", 0.0, [this] {
    const auto height = static_cast<float>(engine::Screen::height());
    if (height < 1) return 0.0;
    const float inset = std::max(0.0f, engine::Screen::safe_area().y);
    float reserve = inset + BannerRoom::Phone_Width() / kBannerWidth * BannerRoom::kStrip;
    reserve = std::max(reserve, inset + BannerRoom::Measured(*game.qvP).value_or(0));
    return static_cast<double>(reserve / height);
  });
}

void ZEMechanic::ZE_Place_Board() {
  const double bottom = ZEPlan::BottomFor(ZE_Banner_Share());
  game.Widen_View(ZEPlan::FitSize(ze_level, game.camera_home_size, game.camera_obj->aspect(), bottom));
  const auto place = ZEPlan::Placement(ze_level, game.camera_obj->size, bottom);
  board.ww_origin.x = game.camera_obj->object().position().x + static_cast<float>(place.x);
  board.ww_origin.y = game.camera_home_y + static_cast<float>(place.y);
  for (std::size_t j = 0; j < game.rings.size(); ++j)
    game.rings[j]->object().set_world_position(ZE_World({ze_level.Rotors[j].X, ze_level.Rotors[j].Y}));
}

std::vector<Reach> ZEMechanic::In_Reach() const {
  std::vector<Reach> reach;
  for (const auto& wall : ze_walls)
    for (const engine::Vec3 corner : wall->points) reach.push_back({corner, kLine / 2});
  return reach;
}

engine::Vec3 ZEMechanic::ZE_World(ZEMaze::Point at) const {
  return board.ww_origin + engine::Vec3(static_cast<float>(at.x), static_cast<float>(at.y));
}
engine::Vec3 ZEMechanic::ZE_Stop(int stop) const {
  const auto& at = ze_level.Stops[static_cast<std::size_t>(stop)];
  return ZE_World({at.X, at.Y});
}

// The rings' dots touch nothing here: contacts are foretold.
void ZEMechanic::ZE_Take_Spokes() {
  for (const auto& ring : game.rings) {
    auto& spokes = ze_spokes.emplace_back();
    for (const Dot& dot : ring->kk_blanks) {
      dot->find<engine::CircleCollider>()->set_enabled(false);
      spokes.push_back(ring->Get_Dot_Info(dot));
    }
    for (const auto& stick : ring->dot_line_manager->lineRenderers)
      if (stick) QVLineLook::Apply(*stick, kSpoke);
  }
}

engine::Sprite& ZEMechanic::ZE_Sprite(const std::string& name, engine::Vec3 at, engine::PicturePtr picture,
                                      engine::Vec2 size, int order) {
  auto& sprite = engine::Object::Make(name, *game.lines_view).add<engine::Sprite>();
  sprite.object().set_world_position(at);
  sprite.picture = std::move(picture);
  sprite.size = size;
  sprite.sorting_order = order;
  return sprite;
}

void ZEMechanic::ZE_Make_Rooms() {
  for (const auto& room : ze_level.Rooms)
    ze_fills.emplace_back(ZE_Sprite("ZE_Room", ZE_World({(room.X0 + room.X1) / 2, (room.Y0 + room.Y1) / 2}),
                                    engine::Picture::Box(), {room.X1 - room.X0, room.Y1 - room.Y0}, kFloor));
  for (const auto& outline : ZEPlan::Outlines(ze_level)) {
    auto& wall = Make_Board_Line("ZE_Wall", *game.lines_view, kLine, kWalls);
    wall.loop = ZEPlan::Closed(outline);
    for (const auto& at : outline) wall.points.push_back(ZE_World(at));
    if (wall.loop) wall.points.pop_back();
    ze_walls.emplace_back(wall);
  }
}

// --- the way

float ZEMechanic::ZE_Ring_Radius(int stop) const {
  return (stop == ze_level.Last() ? kFinish : kMarker) * static_cast<float>(ZEMaze::PlayerRadius(ze_level));
}

void ZEMechanic::ZE_Make_Path() {
  for (int stop = 0, next; stop < ze_level.Last(); stop = next) {
    next = ZEMaze::NextStop(ze_level, stop);
    ze_level.Stops[static_cast<std::size_t>(stop)].Ride > 0 ? ZE_Make_Rail(stop, next) : ZE_Make_Dashes(stop, next);
  }
  for (int stop = 0; stop <= ze_level.Last(); ++stop) ZE_Make_Marker(stop);
}

// From the edge of one marker to the edge of the other.
void ZEMechanic::ZE_Make_Rail(int from, int to) {
  auto& rail = Make_Board_Line("ZE_Rail_" + std::to_string(from), *game.lines_view, kLine, kWalls);
  for (int stop = from; stop <= to; ++stop) rail.points.push_back(ZE_Stop(stop));
  const auto shorten = [](engine::Vec3& end, engine::Vec3 towards, float by) {
    const float length = engine::Distance(end, towards);
    end = by < length ? engine::Mix(end, towards, by / length) : towards;
  };
  const engine::Vec3 second = rail.points[1], last_but_one = rail.points[rail.points.size() - 2];
  shorten(rail.points.front(), second, ZE_Ring_Radius(from));
  shorten(rail.points.back(), last_but_one, ZE_Ring_Radius(to));
  ze_rails.push_back({rail, from});
}

void ZEMechanic::ZE_Make_Dashes(int from, int to) {
  const engine::Vec3 start = ZE_Stop(from), end = ZE_Stop(to);
  const float length = engine::Distance(start, end);
  const float begin = kClear + (from == 0 ? 0 : ZE_Ring_Radius(from));
  const float free = length - ZE_Ring_Radius(to) - kClear - begin;
  const int count = static_cast<int>(std::floor((free + kGap) / (kDash + kGap)));
  if (count < 2) return;
  const float row = static_cast<float>(count) * (kDash + kGap) - kGap;
  const auto along = engine::Quat::AboutZ(std::atan2(end.y - start.y, end.x - start.x) / engine::kDegrees);
  for (int i = 0; i < count; ++i) {
    const float at = begin + (free - row) / 2 + static_cast<float>(i) * (kDash + kGap) + kDash / 2;
    auto& dash = ZE_Sprite("ZE_Dash_" + std::to_string(from), engine::Mix(start, end, at / length),
                           engine::Picture::Box(), {kDash, kDashWidth}, kWay);
    dash.object().set_rotation(along);
    ze_trail.push_back({dash, from});
  }
}

void ZEMechanic::ZE_Make_Marker(int stop) {
  ze_stops.emplace_back();
  if (stop == 0 || (stop < ze_level.Last() && ze_level.Stops[static_cast<std::size_t>(stop)].Through)) return;
  const float size = 2 * ZE_Ring_Radius(stop);
  auto& marker = ZE_Sprite("ZE_Stop_" + std::to_string(stop), ZE_Stop(stop),
                           stop == ze_level.Last() ? Double_Ring() : Ring(), {size, size}, kWay);
  ze_stops.back() = marker;
}

void ZEMechanic::ZE_Make_Player() {
  ze_player = Make_Untouchable_Dot(game, "Dot_Player", ZE_Stop(0), board.ww_dot_scale * kPlayerShare);
  ze_player->find<engine::Sprite>()->sorting_order += 1;
  game.last_shot_dot = ze_player;
}

// --- every frame

void ZEMechanic::ZE_Turn() {
  for (std::size_t j = 0; j < ze_spokes.size(); ++j) {
    const auto& rotor = ze_level.Rotors[j];
    for (std::size_t s = 0; s < ze_spokes[j].size(); ++s) {
      auto& spoke = *ze_spokes[j][s];
      if (!spoke.sprite) continue;
      const int number = static_cast<int>(s);
      spoke.angle =
          static_cast<float>(std::fmod(rotor.Spokes[s] + ZEMaze::Theta(rotor, ze_clock), 360)) * engine::kDegrees;
      spoke.sprite->set_world_position(ZE_World(ZEMaze::Tip(rotor, number, ze_clock)));
    }
  }
}

// What lies behind is faint, the next stretch stands out, the next stop breathes.
void ZEMechanic::ZE_Paint() {
  const auto leg = [&](int from) { return from < ze_at ? kBehind : from == ze_at ? kNextLeg : kAhead; };
  const auto tint = [](engine::Line& line, engine::Colour colour) { line.start_colour = line.end_colour = colour; };
  for (const auto& floor : ze_fills) floor->colour = ze_ink.WithAlpha(kFloorInk);
  for (const auto& wall : ze_walls) tint(*wall, ze_ink.WithAlpha(kWallInk));
  for (const auto& [dash, from] : ze_trail) dash->colour = ze_ink.WithAlpha(leg(from));
  for (const auto& [rail, from] : ze_rails) tint(*rail, ze_ink.WithAlpha(kRailInk * leg(from)));
  const int last = ze_level.Last();
  const int target = ze_stage == Stage::Resting && ze_at < last ? ZEMaze::NextStop(ze_level, ze_at) : -1;
  const auto breath = static_cast<float>(0.5 + 0.5 * std::sin(kBreathPace * engine::Time::now()));
  for (int stop = 0; stop <= last; ++stop) {
    const auto& marker = ze_stops[static_cast<std::size_t>(stop)];
    if (!marker) continue;
    const bool full = stop == last || stop == target;
    marker->colour = ze_ink.WithAlpha(full ? 1 : stop == ze_at ? kHere : stop < ze_at ? kBehind : kAhead);
    marker->object().set_scale(stop == target ? 1 + kBreath * breath : 1);
  }
  ze_player->find<engine::Sprite>()->colour = ze_ink;
}

}  // namespace QV
