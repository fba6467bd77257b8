/*
 * Draws the tester card for the push that follows the install day: the state of the remote test,
 * the wording this device gets and the last one scheduled. One button steps a stored choice
 * through automatic, punchy and standard. The other sends a test push through the notification
 * manager and puts the outcome in the panel's status.
 */
#include <array>

#include "admin/admin_testing_view.h"
#include "admin/forced.h"
#include "admin/page.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/retention_policies.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/rules/punchy_push.h"

namespace QV {
namespace {

using Policy::Text;

constexpr const char* kKey = "force_push_copy";

struct Copy {
  const char *label, *chosen;
};
// The place in this list is the stored number: 0 automatic, 1 punchy, 2 standard. The texts in
// "device" follow the same order, so change both together.
constexpr Copy kCopies[] = {
    {"COPY: AUTO", "Push copy AUTO: this device's pushcopy717 arm decides."},
    {"COPY: PUNCHY", "Push copy PUNCHY: the install-day push and TEST PUSH use the punchy lines."},
    {"COPY: STANDARD", "Push copy STANDARD: \"L23 is waiting...\" for this device."}};

// The highest level at which a player who leaves on the first day is reminded.
int Abandonment_Max_Level(const Ref<QVPreferences>& state) {
  // Without a record, or with one switched off, the limit falls back to 31.
  const auto* record = QVPolicyBridge::NotifFor(state);
  return record && record->enabled ? record->abandonment_max_level : 31;
}

std::string Test_Push(const Ref<QVPreferences>& state) {
  const auto reminders = state ? state->qv_notification_manager : nullptr;
  if (!reminders) return "No notification manager in this scene.";
  const std::string sent = reminders->Send_Abandonment_Push_Test(10);
  // A failure is known by how the returned text begins. If the sender's wording changes, this must
  // follow, or a failed push would be announced as sent.
  if (sent.starts_with("test push failed")) return sent + ".";
  return "Sent " + sent + ". Lock the phone or stay here - it shows either way.";
}

}  // namespace

void QVAdminTestingView::Draw_Push_Copy_Card(Page& page, const Menu&) {
  const Policy::CorePolicy& core = Core();
  // A stored number outside the list counts as automatic: 7 becomes 0, which keeps both lookups
  // below in range.
  const int stored = QVTesters::Choice(kKey), forced = stored == 1 || stored == 2 ? stored : 0;
  const std::string arm = QVExperiments::Arm("pushcopy717");
  const std::array<std::string, 3> device{
      "AUTO - arm " + (arm.empty() ? "not assigned (new installs, on install day)" : arm), "PUNCHY (forced)",
      "STANDARD (forced)"};
  page.Card();
  page.Reading("test", core.push_punchy_enabled ? "ON - " + Text(core.push_punchy_percent) +
                                                      "% of new installs get punchy copy on the install-day push"
                                                : "off (remote) - everyone gets the standard push");
  // Counts what the parser accepts and not the raw remote text.
  page.Reading("lines", Text(static_cast<int>(Policy::PunchyPush::Parse(core.push_punchy_lines).size())) +
                            " in force (Title~Body, {L} = level)");
  page.Reading("this device", device[static_cast<std::size_t>(forced)]);
  page.Reading("last scheduled", ZSecurePrefs::GetString("push_first_day_copy", "none yet"));
  page.Buttons({{kCopies[forced].label,
                 [this, stored] {
                   // Goes 0, 1, 2 and back to 0; an unknown number also returns to 0.
                   const int next = stored == 0 ? 1 : stored == 1 ? 2 : 0;
                   Store_Choice(kKey, next);
                   status = kCopies[next].chosen;
                 }},
                {"TEST PUSH IN 10 s", [this] { status = Test_Push(qvP); }}},
               42);
  page.Note(
      "The push that a new player gets after leaving on the install day (L1 to L" + Text(Abandonment_Max_Level(qvP)) +
      ") comes 6 hours later, or at the next 10:30 when that falls outside 9:00-21:00. PUNCHY picks a different line "
      "each time. TEST PUSH needs notifications allowed for the game and never replaces or cancels the real one. The "
      "lines are edited in remote configuration (core_v1.push_punchy_lines).");
  page.End_Card();
}

}  // namespace QV
