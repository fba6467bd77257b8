#pragma once
#include "core/component.h"
#include "engine/camera.h"
#include "engine/interface.h"
#include "engine/routine.h"

namespace QV {

// Marks the two that met; the flash blinks it by `visible`. In the 3D view a lens ball takes the place of its picture.
class Highlight_Overlap final : public QVComponent {
 public:
  SceneRef<engine::Camera> mainCamera{this, "mainCamera"};
  SceneRef<engine::Rect> canvasRectTransform{this, "canvasRectTransform"};
  SceneRef<engine::Image> highlightImage{this, "highlightImage"};  // over the whole screen
  Ref<engine::Sprite> circle1Renderer, circle2Renderer;            // the shot, and what it struck
  bool dark_mode = false;                                          // the mark is dark
  bool forgiven = false;                                           // no red ground lies under it: it is red itself
  bool lens_hidden = false;                                        // the 3D view draws the first circle
  bool visible = false;

  void Mark(engine::Object& shot, engine::Object& struck, bool dark);
  void Start_Overlap_Flash();
  void Fit_Overlap_Flash(float cut_seconds, bool offer_showing);  // into the time until the cut
  void Hide();

  // A bar that was struck, between two things that may move.
  void Use_Bar2(Ref<engine::Object> a, Ref<engine::Object> b, float half_width_world);
  void Clear_Bar2() { bar2A = bar2B = {}; }
  bool Using_Bar2() const { return bar2A && bar2B; }
  engine::Vec3 Bar2A() const { return bar2A->world_position(); }
  engine::Vec3 Bar2B() const { return bar2B->world_position(); }
  float Bar2Half() const { return bar2HalfWorld; }

  // As a share of the canvas.
  static float CalculateCanvasRadius(const engine::Sprite& sprite, const engine::Camera& camera,
                                     const engine::Rect& canvas);

 protected:
  void OnLateFrame() override;

 private:
  void Run_Overlap_Flash(float cut_seconds, bool offer_showing);
  void Stop_Overlap_Flash();
  void Apply();
  std::array<float, 4> Viewport(engine::Vec3 world) const;
  Ref<engine::Object> bar2A, bar2B;
  float bar2HalfWorld = 0;
  double flash_impact_at = 0;
  engine::RoutineId flash;
};

// Builds it, hidden, on a canvas of its own.
Highlight_Overlap& Build_Highlight_Overlap(engine::Camera& camera, Ref<QVPreferences> state);

}  // namespace QV
