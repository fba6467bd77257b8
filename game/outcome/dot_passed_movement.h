#pragma once
#include <vector>

#include "core/launch.h"
#include "engine/camera.h"
#include "game/outcome/rules/pass_choreography.h"
#include "game/ring.h"

namespace QV {

namespace Policy {
struct PassCore;
}

// Lets the dots of one ring fly apart after a pass. Off until Begin; from then on it alone places them. Sorted passes
// are a dance: the dots burst out, sort themselves evenly round the ring, lock one by one, and end in a climax.
class DotPassedMovement final : public engine::Component {
 public:
  SceneRef<DotRotationManager> dot_rotation_manager{this, "dot_rotation_manager"};
  SceneRef<DotLineManager> dot_line_manager{this, "dot_line_manager"};

  // --- of this pass, set before Begin
  bool sorted_pass = true;
  float hold_seconds = 3.5f;
  int pass_level = 0, pass_fail_count = 0;
  bool pass_cleared_wall = false, pass_replay = false, pass_plus_mode = false;
  float pass_rate = 1.8f;  // inward, units a second, where `radius` is set

  float radius = 0;  // above 0 the dots are drawn in
  bool enable_rot_speed = false;
  float rot_speed = 30;                          // degrees a second
  float tap_rev = 0;                             // spin added by taps; it fades
  static inline PerLaunch<int> last_style = -1;  // of the last sorted pass

  DotPassedMovement() { late_order = -8; }  // after the rings, before all that follows their dots

  void Begin();
  void Rev(const Policy::PassCore& core);

 protected:
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  using DotInfo = DotRotationManager::DotInfo;
  struct Dancer {
    DotRotationManager::DotInfoPtr info;
    float start = 0, target = 0;  // angles
    float stagger = 0, spin = 0, burst = 1, own_radius = 0;
    engine::Vec3 base_scale{1, 1, 1};
    engine::Colour base_colour;
    float stick_width = 0;
    bool locked = false;
    float progress = 0, ease = 0;  // of its sorting, this frame
  };

  bool Leads() const;  // the main ring's moves the camera and the hub for all
  void Pass_Frame();
  void Classic_Pass_Frame();
  void Choreographed_Pass();
  void Choreograph();
  float Way_Out(float from, float zoom) const;
  float Way_To_The_Next_Ring(float from) const;
  float Rate_Into_Sight() const;
  void Note_Rest(Dancer& dancer);
  void Move_Dancers(float dt);
  void Place(DotInfo& info, float angle, float at_radius);
  float CalculateNewAngle(float angle, bool normal_direction) const;

  // --- flourishes (pass_flourishes.cpp)
  static Ref<engine::Object> Visible_Dot(const DotInfo& info);
  Ref<engine::Line> Stick_For(const Ref<engine::Object>& dot) const;
  void Lock_Flourish(const Dancer& dancer);
  void Lock_Touch();
  void Climax_Flourish();
  static void Stick_Pulse(const Ref<engine::Line>& stick, float base_width);

  std::vector<Dancer> dancers;
  Policy::PassChoreography::Shape shape;
  bool ready = false, climax_fired = false, failure_reported = false;
  float burst_seconds = 0, sort_seconds = 0, climax_seconds = 0, t = 0, spin_accum = 0;
  Ref<engine::Camera> zoom_camera;  // while the dance drives its size
  float zoom_base_size = 0;
};

}  // namespace QV
