#pragma once
#include <string>

#include "game/outcome/outcome.h"

namespace QV {

// From a finished level straight to the next attempt, past the menu. At most one ad or card comes between. Asleep until
// the game's scene sets Outcome::able_to_speed_up.
class SkipRoad final : public OutcomePart {
 public:
  void End_Level_Skip();
  void Reload_Scene();

 private:
  void End_Level_Data();
  void Return_Promo_View();
  std::string Promo_Due();  // "" for none
  bool Asks_To_Share_A_Medal();
  bool Retry_Pause_Due() const;
  void Pause_Before_Retry();

  int medal_asked_about = 0;  // its level
};

}  // namespace QV
