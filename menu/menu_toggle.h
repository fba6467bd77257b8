#pragma once
#include <string_view>

#include "core/component.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

class QVLightDarkModeController;

// A pill with an icon and its words: blue while what it names is on, an outline otherwise.
class MenuToggle final : public QVComponent {
 public:
  SceneRef<engine::Image> image{this, "image"}, icon{this, "icon"};
  SceneRef<engine::Text> label{this, "label"};
  SceneRef<QVLightDarkModeController> look{this, "look"};
  void Set(bool lit);
  void Set(bool lit, std::string_view words);
  bool lit() const { return lit_; }

 private:
  bool lit_ = false;
};

}  // namespace QV
