#pragma once
#include <string_view>
#include <vector>

#include "core/card.h"
#include "social/rate_box.h"

namespace RX {

// The rate box: stars to choose, and three answers.
class RateBoxUI final : public engine::Component {
 public:
  static RateBoxUI& Make(RateBoxes style);
  // Without words for it, a button that puts off or opts out is not there.
  void SetUIText(std::string_view title, std::string_view message, std::string_view opt_out, std::string_view later,
                 std::string_view rate);
  void Stars(int n);
  void Rate();
  void Later();
  void OptOut();

 private:
  bool Hide();  // false when it is on its way already: one answer counts
  void Die() { object().Destroy(); }

  engine::Ref<QV::Card> card;
  engine::Ref<engine::Text> title, message;
  engine::Ref<engine::Button> rate_button, later_button, opt_out_button;
  std::vector<engine::Ref<engine::Image>> stars;
  int rating = 0;
  bool hidden = false;
};

}  // namespace RX
