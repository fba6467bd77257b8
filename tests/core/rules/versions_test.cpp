/*
 * Compares versions number by number, so 1.10 is above 1.2 and a missing third number counts as
 * zero, and refuses texts with fewer than two or more than four numbers.
 */
#include "core/rules/versions.h"

#include <gtest/gtest.h>

namespace QV::Policy {

TEST(Versions, CompareTheirNumbers) {
  EXPECT_LT(*ParseVersion("1.2"), *ParseVersion("1.10"));
  EXPECT_EQ(*ParseVersion("1.2"), *ParseVersion("1.2.0"));
  EXPECT_LT(*ParseVersion("2.0.0"), *ParseVersion("2.0.0.1"));
  for (const char* text : {"", "2", "1.", "1.x", "-1.2", "1.2.3.4.5", "latest"})
    EXPECT_FALSE(ParseVersion(text)) << text;
}

}  // namespace QV::Policy
