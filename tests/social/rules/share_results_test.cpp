#include "social/rules/share_results.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(ShareResults, NameTheAppAndTheReason) {
  const struct {
    std::optional<std::string> target;
    std::string_view code, reason;
  } cases[] = {{{}, "unknown", "cancelled"},
               {" ", "unknown", "cancelled"},
               {"(null)", "unknown", "cancelled"},
               {"NULL", "unknown", "unconfirmed"},
               {"com.WhatsApp", "whatsapp", "unconfirmed"},
               {" Gmail ", "mail", "unconfirmed"},
               {"com.google.android.gm", "other", "unconfirmed"}};
  for (const auto& c : cases) {
    EXPECT_EQ(ShareDestination::Code(c.target), c.code) << c.target.value_or("none");
    EXPECT_EQ(ShareNotValidatedReason::Classify(c.target), c.reason) << c.target.value_or("none");
  }
}

}  // namespace
}  // namespace QV::Policy
