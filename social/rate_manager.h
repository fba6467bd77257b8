#pragma once
#include <functional>

#include "core/component.h"

namespace QV {

// Takes the player to rate the game: the store's review sheet, or its page. Whether and when to ask is decided
// elsewhere.
class QVRateManager final : public QVComponent {
 public:
  void Rate_App(bool player_initiated);

 private:
  bool Sheet_Would_Stay_Closed(bool player_initiated) const;
  void Ask_For_Sheet();
  void InitReview();
  void LaunchReview();
  void Fall_Back_To_Page();
  void Direct_Open_Android_Rate_URL();
  std::function<void(bool)> Once_Answered(void (QVRateManager::*yes)());  // a refusal leads to the page

  int question = 0;  // to the store; only the answer to the last one counts, and once
};

}  // namespace QV
