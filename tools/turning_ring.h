#pragma once
#include "engine/engine.h"

// The board by which the engine is timed: numbered dots with sticks on a ring of radius 2 that turns 60° a second.
// Every 30 frames a shot leaves 4 units below it at 8 units a second and is destroyed 20 frames later.
namespace turning_ring {

class Ring : public engine::Component {
 public:
  explicit Ring(int dots) : dots_(dots) { late_order = -10; }
  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  struct Dot {
    engine::Vec2 home;
    engine::Ref<engine::Object> object;
    engine::Ref<engine::Tube> stick;
  };
  int dots_;
  std::vector<Dot> ring_;
  float angle_ = 0;
  int frames_ = 0;
  engine::Ref<engine::Object> shot_;
};

void Build(int dots);    // as the running scene's board
void Rebuild(int dots);  // the same from nothing, after the one that stands is destroyed
int overlaps();          // contacts told so far

}  // namespace turning_ring
