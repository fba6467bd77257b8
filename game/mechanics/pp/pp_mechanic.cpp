// A level of sticks as it is played: the shot's flight, where it lands, what it meets.
#include "game/mechanics/pp/pp_mechanic.h"

#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/iso_view.h"
#include "game/outcome/outcome.h"
#include "social/share_cards.h"

namespace QV {
namespace {

using Policy::PPAim;

constexpr float kPast = 1, kFarPast = 5;                // above the ring's bottom, where the two parts of a flight end
constexpr float kFirstPart = 1.1f, kSecondPart = 0.9f;  // of the level's flight time
constexpr float kMeetsSticksAt = 0.75f;                 // dot radii below the ring's bottom
constexpr float kShownInside = 0.33f;                   // of the smaller radius, when a shot is stopped

float Radius(const engine::Object& dot) { return DotGameManager::kDotRadius * dot.world_scale().x; }
PPAim::Point Flat(engine::Vec3 at) { return {at.x, at.y}; }

}  // namespace

void PPMechanic::Fire(const Tap&) {
  // Clearing the flag as it is read makes further taps do nothing until it is set again.
  if (!std::exchange(game.touch_available, false)) return;
  game.Shot_Audio();
  game.qvP->qv_vibration_manager->Medium_Vibrate();
  game.Apply_Tap_Modifiers();
  const Dot dot = game.Take_Queue_Head();
  if (!dot) return;
  // From here the flight alone moves the dot: its queue moves are cancelled, its place there is
  // forgotten, and Contact ignores it, which leaves its hits to Judge.
  engine::Cancel(dot);
  game.queue_target_positions.erase(dot);
  dot->find<DotCollider>()->able_to_collide = false;
  pp_in_flight.push_back({dot, dot->world_position().y});
  const float bottom = game.centre_dot->world_position().y - game.dot_rotation_manager->radius;
  engine::Tween::MoveLocalY(dot, bottom + kPast, kFirstPart * game.moveInTime).Then([this, dot, bottom] {
    engine::Tween::MoveLocalY(dot, bottom + kFarPast, kSecondPart * game.moveInTime).Then([this, dot] {
      Flown_Past(dot);
    });
  });
  game.Move_Queue_Up();
}

// By now the ring has turned on: the board stands again as it did when the shot found no stick.
void PPMechanic::Flown_Past(const Dot& dot) {
  if (game.game_over) return;
  pp_missed_dot = dot;
  const auto miss = std::ranges::find(misses, dot, &Miss::shot);
  if (miss == misses.end()) return game.outcome->Level_Failed();
  Show_Again(*miss);
  const engine::Object& aim = miss->nearest_stick ? *miss->nearest_stick : *dot;
  game.outcome->Level_Failed(
      {.shot = dot, .focus = (dot->world_position() + aim.world_position()) * 0.5f, .severity = miss->severity});
}

void PPMechanic::Show_Again(const Miss& miss) {
  auto& ring = *game.dot_rotation_manager;
  // The records turn together, so the first one gives the turn for all: 4.2 at the miss and 5.0
  // now make 0.8, and a stick now at 1.5 goes back to 0.7.
  const float turned = ring.dots_circulating.front()->angle - miss.ring_at;
  for (const auto& info : ring.dots_circulating) info->prev_angle = info->angle - turned;
  ring.Rewind_To(0);
  Place_Free_Ends();
  for (const Shot& shot : pp_in_flight) {
    engine::Cancel(shot.dot);
    const auto then = std::ranges::find(miss.flying, shot.dot, &Shot::dot);
    // A shot fired since the miss is not in flying: it is hidden, and the check below then keeps
    // the missing entry from being read.
    shot.dot->set_active(then != miss.flying.end());
    if (shot.dot->active()) shot.dot->set_world_position({shot.dot->world_position().x, then->prev_y});
  }
}

// --- judging

void PPMechanic::Rings_Have_Turned() {
  if (game.game_over) return;
  Place_Free_Ends();
  engine::Guard("DotGameManager.Judge_PP_Shots", [&] { Judge_PP_Shots(); });
  if (QVIsoView::Active)
    for (const Shot& shot : pp_in_flight) Lead_Over_Hub(shot.dot);
}

// In 3D the hub is solid: a shot that missed every stick rolls over it.
void PPMechanic::Lead_Over_Hub(const Dot& dot) {
  if (!dot) return;
  const engine::Vec3 at = dot->world_position(), hub = game.centre_dot->world_position();
  const float reach = game.centre_dot->find<engine::Sprite>()->world_radius() + Radius(*dot), away = at.y - hub.y;
  // With a reach of 1, a shot 0.6 above or below the hub gets a depth of -0.8, and from 1 on it is
  // back at 0. Judging reads only x and y, so this does not affect it.
  dot->set_world_position({at.x, at.y, -std::sqrt(std::max(reach * reach - away * away, 0.0f))});
}

void PPMechanic::Judge_PP_Shots() {
  std::erase_if(pp_in_flight, [](const Shot& shot) { return !shot.dot; });
  // Backwards, since a landing erases its shot from the list and so shifts only those already
  // judged.
  for (std::size_t i = pp_in_flight.size(); i-- > 0 && !game.game_over;) Judge(pp_in_flight[i]);
}

// free pairs with sticks and solid with obstacles, index by index, so that an answer from PPAim
// leads back to its record. A stick that holds a dot without being stuck goes into neither pair.
PPMechanic::Board PPMechanic::Look() const {
  Board board;
  for (const auto& one : game.dot_rotation_manager->dots_circulating) {
    Info& info = *one;
    if (!info.sprite) continue;
    const bool carries = info.stuck && info.entangled_obj && info.entangled_obj->active();
    if (info.block || carries) {
      board.solid.push_back(&info);
      board.obstacles.push_back(
          {info.prev_angle, info.angle,
           info.block ? PPAim::StuckPlace{} : PPAim::StuckPlace{info.stuck_along, info.stuck_across},
           info.block ? DotGameManager::kDotRadius * info.block_scale : Radius(*info.entangled_obj)});
    } else if (!info.ignore && !info.entangled_obj && info.sprite->name() == "Empty_Stick") {
      board.free.push_back(&info);
      board.sticks.push_back({info.prev_angle, info.angle, info.precision});
    }
  }
  return board;
}

void PPMechanic::Judge(Shot& shot) {
  // A copy: landing erases the shot from pp_in_flight while the dot is still in use.
  const Dot dot = shot.dot;
  const engine::Vec3 hub = game.centre_dot->world_position(), at = dot->world_position();
  const PPAim::Ring ring{Flat(hub), game.dot_rotation_manager->radius};
  const float radius = Radius(*dot), bottom = hub.y - ring.radius, line = bottom - kMeetsSticksAt * radius;
  const float before = std::exchange(shot.prev_y, at.y);
  // Ring radius 2, hub at 0 and dot radius 0.2 put the line at -2.15; a frame from -2.25 to -2.05
  // crosses it at t = 0.5.
  const bool crosses = !shot.judged && before < line && at.y >= line;
  const float t = crosses ? (line - before) / (at.y - before) : 1;  // the share of the frame at which it does
  // A shot that starts the frame this high is beyond the reach of anything at the bottom. Until
  // then, one that has missed its stick can still hit something solid.
  if (!crosses && before > bottom + radius + pp_block_reach_max) return;

  const Board board = Look();
  const auto contact = PPAim::FirstContact(ring, {at.x, before, at.y, radius}, board.obstacles);
  const bool met = contact.obstacle >= 0;
  if (!crosses && !met) return;
  shot.judged = true;
  const auto landing = PPAim::LandingAt(board.sticks, dot->world_scale().x, ring.radius, t);
  const float severity = Policy::PPMiss::Severity(landing.nearest_degrees, landing.nearest_window);
  const bool lands = crosses && landing.stick >= 0;
  // A solid thing met before the line, or just as it is crossed, beats the landing; one met later
  // does not, as the dot has landed by then.
  if (met && (!lands || contact.t <= t)) return PP_Block_Hit(dot, *board.solid[contact.obstacle], contact, severity);
  if (lands) {
    const float angle = landing.stick_degrees * engine::kDegrees;
    const auto tip = DotRotationManager::CalculateNewPosition(hub, angle, ring.radius);
    const float across = std::cos(angle) * (line - tip.y) - std::sin(angle) * (hub.x - tip.x);
    return Land_PP_Shot(dot, *board.free[landing.stick], PPAim::StuckOffset(across, radius));
  }
  // It flies on, and fails the level when it is past.
  const Info& first = *game.dot_rotation_manager->dots_circulating.front();
  const Dot nearest = landing.nearest < 0 ? Dot() : board.free[landing.nearest]->sprite;
  misses.push_back({dot, nearest, severity, first.AngleAt(t), pp_in_flight});
  // Its prev_y already holds the end of the frame, while ring_at is for the crossing; with the
  // line here, Show_Again shows a single moment.
  std::ranges::find(misses.back().flying, dot, &Shot::dot)->prev_y = line;
  if (!nearest) return;
  QVShareCards::Capture_PP_Close(game, game.Share_Board_PP(),
                                 {game.qvP->current_level, game.qvP->fail_count + 1, game.totalDots}, dot, nearest);
}

// --- landing

void PPMechanic::Land_PP_Shot(const Dot& shot, Info& stick, PPAim::StuckPlace place) {
  // The new name takes the stick out of Look's free ones, so no later shot can land on it.
  Open_Stick_Taken(stick.sprite);
  auto& ring = *game.dot_rotation_manager;
  // Comes before the placing below, because Stuck_Position reads both offsets from the record.
  ring.Set_Dot_Stuck(stick.sprite, shot, place.along, place.across);
  // Otherwise the flight would go on and end in Flown_Past, which fails the level.
  engine::Cancel(shot);
  shot->set_world_position(
      ring.Stuck_Position(game.centre_dot->world_position(), stick.sprite->world_position(), stick));
  PP_Dot_Hit(shot);
}

void PPMechanic::Open_Stick_Taken(const Dot& stick) {
  stick->set_name("Stick_Hit");
  if (const auto collider = stick->find<engine::Collider>()) collider->set_enabled(false);
  for (const FreeEnd& end : free_ends)
    if (end.stick == stick) engine::Destroy(end.mark);
  // Dropped with its mark, or Place_Free_Ends would go on moving it.
  std::erase_if(free_ends, [&](const FreeEnd& end) { return end.stick == stick; });
}

void PPMechanic::PP_Dot_Hit(const Dot& dot) {
  game.dot_rotation_manager->Add_Sprite_To_Rotation(dot, true, 0, true);  // its stick carries it
  std::erase_if(pp_in_flight, [&](const Shot& shot) { return shot.dot == dot; });
  game.Dot_Landed(dot);
}

// A dot that has not been fired lands on the stick it touches; nothing else that touches matters here.
bool PPMechanic::Contact(engine::Object& own, engine::Object& other) {
  const auto contact = own.find<DotCollider>();
  if (!own.name().starts_with("Dot_Queue") || other.name() != "Empty_Stick" || !contact->able_to_collide) return true;
  // Keeps a dot that touches two sticks from taking both.
  contact->able_to_collide = false;
  Open_Stick_Taken(other);
  game.dot_rotation_manager->Set_Dot_Entangled(other, own);
  engine::Cancel(own);
  std::erase(game.dot_queue, Dot(own));
  game.qvP->dots_shot += 1;
  PP_Dot_Hit(own);
  return true;
}

// --- failing

void PPMechanic::PP_Block_Hit(const Dot& shot, Info& block, const PPAim::Contact& contact, float severity) {
  const bool done = engine::Guard("DotGameManager.PP_Block_Hit", [&] {
    engine::CancelAll();
    // Ends the judging of the other shots and makes a late Flown_Past return at once.
    game.game_over = true;
    pp_missed_dot = shot;
    // The ring goes back to the moment of contact before any position is read, so the marks and
    // the thing that was met stand as the shot found them.
    game.dot_rotation_manager->Rewind_To(contact.t);
    Place_Free_Ends();
    engine::Object& met = block.block ? *block.sprite : *block.entangled_obj;
    const engine::Vec3 at = met.world_position();
    game.last_shot_dot = shot;
    game.collided_last_dot = met;
    const float r_shot = Radius(*shot), r_met = Radius(met);
    // Two dots of radius 0.2 touch at 0.4; the shot is moved up until 0.334 is left, so that they
    // visibly overlap.
    const double inside = PPAim::AdvanceToDepth(contact.shot_at.x - at.x, contact.shot_at.y - at.y, r_met + r_shot,
                                                kShownInside * std::min(r_shot, r_met), r_shot);
    shot->set_world_position(
        {contact.shot_at.x, contact.shot_at.y + static_cast<float>(inside), shot->world_position().z});
    QVShareCards::Capture_PP_Close(game, game.Share_Board_PP(),
                                   {game.qvP->current_level, game.qvP->fail_count + 1, game.totalDots}, shot,
                                   block.sprite);
    game.outcome->Level_Failed({.shot = shot, .met = met, .severity = severity, .close = severity < 0.5f});
  });
  // The attempt may already be marked as over with no outcome reported, and play would stop there.
  if (!done) game.outcome->Never_Hang();
}

// The shot that failed and all that had not landed stand in a new queue; what sits on its stick counts.
void PPMechanic::Retry() {
  // Counted before the lists are emptied: three waiting and two in flight give a queue of five.
  game.totalDots = static_cast<int>(game.dot_queue.size() + pp_in_flight.size());
  for (const Shot& shot : pp_in_flight) engine::Destroy(shot.dot);
  pp_in_flight.clear();
  misses.clear();
  game.Clear_Queue();
  Make_Queue(game.totalDots);
  game.outcome->Resume_Play();
}

}  // namespace QV
