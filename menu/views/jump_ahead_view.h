#pragma once
#include <vector>

#include "core/card_view.h"
#include "engine/interface.h"

namespace QV {

// The offer to skip ahead by passing one hard level.
class QVJumpAheadView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Show(Ref<QVPreferences> state, int from_level, int challenge_level, int landing_level, int attempts);
  void Take_Pressed();
  void Not_Now_Pressed();
  void Close_View() override { Not_Now_Pressed(); }

 private:
  void Animate_In();
  void Animate_Out();

  std::vector<Ref<engine::Image>> path_dots;
  Ref<engine::Object> to_disc;
  bool closing = false;
};

}  // namespace QV
