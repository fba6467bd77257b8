#include "menu/rules/streak_texts.h"

#include <gtest/gtest.h>

#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

TEST(StreakTexts, PromiseOnlyWhatTheNextDaysBring) {
  const StreakPolicy streak;
  const auto promise = [&](int days, bool zoom_held) {
    const std::string words = StreakTexts::For(&streak, days, zoom_held, false).Words;
    return words.substr(words.rfind('\n') + 1);
  };
  EXPECT_EQ(promise(13, true), "FREE SKIP tomorrow!");
  EXPECT_EQ(promise(5, true), "FREE SKIP in 2 days");
  EXPECT_EQ(promise(5, false), "ZOOM in 2 days");
  EXPECT_EQ(promise(14, true), "FREE SKIP in 16 days") << "the 21st day brings neither";
  EXPECT_EQ(promise(150, true), "Day 151 tomorrow!");
}

}  // namespace
}  // namespace QV::Policy
