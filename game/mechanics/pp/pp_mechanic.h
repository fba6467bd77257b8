#pragma once
#include "game/mechanic.h"
#include "game/mechanics/pp/rules/pp_aim.h"
#include "game/outcome/outcome.h"
#include "game/ring.h"

namespace QV {

// A ring of empty sticks. A shot lands on the stick that stands at the bottom as it comes by; one that finds none, or
// meets a block or an earlier dot, fails the level.
class PPMechanic final : public Mechanic {
 public:
  using Mechanic::Mechanic;
  using Dot = Ref<engine::Object>;
  using Info = DotRotationManager::DotInfo;

  Policy::PPLadder::Level pp_level;
  float pp_dot_scale = 0.08f;
  float pp_block_reach_max = 0;  // the largest radius of anything that a shot can meet
  struct Shot {
    Dot dot;
    float prev_y = 0;     // where it was last judged
    bool judged = false;  // once, as it comes by the sticks
  };
  std::vector<Shot> pp_in_flight;  // also the one that failed the level
  Dot pp_missed_dot;
  struct FreeEnd {  // the open ring at the end of a free stick
    Dot stick, mark;
  };
  std::vector<FreeEnd> free_ends;

  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::PP; }
  std::string_view lesson(int /*source*/) const override { return "LAND DOTS ON STICKS!"; }
  void Prepare(int source) override;
  void Build(bool retrying) override;
  void Capture_Start() override;
  void Fire(const Tap& tap) override;
  void Rings_Have_Turned() override;
  bool one_way() const override { return true; }
  bool Contact(engine::Object& own, engine::Object& other) override;
  bool Can_Retry() const override { return static_cast<bool>(pp_missed_dot); }
  void Retry() override;

 protected:
  std::vector<Reach> Rings_In_Reach() const override;

 private:
  struct Board {  // the ring as a shot meets it
    std::vector<Info*> free, solid;
    std::vector<Policy::PPAim::Stick> sticks;        // the free ones
    std::vector<Policy::PPAim::Obstacle> obstacles;  // the solid ones
  };
  struct Miss {  // a shot that found no stick, as it came by
    Dot shot, nearest_stick;
    float severity = 1;
    float ring_at = 0;         // the angle of the ring's first record
    std::vector<Shot> flying;  // it, and the others that had been fired
  };
  void Make_Queue(int dots);
  void Mark_Free_Ends();
  void Place_Free_Ends();
  void Open_Stick_Taken(const Dot& stick);
  Board Look() const;
  void Judge_PP_Shots();
  void Judge(Shot& shot);
  void Land_PP_Shot(const Dot& shot, Info& stick, Policy::PPAim::StuckPlace place);
  void PP_Dot_Hit(const Dot& dot);
  void PP_Block_Hit(const Dot& shot, Info& block, const Policy::PPAim::Contact& contact, float severity);
  void Lead_Over_Hub(const Dot& dot);
  void Flown_Past(const Dot& dot);
  void Show_Again(const Miss& miss);

  std::vector<Miss> misses;
};

}  // namespace QV
