#pragma once
#include <string>

namespace QV::Policy {

struct StreakPolicy;

// What the streak card says.
struct StreakTexts {
  std::string Title, Words;

  static StreakTexts For(const StreakPolicy* streak, int days, bool zoom_held, bool skip_awarded);
  static StreakTexts Held(int days, bool skip_awarded);  // through an absence
  static StreakTexts Comeback(bool skip_awarded);
};

}  // namespace QV::Policy
