#pragma once
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

// The launch picture, drawn on until the menu is ready: then its mark glides onto the menu's ball.
class QVLaunchLogo final : public QVComponent {
 public:
  static void Show(float handover_seconds);
  // The hero's own scale ends at rest_scale; 0 leaves its scale alone. False when there is nothing to hand over.
  static bool Hand_Over(Ref<engine::Object> hero, float rest_scale);
  static bool Waiting() { return instance && !instance->handing_over; }
  static bool Active() { return static_cast<bool>(instance); }

 protected:
  void OnFrame() override;

 private:
  struct Place {  // in fractions of the screen
    engine::Vec2 centre, size;
  };
  struct Hero;
  void Build();
  void Lay_Out();
  void Remove();
  void Scene_Loaded(const std::string& scene);
  void Pose(Hero& hero, float u);
  static engine::Routine Menu_Fallback(QVLaunchLogo& self);
  static engine::Routine Glide(QVLaunchLogo& self, Ref<engine::Object> hero, float rest_scale);

  static inline Ref<QVLaunchLogo> instance;
  Ref<engine::Image> cover, mark, word;
  Place mark_home;
  float seconds = 0.6f;
  bool handing_over = false;
  double created_at = 0;
  engine::Vec2 laid_out{-1, -1};  // for this screen
};

}  // namespace QV
