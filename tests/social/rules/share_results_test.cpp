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

TEST(ShareResults, TellHowLongAfterTheInstall) {
  const std::pair<int, const char*> cases[] = {{0, "jj_1_day_user_share"},     {2, "jj_3_day_user_share"},
                                               {7, "jj_7_day_user_share"},     {8, "jj_10_day_user_share"},
                                               {180, "jj_180_day_user_share"}, {181, ""}};
  for (const auto& [days, event] : cases) EXPECT_EQ(ShareDayEvent(days), event) << days;
}

}  // namespace
}  // namespace QV::Policy
