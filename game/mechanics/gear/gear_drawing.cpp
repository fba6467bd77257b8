// Brings the board of a climb to its time: places, turns, colours and the camera.
#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theming.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/gear/gear_mechanic.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/sticks.h"
#include "policy/rules/iso_view.h"

namespace QV {
namespace {

using Policy::GearBoard, Policy::GearLadder;

constexpr double kSwitchTurns = 120, kStarTurns = 30;  // degrees per second
constexpr float kLead = 0.3f;                          // of half the view's height: so far it looks ahead
constexpr float kGearBelow = 1.95f;                    // from a dot on top of its gear to the gear's lower edge
constexpr float kCameraSeconds = 0.15f, kSmallestMove = 0.0001f;

float Within_A_Turn(double degrees) { return static_cast<float>(std::fmod(degrees, 360)); }

}  // namespace

engine::Vec3 GearMechanic::World(GearBoard::Point at) const {
  return gear_origin + engine::Vec3{static_cast<float>(at.x), static_cast<float>(at.y)};
}

engine::Colour GearMechanic::Gear_Color(int mark) const {
  if (mark < 0) return game.dot_line_manager->Stick_Colour();
  const auto& colours = *game.board_colours;
  return colours.Seen(QVTheming::Climb_Color(mark, colours.worn.dark));
}

void GearMechanic::Gear_Track() {
  for (int p = 0; p < gear_board->Count(); ++p) Place(p);
  Paint();
  if (gear_dot) {
    gear_dot->set_world_position(World(gear_flight.Position(*gear_board, gear_clock)));
    if (gear_dot_info && gear_flight.Riding)
      gear_dot_info->angle = Within_A_Turn(gear_flight.Angle(*gear_board, gear_clock)) * engine::kDegrees;
    // It starts behind a gear, and must be seen there.
    if (const auto ball = gear_dot->find<engine::Ball>()) ball->in_front = true;
  }
}

void GearMechanic::Place(int p) {
  const Part& part = gear_board->Parts()[p];
  PartView& view = gear_parts[static_cast<std::size_t>(p)];
  for (std::size_t k = 0; k < view.gear_items.size(); ++k) {
    const int spoke = static_cast<int>(k);
    if (view.gear_items[k]) view.gear_items[k]->set_world_position(World(gear_board->Tip(p, spoke, gear_clock)));
    if (p == gear_board->Last() && k < gear_top_infos.size() && gear_top_infos[k])
      gear_top_infos[k]->angle = Within_A_Turn(gear_board->SpokeAngle(p, spoke, gear_clock)) * engine::kDegrees;
  }
  if (!view.gear_root) return;
  engine::Object& root = *view.gear_root;
  switch (part.Kind) {
    case GearLadder::Kind::Bar: {  // its pieces repeat: it never slides further than one round of them
      const double slide = gear_board->BarSlide(p, gear_clock), period = gear_board->BarPeriod(p);
      root.set_position(World({slide - period * std::floor(slide / period), part.Y}));
      break;
    }
    case GearLadder::Kind::Switch:
    case GearLadder::Kind::Star: {
      const bool there = !gear_flight.HasTaken(p);
      if (root.active_self() != there) root.set_active(there);
      root.set_angle(Within_A_Turn((gear_board->IsStar(p) ? kStarTurns : kSwitchTurns) * gear_clock));
      break;
    }
    default:
      root.set_angle(Within_A_Turn(gear_board->Turn(p, gear_clock)));
  }
}

// The ground changes after the end, too.
void GearMechanic::Paint() {
  for (const PartView& view : gear_parts) {
    for (std::size_t i = 0; i < view.gear_lines.size(); ++i)
      if (const auto& line = view.gear_lines[i])
        line->start_colour = line->end_colour = Gear_Color(view.gear_line_marks[i]);
    for (std::size_t i = 0; i < view.gear_spots.size(); ++i)
      if (const auto& spot = view.gear_spots[i]) spot->colour = Gear_Color(view.gear_spot_marks[i]);
  }
  if (gear_contact) gear_contact->find<engine::Sprite>()->colour = Gear_Color(gear_contact_mark);
  if (gear_dot) Paint_Player(*gear_dot, Gear_Color(gear_flight.Mark), gear_medal);
}

void GearMechanic::Always() {
  if (game.game_over) Paint();
}

void GearMechanic::Rings_Have_Turned() {
  engine::GuardOnce("DotGameManager.Gear_Draw_Sticks", sticks_reported, [this] { Gear_Draw_Sticks(); });
}

void GearMechanic::Gear_Draw_Sticks() {
  const engine::Colour ink = Gear_Color(-1);
  const auto draw = [&](engine::Line& stick, const Dot& dot, int gear) {
    stick.start_colour = stick.end_colour = ink;
    stick.points = {dot->world_position(), gear_parts[static_cast<std::size_t>(gear)].gear_body->world_position()};
  };
  for (std::size_t p = 0; p < gear_parts.size(); ++p)
    for (std::size_t k = 0; k < gear_parts[p].gear_sticks.size(); ++k) {
      const auto& stick = gear_parts[p].gear_sticks[k];
      const Dot& dot = gear_parts[p].gear_items[k];
      if (!stick) continue;
      stick->set_enabled(static_cast<bool>(dot));
      if (dot) draw(*stick, dot, static_cast<int>(p));
    }
  if (!gear_dot_stick) return;
  gear_dot_stick->set_enabled(gear_dot && gear_flight.Riding);
  if (gear_dot_stick->enabled()) draw(*gear_dot_stick, gear_dot, gear_flight.Gear);
}

// With it every piece is in sight to its tips: in 3D until it comes below the view's middle, where all is nearer.
float GearMechanic::Gear_Least_Size() const {
  double across = gear_board->HalfWidth();
  if (QVIsoView::Active) across = Policy::IsoView::Project(across, 0, manner().yaw, 1, manner().elevation).x;
  return game.Size_To_Show(static_cast<float>(across));
}

// It looks ahead, as long as the gear below the dot stays above the words.
float GearMechanic::Gear_Lead() const {
  const float size = game.camera_obj->size, height = static_cast<float>(engine::Screen::height());
  const auto words = game.hud->instruction_card->find<engine::Rect>()->on_screen();
  const float free = 1 - 2 * (words.y + words.height) / height;
  return std::min(kLead * size, free * size - kGearBelow);
}

// It only climbs; the retry alone brings it down.
void GearMechanic::Gear_Camera(bool snap) {
  if (!game.camera_obj || !gear_dot || (game.zoom_to_dot && game.zoom_to_dot->enabled())) return;
  engine::Object& eye = game.camera_obj->object();
  const float from = eye.position().y, target = gear_dot->world_position().y + Gear_Lead();
  const float share = std::clamp(1 - std::exp(-engine::Time::delta() / kCameraSeconds), 0.0f, 1.0f);
  const float to = snap ? target : std::max(from, engine::Mix(from, target, share));
  if (std::fabs(to - from) > kSmallestMove) eye.set_y(to);
}

void GearMechanic::Gear_Show_Medal() {
  if (gear_medal || gear_level->Hops() - gear_booked != 1) return;
  engine::Guard("DotGameManager.Gear_Show_Medal", [this] { gear_medal = game.Medal_To_Win(); });
}

}  // namespace QV
