#pragma once
#include "core/card_view.h"

namespace QV {

// Invites to the players' chat.
class QVDiscordView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Discord_Pressed();
  static void Open_Chat(const Ref<QVPreferences>& state);
};

}  // namespace QV
