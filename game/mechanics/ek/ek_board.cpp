// The orbits' board: its place before the camera, the ways along the orbits and the open rings where dots will join.
#include "game/mechanics/ek/rules/ek_board.h"

#include <algorithm>

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/ek/ek_mechanic.h"
#include "game/mechanics/ek/rules/ek_orbits.h"
#include "game/mechanics/guides.h"
#include "game/mechanics/row.h"
#include "game/mechanics/ww/rules/ww_board.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::EKBoard, Policy::EKDifficulty, Policy::EKLadder, Policy::EKOrbits, Policy::WWBoard;

constexpr float kRingOfAFullHub = 1.8f;  // for which the scene's hub is made
constexpr double kFlight = 0.1f;         // seconds
constexpr int kOrbitPoints = 96, kMarkerPoints = 24;
constexpr float kLineWidth = 0.02f;
constexpr int kBehindDots = -2;
constexpr float kLive = 0.45f, kIdle = 0.16f, kMarker = 0.6f;  // of the ink
constexpr double kMarkerSize = 1.25;                           // of a dot

}  // namespace

void EKMechanic::Prepare(int source) {
  ek_level = EKLadder::For(source);
  if (!game.KK_Queue_Gaps())
    for (auto& feed : ek_level.Feeds) feed.Slots.clear();
  Take_Level_Row(game, ek_level);
  game.currentSpeed = ek_level.Speed;
  game.normalDirection = !ek_level.Clockwise;
  game.radius = static_cast<float>(EKOrbits::InnerMin(ek_level));
  game.speedVary = 0;  // the board turns by its own schedule
  game.alternateDirection = game.canStop = false;
  Set_Queues(ek_level.Volleys());
  arrivals.resize(queues.size());
  pulse_every = ek_level.PulseEvery;
  ek_turn = EKDifficulty::Turning(ek_level);
}

void EKMechanic::Build(bool /*retrying*/) {
  game.Start_Rings();
  engine::Guard("DotGameManager.EK_Place_Board", [&] { EK_Place_Board(); });
  Create_Queues();
  engine::Guard("DotGameManager.EK_Add_Ring_Dots", [&] { EK_Add_Ring_Dots(); });
  game.Start_Pulses();
  Start_Pulse();
}

std::vector<Reach> EKMechanic::Rings_In_Reach() const {
  std::vector<Reach> reach;
  Add_Circle(reach, ek_origin, static_cast<float>(EKOrbits::OuterMax(ek_level)),
             static_cast<float>(EKDifficulty::Largest(ek_level)));
  return reach;
}

void EKMechanic::EK_Place_Board() {
  const auto& camera = *game.camera_obj;
  const Policy::BoardFit bounds = EKBoard::Bounds(ek_level);
  ek_origin = {camera.object().position().x + static_cast<float>(bounds.OffsetX()),
               game.camera_home_y + static_cast<float>(bounds.OffsetY()), game.centre_dot->world_position().z};
  game.centre_dot->set_position(ek_origin);
  game.centre_dot->set_scale(WWBoard::DiscScale(game.radius) / WWBoard::DiscScale(kRingOfAFullHub));
  game.centreRythmicPulse1->Rebase_Scale();
  game.Widen_View(bounds.Size(game.camera_home_size, camera.aspect()));
  EK_Build_Guides();
}

void EKMechanic::EK_Add_Ring_Dots() {
  auto& ring = *game.dot_rotation_manager;
  const auto scale = static_cast<float>(EKDifficulty::BaseScale(ek_level));
  const double theta = ek_turn.At(ek_clock);
  for (int k = 0; k < static_cast<int>(ek_level.Orbits.size()); ++k) {
    const auto& orbit = ek_level.Orbits[k];
    std::vector<float> scales;
    for (int i = 0; i < static_cast<int>(orbit.Blanks.size()); ++i)
      scales.push_back(scale * static_cast<float>(EKDifficulty::BlankSize(orbit, i)));
    const std::size_t before = ring.kk_blanks.size();
    ring.Add_KK_Blanks(orbit.Blanks, scales);
    for (std::size_t i = before; i < ring.kk_blanks.size(); ++i) {
      const Dot& dot = ring.kk_blanks[i];
      const auto blank = static_cast<int>(i - before);
      ek_dots.push_back({.dot = dot,
                         .orbit = k,
                         .a = orbit.Blanks[i - before],
                         .info = ring.Get_Dot_Info(dot),
                         .swollen = static_cast<float>(EKDifficulty::BlankRadiusMax(ek_level, k, blank))});
      EK_Move(ek_dots.back(), theta);
    }
  }
}

// --- where things are

engine::Vec3 EKMechanic::EK_Point(double radius, double deg) const {
  const auto at = EKBoard::Polar(radius, deg);
  return ek_origin + engine::Vec3(static_cast<float>(at.x), static_cast<float>(at.y));
}

engine::Vec3 EKMechanic::Place(int feed, int slots_back) const {
  const auto at = EKBoard::SlotPosition(ek_level, feed, slots_back);
  return ek_origin + engine::Vec3(static_cast<float>(at.x), static_cast<float>(at.y));
}

void EKMechanic::Dress(engine::Object& dot, int feed, int /*number*/) const {
  dot.set_scale(static_cast<float>(EKDifficulty::BaseScale(ek_level) * EKDifficulty::FeedSize(ek_level, feed)));
}

// --- the ways

void EKMechanic::EK_Build_Guides() {
  const auto line = [this](const std::string& name, int points) {
    auto& way = Make_Board_Line(name, *game.lines_view, kLineWidth, kBehindDots);
    way.loop = true;
    way.points.resize(points);
    return Ref<engine::Line>(way);
  };
  for (std::size_t k = 0; k < ek_level.Orbits.size(); ++k)
    ek_guides.push_back(line("EK_Orbit_" + std::to_string(k), kOrbitPoints));
  for (std::size_t i = 0; i < ek_level.Feeds.size(); ++i)
    ek_markers.push_back(line("EK_Entry_" + std::to_string(i), kMarkerPoints));
  EK_Draw_Guides();
}

// Orbits that a volley fired now would reach are drawn stronger.
void EKMechanic::EK_Draw_Guides() {
  const auto draw = [ink = game.dot_line_manager->Stick_Colour()](engine::Line& line, float strength, auto&& point) {
    line.start_colour = line.end_colour = {ink.r, ink.g, ink.b, strength};
    const std::size_t count = line.points.size();
    for (std::size_t i = 0; i < count; ++i)
      line.points[i] = point(360.0 * static_cast<double>(i) / static_cast<double>(count));
  };
  const double theta = ek_turn.At(ek_clock), landing = ek_turn.At(ek_clock + kFlight);
  const double size = EKDifficulty::RadiusOf(ek_level, kMarkerSize);
  std::vector<bool> live(ek_guides.size());
  for (std::size_t i = 0; i < ek_markers.size(); ++i) {
    const bool waits = !queues[i].empty();
    ek_markers[i]->set_enabled(waits);
    if (!waits) continue;
    const double angle = ek_level.Feeds[i].Angle;
    const int target = EKOrbits::TargetAt(ek_level, angle, landing);
    if (target < static_cast<int>(live.size())) live[target] = true;
    const engine::Vec3 centre = EK_Point(EKOrbits::RadiusAt(ek_level, target, angle, landing), angle) - ek_origin;
    draw(*ek_markers[i], kMarker, [&](double deg) { return centre + EK_Point(size, deg); });
  }
  for (std::size_t k = 0; k < ek_guides.size(); ++k)
    draw(*ek_guides[k], live[k] ? kLive : kIdle,
         [&](double deg) { return EK_Point(EKOrbits::RadiusAt(ek_level, static_cast<int>(k), deg, theta), deg); });
}

void EKMechanic::Passed() {
  for (const auto* lines : {&ek_guides, &ek_markers})
    for (const auto& line : *lines) Put_Away(*line);
}

}  // namespace QV
