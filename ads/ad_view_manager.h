#pragma once
#include "core/component.h"

namespace QV {

// The strip behind the banner.
class QV_Ad_View_Manager final : public QVComponent {
 public:
  SceneRef<engine::Object> ad_view_background{this, "ad_view_background"};
};

}  // namespace QV
