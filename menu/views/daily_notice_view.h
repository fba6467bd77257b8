#pragma once
#include "core/card_view.h"

namespace QV {

// Invites whoever is stuck on a level to today's daily.
class QVDailyNoticeView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Play_Pressed();
  void Close_View() override;

 protected:
  void OnEnable() override;

 private:
  bool closing = false;
};

}  // namespace QV
