#pragma once
#include "core/component.h"
#include "engine/deferred.h"
#include "engine/interface.h"

namespace QV {

// Lies over all scenes: the strip behind the banner, and an older banner and full-screen ad of our own. Those two are
// asleep until an overlay has them and wires their controls; without them every call answers no.
class QV_Ad_View_Manager final : public QVComponent {
 public:
  static void Make();  // hidden
  SceneRef<engine::Object> ad_view_background{this, "ad_view_background"};

  // --- the older ads (in_house_ads.cpp)
  Ref<engine::Object> in_house_banner, in_house_inter, in_house_inter_close_button;
  Ref<engine::Image> in_house_inter_progress;
  bool Show_IH_Banner();
  void Hide_IH_Banner();
  void Pressed_IH_Banner();
  bool Show_IH_Inter();  // not on the first two days
  void Close_IH_Inter();
  void Hide_IH_Inter();
  void Pressed_IH_Inter();

 protected:
  void OnEnable() override;

 private:
  void Open_Promo_Link(const char* event);
  void Inter_Timer_Ended();
  engine::DelayId inter_timer_ = -1;
};

}  // namespace QV
