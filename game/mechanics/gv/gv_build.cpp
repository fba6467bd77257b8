// The board of a snake level: its place on the screen, the guides on the table, the beads and the dots that wait.
#include <algorithm>
#include <cmath>
#include <limits>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/guides.h"
#include "game/mechanics/gv/gv_mechanic.h"
#include "game/mechanics/gv/rules/gv_signs.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::GVGeometry, Policy::GVLadder, Policy::GVBoard, Policy::GVSigns;

constexpr float kHubRadius = 0.675f, kBottomReserve = 0.1f;
constexpr int kUnderSticks = -2;
constexpr int kLoopPoints = 180, kMarkPoints = 20;
constexpr float kLoopWidth = 0.02f, kGuideWidth = 0.015f;
constexpr float kLoopAlpha = 0.18f, kLaneAlpha = 0.28f, kMarkAlpha = 0.55f, kSignAlpha = 0.9f;
constexpr float kMark = 0.6f;  // dot radii
constexpr float kSides = 24;   // canvas units
constexpr int kLaneBits = 16;  // that stand for a lane
constexpr float kSignSize = 0.2f;
constexpr float kMilestoneSeconds = 4;
constexpr std::string_view kCore = "●";  // printed on what one taps; the beads that pass are solid

void Show(engine::Line& line, bool shown, engine::Colour colour) {
  if (line.enabled() != shown) line.set_enabled(shown);
  line.start_colour = line.end_colour = colour;
}

}  // namespace

void GVMechanic::Prepare(int source) {
  gv_level = GVLadder::For(source);
  gv_board.emplace(gv_level);
  game.totalDots = gv_level.Dots();
  game.currentSpeed = 0;  // the ring around the hub only keeps the records
  game.radius = kHubRadius;
  game.timeLimit = gv_level.TimeLimit > 0;
  game.countdown = static_cast<float>(gv_level.TimeLimit);
  game.moveInTime = 0.1f;
  const auto shooters = static_cast<std::size_t>(gv_board->ShooterCount());
  gv_fired.assign(shooters, false);
  gv_shooters.assign(shooters, {});
  gv_speed_labels.assign(shooters, {});
  gv_sign_places.assign(shooters, {});
  if (!gv_level.Card.empty())
    game.hud->Set_Instruction_Card(gv_level.Card, gv_level.CardIsMilestone ? kMilestoneSeconds : 0,
                                   gv_level.CardIsMilestone);
}

void GVMechanic::Build(bool /*retrying*/) {
  engine::Guard("DotGameManager.Create_GV_Level", [&] {
    game.Start_Rings();
    Place_Board();
    GV_Build_Guides();
    GV_Create_Beads();
    GV_Create_Shooters();
    GV_Show_Medal();
    GV_Track();
    game.Start_Pulses();
  });
}

std::vector<Reach> GVMechanic::In_Reach() const {
  const auto dot = static_cast<float>(gv_board->DotRadius);
  std::vector<Reach> reach;
  for (const engine::Vec3 at : gv_loop_line->points) reach.push_back({at, dot});
  for (const Dot& shooter : gv_shooters)
    if (shooter) reach.push_back(Disc(*shooter));
  for (const auto& sign : gv_speed_labels)
    if (sign)
      reach.push_back({sign->object().parent()->world_position(),
                       sign->ink().width / 2 * sign->object().world_scale().x,
                       sign->object().position() * sign->object().parent()->world_scale().x});
  return reach;
}

void GVMechanic::Place_Board() {
  const float top = GVGeometry::TopReserveFor(GV_Card_Bottom_From_Top());
  double dx, dy;
  gv_board->Placement(top, kBottomReserve, dx, dy);
  engine::Object& hub = game.dot_rotation_manager->object();
  gv_origin = {game.camera_obj->object().world_position().x + static_cast<float>(dx),
               game.camera_home_y + static_cast<float>(dy), hub.world_position().z};
  hub.set_world_position(gv_origin);
  game.Widen_View(gv_board->FitSize(game.camera_home_size, game.camera_obj->aspect(), top, kBottomReserve));
}

float GVMechanic::GV_Card_Bottom_From_Top() const {
  constexpr float none = std::numeric_limits<float>::quiet_NaN();
  return engine::Guard("DotGameManager.GV_Card_Bottom_From_Top", none, [&] {
    const auto card = game.hud->instruction_card->find<engine::Rect>();
    const auto height = static_cast<float>(engine::Screen::height());
    return card && height > 0 ? (height - card->on_screen().y) / height : none;
  });
}

engine::Vec3 GVMechanic::GV_World(double x, double y) const {
  return gv_origin + engine::Vec3(static_cast<float>(x), static_cast<float>(y));
}

// --- guides: the loop is a way, an open ring the place where a dot will join it

void GVMechanic::GV_Build_Guides() {
  engine::Object& parent = *game.lines_view;
  auto& loop = Make_Board_Line("GV_Loop", parent, kLoopWidth, kUnderSticks);
  loop.loop = true;
  for (int k = 0; k < kLoopPoints; ++k) {
    double x, y;
    gv_board->Path.At(gv_board->Path.Length * k / kLoopPoints, x, y);
    loop.points.push_back(GV_World(x, y));
  }
  gv_loop_line = loop;
  const float radius = kMark * static_cast<float>(gv_board->DotRadius);
  for (std::size_t j = 0; j < gv_fired.size(); ++j) {
    const std::string number = std::to_string(j);
    const engine::Vec3 target = GV_World(gv_board->TargetX[j], gv_board->TargetY[j]);
    auto& lane = Make_Board_Line("GV_Lane_" + number, parent, kGuideWidth, kUnderSticks);
    lane.points = {GV_World(gv_board->ShooterX[j], gv_board->ShooterY[j]), target};
    auto& mark = Make_Board_Line("GV_Mark_" + number, parent, kGuideWidth, kUnderSticks);
    mark.loop = true;
    for (int i = 0; i < kMarkPoints; ++i)
      mark.points.push_back(DotRotationManager::CalculateNewPosition(
          target, engine::kFullTurn * static_cast<float>(i) / kMarkPoints, radius));
    gv_lanes.emplace_back(lane);
    gv_marks.emplace_back(mark);
  }
  GV_Draw_Guides();
}

void GVMechanic::GV_Draw_Guides() {
  if (!gv_loop_line) return;
  const engine::Colour ink = game.dot_line_manager->Stick_Colour();
  Show(*gv_loop_line, true, ink.WithAlpha(kLoopAlpha));
  for (const auto& sign : gv_speed_labels)
    if (sign) sign->colour = ink.WithAlpha(kSignAlpha);
  for (std::size_t j = 0; j < gv_lanes.size(); ++j) {
    const bool shown = !gv_fired[j];
    Show(*gv_lanes[j], shown, ink.WithAlpha(kLaneAlpha));
    Show(*gv_marks[j], shown, ink.WithAlpha(kMarkAlpha));
  }
}

// --- dots

engine::Object& GVMechanic::GV_Make_Dot(std::string_view name, engine::Vec3 at, std::string_view print) {
  engine::Object& dot = game.Make_Dot(name, at, print);
  dot.set_scale(static_cast<float>(gv_board->DotScale));
  return dot;
}

DotRotationManager::DotInfoPtr GVMechanic::GV_Register(const Dot& dot) {
  const engine::Vec3 from = dot->world_position() - gv_origin;
  auto& ring = *game.dot_rotation_manager;
  ring.Join_At(dot, std::atan2(from.y, from.x));
  return ring.Get_Dot_Info(dot);
}

void GVMechanic::GV_Create_Beads() {
  for (const double s0 : gv_board->Beads) {
    double x, y;
    gv_board->Riding(s0, gv_clock, x, y);
    const Dot dot = GV_Make_Dot("Dot_Snake", GV_World(x, y));
    gv_dots.push_back({.go = dot, .s0 = s0, .info = GV_Register(dot)});
  }
}

void GVMechanic::GV_Create_Shooters() {
  for (std::size_t j = 0; j < gv_shooters.size(); ++j) {
    if (gv_fired[j] || gv_shooters[j]) continue;
    engine::Object& dot = GV_Make_Dot("Dot_Queue", GV_World(gv_board->ShooterX[j], gv_board->ShooterY[j]), kCore);
    const auto core = dot.find_in_children<engine::Text>();
    core->object().set_position({0, -core->ink().centre().y});
    gv_shooters[j] = dot;
    game.dot_queue.emplace_back(dot);
    game.dot_queue_raw.emplace_back(dot);
    GV_Speed_Label(static_cast<int>(j), dot);
  }
}

// It hangs on its dot: the 3D view then keeps it that far away on the screen, not on the slanting table, where it would
// slide over the dot.
void GVMechanic::GV_Speed_Label(int j, engine::Object& dot) {
  engine::Guard("DotGameManager.GV_Speed_Label", [&] {
    const auto i = static_cast<std::size_t>(j);
    const std::string sign = GVBoard::SpeedLabel(gv_level.Shooters[i]);
    if (sign.empty()) return;
    auto& text = engine::Object::Make("GV_Speed_" + std::to_string(j), dot).add<engine::Text>();
    text.object().set_position(gv_sign_places[i]);
    text.style.weight = 700;
    text.style.size = kSignSize / static_cast<float>(gv_board->DotScale);
    text.colour = game.dot_line_manager->Stick_Colour().WithAlpha(kSignAlpha);
    text.sorting_order = 1;
    text.set_text(sign);
    gv_speed_labels[i] = text;
  });
}

// They find their places once, as the view shows the board, and stay with their dots.
bool GVMechanic::Seen() {
  if (std::ranges::none_of(gv_speed_labels, [](const auto& sign) { return bool(sign); })) return false;
  const auto camera = game.View_Camera();
  const auto seen = [&](engine::Vec3 at, double radius = 0) {
    const engine::Vec3 middle = camera->WorldToScreen(at);
    return GVSigns::Disc{{middle.x, middle.y}, radius * camera->PixelsPerUnit(middle.z)};
  };
  const auto dot = gv_board->DotRadius;
  std::vector<GVSigns::Disc> others{seen(game.centre_dot->world_position(), kHubRadius)};
  for (const engine::Vec3 at : gv_loop_line->points) others.push_back(seen(at, dot));
  std::vector<GVSigns::Sign> signs;
  std::vector<std::size_t> owners;
  for (std::size_t j = 0; j < gv_shooters.size(); ++j) {
    if (!gv_shooters[j]) continue;
    const engine::Vec3 from = gv_shooters[j]->world_position(),
                       to = GV_World(gv_board->TargetX[j], gv_board->TargetY[j]);
    for (int i = 1; i < kLaneBits; ++i)
      others.push_back(seen(engine::Mix(from, to, static_cast<float>(i) / kLaneBits)));
    const auto& text = gv_speed_labels[j];
    if (!text) {
      others.push_back(seen(from, dot));
      continue;
    }
    const double unit = seen(from, 1).radius * text->object().world_scale().x / 2;
    signs.push_back({seen(from, dot), seen(to).at, text->ink().width * unit, text->ink().height * unit,
                     gv_board->SpeedLabelAbove(static_cast<int>(j))});
    owners.push_back(j);
  }
  const double middle = engine::Screen::width() / 2.0, half = middle - kSides * engine::Screen::pixels_per_unit();
  const double reach = half * (QVIsoView::Active ? QVIsoView::Active->Spare() : 1);
  const auto places = GVSigns::Place(signs, others, {middle - reach, middle + reach});
  for (std::size_t i = 0; i < places.size(); ++i) {
    const double own = DotGameManager::kDotRadius / signs[i].dot.radius;
    gv_sign_places[owners[i]] = {static_cast<float>(places[i].x * own), static_cast<float>(places[i].y * own)};
    gv_speed_labels[owners[i]]->object().set_position(gv_sign_places[owners[i]]);
  }
  return true;
}

void GVMechanic::GV_Show_Medal() {
  engine::Guard("DotGameManager.GV_Show_Medal", [&] {
    if (std::ranges::count_if(gv_shooters, [](const Dot& dot) { return bool(dot); }) != 1) return;
    game.Show_Medal_On(**std::ranges::find_if(gv_shooters, [](const Dot& dot) { return bool(dot); }));
  });
}

void GVMechanic::Passed() {
  if (gv_loop_line) Put_Away(*gv_loop_line);
  for (const auto& sign : gv_speed_labels)
    if (sign) Put_Away(*sign);
  for (const auto* lines : {&gv_lanes, &gv_marks})
    for (const auto& line : *lines) Put_Away(*line);
}

}  // namespace QV
