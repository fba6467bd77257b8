#pragma once
#include "engine/deferred.h"
#include "engine/routine.h"
#include "engine/text.h"
#include "game/classic_ring.h"

namespace QV {

// What the first lesson says, and its balls.
class Intro_Welcome_Manager final : public engine::Component {
 public:
  SceneRef<engine::Text> welcome_label{this, "welcome_label"};
  SceneRef<engine::Object> particles{this, "particles"}, celebration_particles{this, "celebration_particles"};
};

// The first lesson: shoot at an empty ring, then into the spaces of another. It plays in place of a level while the
// controller's intro_welcome_mode is on, which something must set before the scene's first frame. Nobody fails in it;
// the level follows.
class Welcome final : public ClassicRing {
 public:
  using ClassicRing::ClassicRing;
  void Build(bool retrying) override;
  void Counted(const Ref<engine::Object>& dot) override { Intro_Dot_Landed(dot); }
  bool Contact(engine::Object& own, engine::Object& other) override;

 private:
  void Intro_Welcome_Flow();
  void Intro_Dot_Landed(const Ref<engine::Object>& dot);
  engine::Routine Intro_Dot_Collided();
  void Say(std::string_view text, float seconds_a_letter = 0.005f);
  Ref<engine::Object> Label() const { return intro_welcome_manager->welcome_label->object(); }
  engine::Tween Fade_Label(float from, float to, float seconds);
  void Move_Label(float y, float delay = 0);
  void Set_Up_Ring();
  void Queue_Dots();
  void Open_Touches();
  void Clear_Board();
  void Complete_Stage();
  void End();

  Ref<Intro_Welcome_Manager> intro_welcome_manager;
  int intro_welcome_stage = 1;  // 2: with dots to avoid
  bool intro_welcome_collided = false;
};

// Types a text over another, of which the first letters stay.
engine::Routine Animate_Text_Change(Ref<engine::Text> label, std::string text, int letters_kept, float delay);

}  // namespace QV
