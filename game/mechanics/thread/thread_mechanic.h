#pragma once
#include <optional>

#include "engine/draw.h"
#include "game/mechanic.h"
#include "game/mechanics/step_clock.h"
#include "game/mechanics/thread/rules/thread_run.h"
#include "game/ring.h"

namespace QV {

// The player drags a dot past pegs to one red goal after another. The thread it lays must never be crossed. The hub is
// the goal to reach next; each one counts as a landing.
class ThreadMechanic final : public Mechanic {
 public:
  using Mechanic::Mechanic;
  using Dot = Ref<engine::Object>;
  using Line = Ref<engine::Line>;

  std::optional<Policy::ThreadBoard> thread_board;
  Policy::ThreadRun thread_run;
  double thread_clock = 0;   // of the board, seconds
  int thread_booked = 0;     // goals that are on their way to be counted, or are
  bool thread_hold = false;  // after a retry everything waits for the next drag
  bool thread_retry_ready = false;
  Dot thread_dot, thread_contact;             // the player; where it touched its own thread
  std::vector<std::vector<Dot>> thread_pegs;  // of each part

  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::T77; }
  std::string_view lesson(int /*source*/) const override { return "NEVER CROSS YOUR THREAD"; }
  Manner manner() const override {
    return {.elevation = Manner::kHigh,
            .fit = 1.23,
            .centres_on_hubs = false,
            .around_contact = 0.5,  // the thread on both sides of the dot that touched it
            .continue_words = "WATCH AD\nTO CONTINUE"};
  }
  void Prepare(int source) override;
  void Build(bool retrying) override;
  std::vector<Reach> In_Reach() const override;
  float closest() const override;
  void Update() override;
  void Always() override;
  Press Touched(const Tap& tap) override;
  void Fire(const Tap& tap) override;
  bool draws() const override { return true; }
  void Counted(const Dot& dot) override;
  void Collided(engine::Object& a, engine::Object& b) override;
  bool Can_Retry() const override { return thread_retry_ready; }
  void Retry() override;
  void Restart() override;
  bool own_places() const override { return true; }
  std::vector<Dot> Loose_Dots() const override;

  engine::Vec3 Thread_World(double x, double y) const;

 private:
  using Point = Policy::ThreadBoard::Point;

  // --- play (thread_mechanic.cpp)
  void Play_Frame();
  engine::Vec2 Thread_Pointer_Delta();
  void Thread_Drag_Began();
  engine::Object& Thread_Struck();
  void Stand_Beside(const engine::Object& peg);
  void Thread_Arrived(bool last);
  void Join_Ring();
  int Goals_Left() const { return thread_board->Goals() - thread_booked; }

  // --- the board (thread_scene.cpp)
  void Make_Hub();
  void Make_Part(int part);
  void Make_Goal_Rings();
  void Make_Player();
  Line Make_Ring(std::string_view name, Point centre, double radius, float width);
  void Thread_Show_Medal();
  void Start_Pulse();
  void Thread_Track();
  void Track_Pegs(engine::Colour ink);
  void Track_Lines(engine::Colour ink);
  void Track_Hub();
  void Track_Player(engine::Colour ink);
  void Paint();
  void Lay_Ring(engine::Line& ring, Point centre, double radius) const;

  // --- the camera (thread_camera.cpp)
  void Thread_Frame();

  StepClock thread_bank{1 / 240.0};
  engine::Vec2 thread_pending;  // drag that no step has taken yet, board units
  int thread_finger = -1;       // the touch that drags; -1: none
  engine::Vec2 thread_last_pointer;
  engine::PicturePtr thread_medal;  // that the player carries; null: none
  bool thread_dragged = false, thread_joined = false;

  engine::Vec3 thread_origin;                    // of the board, in the world
  std::vector<Line> thread_tracks, thread_bars;  // of each part; empty where it has none
  std::vector<Line> thread_goal_rings;           // of each goal but the first
  Line thread_trail;
  engine::Vec3 thread_hub_from;
  float thread_hub_blend = 1;  // how far the hub has glided from there to the next goal
  bool update_reported = false, goal_reported = false;
};

}  // namespace QV
