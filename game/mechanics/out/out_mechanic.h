#pragma once
#include "engine/draw.h"
#include "game/mechanic.h"

namespace QV {

// Shoot out: the queue turns round the hub like the hand of a clock, its head outermost. A tap fires the head onto a
// circle that stands still, where blanks and earlier shots sit. Asleep, as other modifiers are
// (rules/classic_fields.inc).
class OutMechanic final : public Mechanic {
 public:
  using Mechanic::Mechanic;
  using Dot = Ref<engine::Object>;

  float current_angle = 0;  // of the hand, radians

  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::JJ; }
  void Prepare(int /*source*/) override {}  // a classic row: the table has written the controller's parameters
  void Build(bool retrying) override;
  void Update() override;
  Press Touched(const Tap& tap) override;
  void Fire(const Tap& tap) override;
  bool Contact(engine::Object& own, engine::Object& other) override;
  void Passed() override;

  float CalculateShotAngle() const;  // where the next shot lands

 private:
  void Make_Hub_Small();
  void Make_Queue();
  void Follow_Hand(const Dot& dot, float away);
  void Draw_Stick();
  void Landed(const Dot& dot, float angle);

  Ref<engine::Line> stick;  // from the hub to the head
};

}  // namespace QV
