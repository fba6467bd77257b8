#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "core/component.h"
#include "engine/contacts.h"
#include "engine/draw.h"
#include "engine/text.h"

namespace QV {

class DotGameManager;
class DotLineManager;

// Turns the dots of one ring. Angles are radians from the centre's right, counter-clockwise: the top is π/2, the
// bottom, where shots arrive, 3π/2. While it turns they stay within one turn: large floats would turn at speeds of
// their own. Speeds are degrees per second.
class DotRotationManager final : public engine::Component {
 public:
  struct DotInfo {
    Ref<engine::Object> sprite;  // the dot, or the end of a stick
    float angle = 0, radius = 0;
    float rate = 0;                     // radial speed while a pass is shown
    Ref<engine::Object> entangled_obj;  // carried along with it
    bool ignore = false;                // placed by someone else
    float precision = 0.65f, prev_angle = 0;
    bool stuck = false;  // what it carries sits off the tip
    float stuck_along = 0, stuck_across = 0;
    bool block = false;
    float block_scale = 0;
    bool normalDirection = false, normalDirectionSet = false;  // while a pass is shown

    float AngleAt(float t) const;  // 0: a frame ago, 1: now
  };
  using DotInfoPtr = std::shared_ptr<DotInfo>;

  SceneRef<DotGameManager> dot_game_manager{this, "dot_game_manager"};
  SceneRef<DotLineManager> dot_line_manager{this, "dot_line_manager"};
  SceneRef<engine::Object> dot_parent{this, "dot_parent"};

  std::vector<DotInfoPtr> dots_circulating;
  std::vector<Ref<engine::Object>> blank_dots, norm_dots;
  struct Start {
    float speed = 30, radius = 3;
    bool normalDirection = true;
  } start;  // as the level begins
  float radius = 3, radius_start = 3, radius_end = 3, speed = 0.1f, direction = 1, lerpTime = 0;
  bool dynamic_radius = false;
  float rot_speed = 30, speedVary = 2, speedChange = 2, diviThru = 0;
  bool speed_varied = true, normalDirection = true;
  float alterVary = 0;
  bool alternateDirection = false, alternate_inverted = false, blanksExpanded = false, stopRotating = false,
       intro_welcome_mode = false;
  DotInfoPtr last_dot_info;
  Ref<engine::Object> last_dot;

  // sticks and blocks
  bool ppMode = false;
  std::vector<float> stick_angles, stick_precision, block_angles, block_scales;
  float default_precision = 0.65f;
  std::vector<Ref<engine::Object>> block_sticks;
  // blanks of the four-sided board
  std::vector<Ref<engine::Object>> kk_blanks;
  std::vector<float> kk_blank_base;

  // An angle of 0 is none: it joins at the bottom or at the top.
  void Add_Sprite_To_Rotation(Ref<engine::Object> dot, bool at_bottom, float angle = 0, bool ignore = false);
  void Join_At(Ref<engine::Object> dot, float angle);  // at any, 0 too
  void Add_Blank_Dots(int count);
  void Check_Dot_Circulating_Dot_Info(Ref<engine::Object> dot);  // takes its record off the ring
  DotInfoPtr Get_Dot_Info(Ref<engine::Object> dot) const;
  void Take_Back(Ref<engine::Object> dot);  // a returned shot: off the ring, without its stick
  void Capture_Pre_Shot_State();
  bool Restore_Pre_Shot_State();
  void Rewind_To(float t);
  void Remove_Last_Dot();  // asleep: no level takes a dot off again
  void Remove_All_Dots();
  void Speed_Vary();
  void Direction_Alternate();
  void Stop_Timers();
  void Expand_Blanks();
  void Swell(const std::vector<Ref<engine::Object>>& dots, float factor);  // of their own size
  void Reset_Sizes();
  float Own_Radius(const Ref<engine::Object>& dot) const;  // while it swells, too
  float CalculateNewAngle(float angle, bool counter_clockwise) const;
  static engine::Vec3 CalculateNewPosition(engine::Vec3 centre, float angle, float radius);

  engine::Vec3 Stuck_Position(engine::Vec3 centre, engine::Vec3 tip, const DotInfo& info) const;
  void Set_Dot_Entangled(Ref<engine::Object> stick, Ref<engine::Object> dot);
  void Set_Dot_Stuck(Ref<engine::Object> stick, Ref<engine::Object> dot, float along, float across);
  void Add_Empty_Sticks(int count, float dot_size);
  void Add_Block_Sticks();
  void Add_KK_Blanks(const std::vector<float>& degrees, const std::vector<float>& scales);
  void Pulse_KK_Blanks(bool swell);
  void Reset_KK_Blank_Scales();

  DotRotationManager() { late_order = -10; }

 protected:
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  void Turn();
  void Place(DotInfo& info, float angle);
  void Register(DotInfoPtr info);
  std::unordered_map<Ref<engine::Object>, float> pre_shot_angles;
  std::unordered_map<Ref<engine::Object>, engine::Vec3> own_sizes;  // of all that swells
  bool pre_shot_captured = false, late_update_failure_reported = false;
};

// Every dot carries one: it hands a contact to the controller.
class DotCollider final : public engine::Component {
 public:
  Ref<DotGameManager> dot_game_manager;
  Ref<DotRotationManager> dot_rotation_manager;  // the ring that it is queued for or turns on
  bool able_to_collide = true;

 protected:
  void OnContact(const Ref<engine::Object>& other) override;
};

}  // namespace QV
