#pragma once
#include "core/card_view.h"

namespace QV {

// The version, ways to write to us, and to begin anew.
class QVHelpView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Help_Pressed();  // a mail with what we need to know
  void Reset_App();
  void Terms_Pressed();
  void Privacy_Options_Pressed();
  void Restore_Scores();
  void Close_View() override;
};

}  // namespace QV
