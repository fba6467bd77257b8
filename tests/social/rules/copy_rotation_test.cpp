#include "social/rules/copy_rotation.h"

#include <gtest/gtest.h>

#include <set>

namespace QV::Policy {
namespace {

TEST(CopyRotation, KeepsAnInstallOnItsWording) {
  std::set<int> arms;
  for (int i = 0; i < 50; ++i) arms.insert(CopyRotation::Arm("install " + std::to_string(i), "share_card717", 3, true));
  EXPECT_EQ(arms, (std::set{0, 1, 2}));
  EXPECT_EQ(CopyRotation::Arm("", "share_card717", 3, true), 0);
  EXPECT_EQ(CopyRotation::Arm("install 1", "share_card717", 3, false), 0);

  const std::string text = "I'm on Level 3 of jj 2! Can you do better than me?";
  EXPECT_EQ(CopyRotation::WithShareCloser(text, 1), "I'm on Level 3 of jj 2! Can you do better?");
  for (int arm : {0, 3}) EXPECT_EQ(CopyRotation::WithShareCloser(text, arm), text);
  EXPECT_EQ(CopyRotation::WithShareCloser("Done.", 1), "Done.");
  EXPECT_EQ(CopyRotation::RateCopyIndex(1, true), 2);
  EXPECT_EQ(CopyRotation::RateCopyIndex(1, false), 1);
  EXPECT_EQ(CopyRotation::PropertyValue(1, 0, 2), "r1s0t2");
}

}  // namespace
}  // namespace QV::Policy
