#include "menu/rules/chat_button.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(ChatButton, InvitesFromTheDayAndLevelOfItsStrategy) {
  EXPECT_FALSE(ChatButton::Hidden("1", true, 0, 1));
  EXPECT_TRUE(ChatButton::Hidden("2", true, 9, 99));
  EXPECT_TRUE(ChatButton::Hidden("5", false, 7, 99));
  EXPECT_FALSE(ChatButton::Hidden("5", false, 8, 1));
  EXPECT_TRUE(ChatButton::Hidden("8", false, 31, 250));
  EXPECT_FALSE(ChatButton::Hidden("8", false, 31, 251));
  for (const char* unknown : {"", "9"}) EXPECT_TRUE(ChatButton::Hidden(unknown, false, 99, 500));
}

}  // namespace
}  // namespace QV::Policy
