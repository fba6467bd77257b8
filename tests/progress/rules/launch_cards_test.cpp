#include "progress/rules/launch_cards.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(LaunchCards, OnlyTheStreakCardDisplacesAnother) {
  for (int holder = 0; holder <= 9; ++holder)
    for (int card = 0; card <= 9; ++card)
      EXPECT_EQ(LaunchCards::MayShow(holder, card), card != 0 && (holder == 0 || (card == 1 && holder != 1)));
  EXPECT_EQ(LaunchCards::NameFor(9), "promo");
  EXPECT_EQ(LaunchCards::NameFor(10), "");
}

}  // namespace
}  // namespace QV::Policy
