#pragma once
#include <string>
#include <vector>

#include "policy/rules/shipped.h"

namespace QV::Policy {

namespace Shipped {  // the long texts
extern const char* const punchy_lines;
}  // namespace Shipped

// The permission for notifications, the reminders card, and reminder copy.
struct RemindersCore {
  bool push_ask_at_launch = true;
  bool push_soft_card = false;
  bool reminders_card = true;
  std::vector<int> reminders_card_levels{56, 86, 101, 114, 175, 225, 275, 400, 500, 600};
  bool android_reminder_on_grant = true;
  bool push_punchy_enabled = true;
  int push_punchy_percent = 50;
  std::string push_punchy_lines = Shipped::punchy_lines;
};

}  // namespace QV::Policy
