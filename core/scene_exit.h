#pragma once
#include <string_view>

#include "core/component.h"

namespace QV {

// Takes a scene's picture down before another one takes over. A scene without it is cut.
class SceneExit : public QVComponent {
 public:
  virtual float Leave(std::string_view next) = 0;  // begins, and answers how many seconds it takes
};

}  // namespace QV
