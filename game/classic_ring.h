#pragma once
#include "game/mechanic.h"

namespace QV {

// The ring as everyone knows it: a queue below, one shot a tap, blanks in the way, and the modifiers of the classic
// table.
class ClassicRing : public Mechanic {
 public:
  using Mechanic::Mechanic;
  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::JJ; }
  bool classic() const override { return true; }
  Manner manner() const override;
  bool one_way() const override { return true; }

  void Prepare(int /*source*/) override {}  // the table has written the controller's parameters
  void Build(bool retrying) override;
  void Update() override;
  void Fire(const Tap&) override;
  void Counted(const Ref<engine::Object>& dot) override;
  void Collided(engine::Object& a, engine::Object& b) override;
  bool Can_Retry() const override;
  void Retry() override;
  void Restart() override;

 private:
  bool Blanks_Come_From_Above() const;
  void Feed_By_Itself();
  void Arrived_By_Itself(Ref<engine::Object> dot);
  void Give_Back_What_Would_Meet();
  void Build_Queue_Anew();
  void Shoot(Ref<engine::Object> dot);
  void Landed(Ref<engine::Object> dot);
};

}  // namespace QV
