/*
 * Plays a board on which lanes of dots creep into turning rings while the player's hold sets their
 * speed. A group's creep u decides everything about its lanes: Creep advances it, YV_Line_Position
 * derives the dots' places from it, and a front dot lands once u reaches its ArriveU. Dots under
 * way are in yv_lanes, landed ones in yv_landed with their lane, and dot numbers are counted from
 * these lists. After a contact Collided finds the dot to blame; Retry then gives back a landed
 * one, rewinds u and lays out the lanes anew.
 */
#include "game/mechanics/yv/yv_mechanic.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/outcome/outcome.h"
#include "game/pulse.h"
#include "game/ring.h"

namespace QV {
namespace {

using Policy::MotionSchedule, Policy::YVBoard, Policy::YVDifficulty, Policy::YVFlow, Policy::YVLadder;

constexpr double kRounding = 1e-9, kStands = 1e-6;
// StartS adds a length of the same name in the board rules, and Rewind takes it off again here, so
// the two must stay equal.
constexpr double kHead = 0.25;  // from a lane's bend to its first slot

}  // namespace

void YVMechanic::Prepare(int source) {
  yv_level = YVLadder::For(source);
  // Done before Ww() is called, so that the ring board gets the same lanes. The spacing was
  // settled with the gaps and is kept.
  if (!game.KK_Queue_Gaps())
    for (auto& lane : yv_level.Lanes) lane.Slots.clear();
  board.Prep_WW_Board(yv_level.Ww());
  // The rings follow their own schedule, not the usual timers.
  game.speedVary = 0;
  // Set after Prep_WW_Board, which takes the level's row into the game and would otherwise have
  // the last word.
  game.alternateDirection = game.canStop = false;
  game.totalDots = yv_level.Ww().Dots();
  yv_groups.assign(YVBoard::Groups(yv_level), {});
  yv_lanes.assign(yv_level.LaneCount(), {});
}

void YVMechanic::Build(bool /*retrying*/) {
  // The rings come first: the lanes need ww_origin for their positions and the rings that they
  // feed.
  board.WW_Build_Rings();
  YV_Drive_Rings();
  YV_Create_Lines();
  board.WW_Add_Blanks();
  game.Start_Pulses();
  Start_Pulse();
}

std::vector<Reach> YVMechanic::In_Reach() const {
  auto reach = board.In_Reach();
  // A lane adds only its front dot, the next one to land.
  for (const auto& lane : yv_lanes)
    if (!lane.empty()) reach.push_back(Disc(*lane.front()));
  return reach;
}

// --- the board

engine::Vec3 YVMechanic::YV_Line_Position(int lane, int dot) const {
  const double start = YVBoard::StartS(yv_level, lane, dot, board.ww_gap);
  // The group's creep times the lane's pace is how far this dot has come. PathPoint holds it on
  // the circle if that is more than its start.
  const double crept = yv_level.PaceOf(lane) * yv_groups[YVBoard::GroupOf(yv_level, lane)].u;
  return board.In_World(YVBoard::PathPoint(yv_level, lane, start - crept, board.ww_gap));
}

// The number of dots that have left the lane, which is also the number of its front dot: with 5 of
// 8 still there, dot 3 is next.
int YVMechanic::Left_Lane(int lane) const { return yv_level.CountOf(lane) - static_cast<int>(yv_lanes[lane].size()); }

void YVMechanic::YV_Create_Lines() {
  engine::Guard("DotGameManager.YV_Create_Lines", [&] {
    std::vector<int> left;
    int last_lane = -1;  // whose last dot arrives last
    double latest = 0;
    for (int lane = 0; lane < yv_level.LaneCount(); ++lane) {
      // Dots on the rings are not made again, so the same code serves the first build and a retry.
      left.push_back(static_cast<int>(std::ranges::count(yv_landed, lane, &std::pair<Dot, int>::second)));
      const int last = yv_level.CountOf(lane) - 1;
      if (left[lane] > last) continue;
      const double arrives = YVBoard::ArriveU(yv_level, lane, last, board.ww_gap);
      // On a tie the lane with the lower number keeps the mark.
      if (arrives > latest) latest = arrives, last_lane = lane;
    }
    for (int lane = 0; lane < yv_level.LaneCount(); ++lane)
      for (int k = left[lane]; k < yv_level.CountOf(lane); ++k) {
        // Counts down to 1 at the lane's end: dot 3 of 8 shows 5. The last argument is true for
        // one dot, the one that arrives last of all.
        const int number = yv_level.CountOf(lane) - k;
        engine::Object& dot = game.Queue_Dot(YV_Line_Position(lane, k), number, lane == last_lane && number == 1);
        dot.set_scale(board.ww_dot_scale * static_cast<float>(YVDifficulty::LaneSize(yv_level, lane)));
        dot.find<DotCollider>()->dot_rotation_manager = board.Ring_Fed_By(lane);
        yv_lanes[lane].emplace_back(dot);
      }
  });
}

void YVMechanic::YV_Drive_Rings() {
  for (int k = 0; k < yv_level.RingCount(); ++k) {
    auto& ring = *game.rings[k];
    const double rate = MotionSchedule::RateOf(YVDifficulty::Turning(yv_level, k), yv_clock, yv_clock, yv_clock);
    // A standing ring keeps its earlier speed and direction, as the lines below are skipped.
    ring.stopRotating = std::abs(rate) < kStands;
    if (ring.stopRotating) continue;
    ring.rot_speed = static_cast<float>(std::abs(rate));
    ring.normalDirection = rate > 0;
  }
}

void YVMechanic::Start_Pulse() {
  // Stops an earlier timer first, so that a retry does not leave two running.
  Clean_Up();
  pulse_swollen = false;
  if (yv_level.PulseEvery > 0) game.Repeat("Pulse_Blanks", yv_level.PulseEvery, [this] { Pulse_Blanks(); });
}

void YVMechanic::Pulse_Blanks() {
  if (game.game_over) return;
  pulse_swollen = !pulse_swollen;
  for (const auto& ring : game.rings) ring->Pulse_KK_Blanks(pulse_swollen);
}

void YVMechanic::Clean_Up() { game.CancelTimer("Pulse_Blanks"); }

// --- in play

Press YVMechanic::Touched(const Tap& tap) {
  if (game.dot_queue.empty()) return Press::Ignored;
  yv_holding = yv_started = game.first_touch = true;
  // Without a pointer, or where Ring_At gives a negative number, the main ring is held.
  yv_hold_ring = yv_level.Choose && tap.pointer ? std::max(0, board.Ring_At(*tap.pointer)) : 0;
  yv_finger = game.fingers.empty() ? -1 : game.fingers.back();
  game.Hide_First_Hint();
  return Press::Taken;
}

void YVMechanic::Update() {
  engine::GuardOnce("DotGameManager.YV_Update", update_failure_reported, [this] {
    // The fingers are read first so that the creep of this frame already follows them. The clock
    // and the rings run from the start, while the lanes wait for the first touch.
    Follow_Fingers();
    const double seconds = QVFrameSmooth::Rotation_Dt(game.qvP);
    yv_clock += seconds;
    YV_Drive_Rings();
    if (yv_started) Creep(seconds);
  });
}

// The newest that is still down holds.
void YVMechanic::Follow_Fingers() {
  if (game.fingers.empty()) {
    // With no finger down, the space key can keep up a hold but not begin one.
    yv_holding = yv_holding && engine::Input::KeyHeld(engine::Key::Space);
  } else if (const int newest = game.fingers.back(); std::exchange(yv_finger, newest) != newest && yv_level.Choose) {
    // Reached once for each change of the newest finger, as the exchange has stored it. The ring
    // is chosen by where the touch began, not by where it has moved.
    if (const auto* touch = engine::Input::Find(newest))
      yv_hold_ring = std::max(0, board.Ring_At(game.Logic_Screen(touch->start)));
  }
}

void YVMechanic::Creep(double seconds) {
  for (int i = 0; i < static_cast<int>(yv_groups.size()); ++i) {
    Group& group = yv_groups[i];
    const bool held = yv_holding && (!yv_level.Choose || i == yv_hold_ring);
    const auto crept = YVFlow::Step(group.v, YVFlow::Target(yv_level, held), seconds, YVFlow::RiseOf(yv_level),
                                    YVFlow::FallOf(yv_level));
    group.v = crept.speed;
    group.u += crept.distance;
    // Notes the countdown at each creep, so that Rewind can find the time that belongs to an
    // earlier place.
    if (game.timeLimit) group.clocks.emplace_back(group.u, game.countdown);
  }
  bool felt = false;
  for (int lane = 0; lane < yv_level.LaneCount(); ++lane) {
    // Keeps a rounding error in the sum from delaying a landing by a frame.
    const double u = yv_groups[YVBoard::GroupOf(yv_level, lane)].u + kRounding;
    // Several dots can land in one frame. Each landing shortens the lane, so Left_Lane moves on to
    // the next dot and the loop ends.
    while (!yv_lanes[lane].empty() && u >= YVBoard::ArriveU(yv_level, lane, Left_Lane(lane), board.ww_gap)) {
      // Felt once per frame, however many dots and lanes land in it.
      if (!std::exchange(felt, true)) Feel_Landing();
      YV_Land_Front(lane);
    }
    // Counted again after the landings. An empty dot is not moved but still uses up its number, so
    // those behind it keep their places.
    int number = Left_Lane(lane);
    for (const Dot& dot : yv_lanes[lane]) {
      const engine::Vec3 at = YV_Line_Position(lane, number++);
      if (dot) dot->set_world_position(at);
    }
  }
}

// Nothing was shot: this is all that is heard of dots that land together.
void YVMechanic::Feel_Landing() {
  engine::Guard("DotGameManager.YV_Land_Front", [&] {
    game.Shot_Audio();
    game.qvP->qv_vibration_manager->Dot_Shot();
  });
}

// A landing that goes wrong still counts: the level could not be finished without it.
void YVMechanic::YV_Land_Front(int lane) {
  // Copied before the erase, which shifts the other dots forward and would make a reference stand
  // for the next one.
  const Dot dot = yv_lanes[lane].front();
  yv_lanes[lane].erase(yv_lanes[lane].begin());
  std::erase(game.dot_queue, dot);
  // The lists and counts are changed before the guarded part, so they agree even if joining the
  // ring fails.
  yv_landed.emplace_back(dot, lane);
  game.qvP->dots_shot += 1;
  game.last_shot_dot = dot;
  engine::Guard("DotGameManager.YV_Land_Front", [&] {
    // Land takes the angle from the lane's side, so the dot must stand exactly at the entry.
    dot->set_world_position(board.Entry(lane));
    board.Land(dot, lane);
  });
  game.Dot_Landed(dot, false);
}

// --- after a contact

// A dot that was still creeping stays in its lane, which goes back as a whole. Of two that have landed the later one is
// given back.
void YVMechanic::Collided(engine::Object& a, engine::Object& b) {
  Clean_Up();
  yv_return_dot = {};
  retry_ready = false;
  const auto blame = [&](const Dot& shot, const Dot& met) {
    game.last_shot_dot = shot;
    game.collided_last_dot = met;
    retry_ready = true;
  };
  // Either object may be the one to blame, so both orders are tried.
  const std::pair<Dot, Dot> pairs[] = {{a, b}, {b, a}};
  for (const auto& [dot, other] : pairs)
    for (const auto& lane : yv_lanes)
      if (std::ranges::find(lane, dot) != lane.end()) blame(dot, other);
  // Goes from the newest landing back, and not at all if a creeping dot has been blamed already.
  for (auto one = yv_landed.rbegin(); one != yv_landed.rend() && !retry_ready; ++one)
    for (const auto& [dot, other] : pairs)
      if (one->first == dot) blame(dot, other), yv_return_dot = dot;
  if (retry_ready && !yv_return_dot) game.qvP->dots_shot += 1;  // the others were counted as they landed
}

void YVMechanic::Give_Back() {
  const auto landed = std::ranges::find(yv_landed, yv_return_dot, &std::pair<Dot, int>::first);
  if (yv_return_dot && landed != yv_landed.end()) {
    board.Ring_Fed_By(landed->second)->Take_Back(yv_return_dot);
    // One landed dot fewer in this lane makes YV_Create_Lines lay a new one in its place.
    yv_landed.erase(landed);
    engine::Destroy(yv_return_dot);
  }
  yv_return_dot = {};
}

// The next dot of every lane stands at least at the lane's head again, and all start from rest.
void YVMechanic::Rewind() {
  game.clock_at_shot = game.countdown;
  for (int i = 0; i < static_cast<int>(yv_groups.size()); ++i) {
    double u = yv_groups[i].u;
    for (int lane = 0; lane < yv_level.LaneCount(); ++lane) {
      const int next = static_cast<int>(std::ranges::count(yv_landed, lane, &std::pair<Dot, int>::second));
      if (YVBoard::GroupOf(yv_level, lane) != i || next >= yv_level.CountOf(lane)) continue;
      // This is the spacing times the slot. With 0.9, slot 2 and a pace of 1.5, u may be at most
      // 1.8 / 1.5 = 1.2, which puts the dot back at the head. The lane that demands the most
      // decides for its group, and u is never raised.
      const double beyond = YVBoard::StartS(yv_level, lane, next, board.ww_gap) - board.ww_gap - kHead;
      u = std::min(u, beyond / yv_level.PaceOf(lane));
    }
    Group& group = yv_groups[i];
    group.u = std::max(0.0, u);
    group.v = 0;
    // Drops the notes beyond the new place and takes the highest countdown among them, so the
    // player gets back the time that the lost way had cost. Of several groups the highest value
    // stands.
    while (!group.clocks.empty() && group.clocks.back().first > group.u) {
      game.clock_at_shot = std::max(game.clock_at_shot, group.clocks.back().second);
      group.clocks.pop_back();
    }
  }
  yv_started = yv_holding = false;
}

void YVMechanic::Retry() {
  // Comes before Rewind and YV_Create_Lines, since both count the landed dots to find each lane's
  // next one.
  Give_Back();
  retry_ready = false;
  Rewind();
  for (const auto& ring : game.rings) ring->Reset_KK_Blank_Scales();
  // The old queue is emptied before the new lanes are made from the rewound u.
  game.Clear_Queue();
  for (auto& lane : yv_lanes) lane.clear();
  YV_Create_Lines();
  // From here on the total is what is still to land, without the dots on the rings.
  game.totalDots = static_cast<int>(game.dot_queue.size());
  game.outcome->Resume_Play("HOLD TO CARRY ON!");
  Start_Pulse();
}

}  // namespace QV
