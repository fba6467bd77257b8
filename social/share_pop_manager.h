#pragma once
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

// Shows the picture that is being shared, above the share sheet, until the sheet answers or the player touches it.
class QVSharePopManager final : public QVComponent {
 public:
  // Cards slide in tilted or upright, as high as the sheet leaves room; screenshots fill the screen's middle.
  enum class Kind { TiltedCard, UprightCard, Screenshot };
  static QVSharePopManager& Show(const engine::PicturePtr& picture, Kind kind, float sheet_cover);
  void Back_Pressed();

 private:
  void Build(const engine::PicturePtr& picture, Kind kind, float sheet_cover);
  void Animate_Out_Then_Destroy();

  Ref<engine::Object> screenshot_preview;
  Ref<engine::Group> group;
  bool dismissing = false;
};

}  // namespace QV
