#pragma once
#include <limits>
#include <string>

#include "core/launch.h"
#include "menu/menu_room.h"

namespace QV {

// What the player finds after a fail: how it stands with the level, and at most one card that helps and one toast that
// tells.
class FailScreen final : public MenuRoom {
 public:
  Words level_failed_number{this, "level_failed_number"}, fail_text_2{this, "fail_text_2"},
      level_failed_timestamp{this, "level_failed_timestamp"}, level_failed_counter{this, "level_failed_counter"};
  int victory_lap_level = 0;  // what the card offers

  void Level_Failed_Layout();
  void Set_Words();
  void Recall();  // how the player's own level went, whatever was played since
  void Alternate_Fail_Text();
  float Lower_End() const;  // of all that the ball and its lines say, where they rest

 protected:
  void OnDisable() override;

 private:
  static constexpr float kNotYet = std::numeric_limits<float>::quiet_NaN();  // a height that was not captured yet

  bool Offer_Help();
  bool Offer_Stuck_Route();
  bool Offer_Victory_Lap();
  bool Tell_Recap();
  void Tell_Close_Line();
  std::string Fail_Side_Close_Line(int days_on_level, int best_dots, int next_medal_at);
  void Set_Fail_Lines();
  void Set_Failed_Timestamp_Str();
  void Place_Fail_Lines(bool both);
  void Apply_Fail_Hero_Lift(bool lines_showing);
  void Alternate_Fail_Text_2();

  static inline PerLaunch<bool> victory_lap_offered_this_session;
  float fail_hero_rest_y = 0, fail_timestamp_home_y = kNotYet, fail_counter_home_y = kNotYet;
};

}  // namespace QV
