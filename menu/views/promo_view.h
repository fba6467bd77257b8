#pragma once
#include <string>

#include "core/card_view.h"

namespace QV {

// A promotion that came with the remote configuration. Its type says what the button does: "promo_share", "promo_rate",
// "promo_jj_plus" or "promo_url"; with any other it only closes.
class QVPromoView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Promo_Pressed();
  void Close_View() override;

 private:
  void Share();
  std::string promo_type, promo_url;
};

// The menu's button to a page, or to sharing or rating the game: "internal:promo_share_app", "internal:promo_rate_app".
class PromoButtonController final : public QVComponent {
 public:
  void Promo_Button_Pressed();

 protected:
  void OnEnable() override { Set_Promo_Info(); }

 private:
  void Set_Promo_Info();
  std::string promo_url;
};

}  // namespace QV
