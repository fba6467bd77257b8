#pragma once
#include "core/component.h"

namespace QV {

// The strip behind the banner, for all scenes.
class QV_Ad_View_Manager final : public QVComponent {
 public:
  static void Make();  // hidden
  SceneRef<engine::Object> ad_view_background{this, "ad_view_background"};

 protected:
  void OnEnable() override;
};

}  // namespace QV
