#pragma once
#include <array>
#include <string>
#include <string_view>

namespace QV::Policy {

// Wordings that differ from install to install. Arm 0 is the first wording, and everyone's while the rotation is off.
struct CopyRotation {
  using Rows = std::array<std::string_view, 3>;
  static constexpr Rows RateTitle{"Enjoying jj 2?", "Loving the game?", "Rate jj 2"};
  static constexpr Rows RateBody{"The follow-up to the legendary jj.", "Help us grow more.", "A rating helps us grow."};
  static constexpr Rows RateButton{"Let's Go", "Rate Now", "Rate Now"};
  static constexpr Rows RateDismiss{"Later", "Remind Later", "Later"};
  static constexpr Rows SharePrimary{"Share", "Let's Go!", "Share Now"};
  static constexpr Rows ShareLater{"Not now", "Remind Later", "Remind Later"};
  static constexpr Rows ShareCloser{"Can you do better than me?", "Can you do better?", "Think you can beat it?"};

  static int Arm(std::string_view install_id, std::string_view surface, int arms, bool enabled);
  static constexpr int RateArms(bool android) { return android ? 2 : 3; }
  // The row of the rating texts; 0 keeps the card's own.
  static constexpr int RateCopyIndex(int arm, bool android) { return arm < 1 ? 0 : arm == 1 && !android ? 1 : 2; }
  static std::string WithShareCloser(std::string_view text, int arm);
  static std::string PropertyValue(int rate_arm, int share_card_arm, int share_text_arm);  // "r1s0t2"
};

}  // namespace QV::Policy
