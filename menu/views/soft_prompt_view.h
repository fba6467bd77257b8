#pragma once
#include "core/card_view.h"

namespace QV {

// Explains notifications before the system asks. Survives scene changes.
class QV_Soft_iOS_Prompt_View final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Allow_Pressed();
  void Later_Pressed();
  void Close_View() override;  // whatever the finger did before

 protected:
  void OnEnable() override { Check_QVP(); }
};

}  // namespace QV
