#include "progress/rules/new_levels.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(NewLevels, AreAnnouncedToWhoHadReachedTheEnd) {
  const struct {
    int seen, last, current;
    NewLevelsDetection expected;
  } cases[] = {
      {0, 500, 1, {false, true, 500, "first_run"}},          {500, 500, 501, {false, false, 500, "no_new_content"}},
      {500, 520, 501, {true, true, 520, "announce"}},        {500, 520, 300, {false, true, 520, "not_at_ceiling"}},
      {520, 500, 501, {false, false, 520, "seen_is_ahead"}}, {500, 0, 501, {false, false, 500, "no_new_content"}},
  };
  for (const auto& c : cases) EXPECT_EQ(NewLevels::Detect(c.seen, c.last, c.current), c.expected) << c.expected.Reason;
  EXPECT_EQ(NewLevels::LevelsAdded(500, 520), 20);
  EXPECT_EQ(NewLevels::LevelsAdded(0, 520), 0);
}

}  // namespace
}  // namespace QV::Policy
