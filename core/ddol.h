#pragma once
#include "core/component.h"
#include "engine/device.h"

namespace QV {

// What all rooms know of the root object, which starts the game and keeps the books when the player leaves and returns
// (app/root.h).
class QVDDOL : public QVComponent {
 public:
  bool EnableScreenCapturing = false, EnableVideoCapturing = false;  // only in the development environment
  bool ignoreFocus = false;                 // the game itself sent the player away (an ad, the share sheet…)
  bool ignore_due_to_push_request = false;  // away for the notification permission

  bool Screen_Capturing() const { return EnableScreenCapturing && engine::Device::Get().development_build; }
  bool Video_Capturing() const { return EnableVideoCapturing && engine::Device::Get().development_build; }
  bool Capturing_Media() const { return Screen_Capturing() || Video_Capturing(); }
};

// Keeps its object through scene changes.
class QVDoNotDestroyScript final : public engine::Component {
 public:
  bool set_ddol = false;

 protected:
  void OnEnable() override {
    if (set_ddol) object().Keep();
  }
};

}  // namespace QV
