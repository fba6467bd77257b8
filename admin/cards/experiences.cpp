// The experiences that change the whole game: the simple core, Midnight and Ririvuv.
#include <algorithm>

#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "admin/tester_choice.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "policy/rules/core_policy.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/rules/midnight.h"
#include "progress/rules/phoenix.h"
#include "remote/experiment_arms.h"

namespace QV {
namespace {

using Policy::DerozedArodiv, Policy::ExperienceOverride, Policy::MidnightOverride, Policy::PhoenixOverride;
using Policy::Text;

// Reads the arm stored for the experiment. A device without one gets the caller's text, since an
// empty reading would say nothing; a stored arm is put in capitals, so "simple" shows as "SIMPLE".
std::string Arm(std::string_view experiment, std::string_view none) {
  const std::string arm = QVExperiments::Arm(experiment);
  return arm.empty() ? std::string(none) : Policy::Upper(arm);
}

// -1 marks a value the step leaves alone. 0 is a real value and prints as "0", so don't widen the
// test to values below 1.
std::string Or_Dash(int value) { return value == -1 ? "-" : Text(value); }

// Three cases, tested in this order. A step that isn't set keeps the original level. A step that
// is set but has -1 in all three fields has no number to print and reads "its values". Otherwise
// the three are listed with dashes for the gaps: 12, -1, 3 gives "12 / - / 3".
std::string What_It_Sets(const DerozedArodiv::Step& step) {
  if (!step.set) return "the original";
  if (step.total_dots == -1 && step.blank_dots == -1 && step.current_speed == -1) return "its values";
  return Or_Dash(step.total_dots) + " / " + Or_Dash(step.blank_dots) + " / " + Or_Dash(step.current_speed);
}

// The pos tags start the columns at fixed shares of the width, so they line up whatever the length
// of the text before them. The heading and the wall row go through here too; a column moved here
// moves for the whole table. The line break at the end lets rows be joined as they are.
std::string Row(std::string_view number, std::string_view level, std::string_view plays, std::string_view sets) {
  return std::string(number) + "<pos=13%>" + std::string(level) + "<pos=28%>" + std::string(plays) + "<pos=46%>" +
         std::string(sets) + "\n";
}

// The levels of the climb as the player counts them, what is planned for each, and where the player is.
std::string Climb_Table(int current_level) {
  // The heading doesn't go through the counter below, so the first level of the ladder gets number
  // 1.
  std::string table = Row("#", "LEVEL", "PLANNED", "DOTS / FIXED / SPEED");
  int number = 0;
  // Counts as a side effect: a call takes the next number, so call it once per row and in the
  // order of the rows. The mark compares real levels, not the running number. A player on a level
  // that the climb skips has no marked row.
  const auto numbered = [&](int level) { return (level == current_level ? "> " : "  ") + Text(++number); };
  for (const int level : DerozedArodiv::Ladder()) {
    const auto step = DerozedArodiv::Sets(level);
    // When another level is planned for this place, play_level names it; when it equals the level
    // itself, the row says "own".
    table += Row(numbered(level), "L" + Text(level), step.play_level == level ? "own" : "L" + Text(step.play_level),
                 What_It_Sets(step));
  }
  // The wall is added by hand after the ladder and takes the number that follows its last row: 20
  // levels before it would make it 21.
  return table + Row(numbered(DerozedArodiv::kWall), "L31", "own", "THE WALL (original)");
}

}  // namespace

// Gathers the override's rules in a TesterChoice, shows the readings and hands the choice to
// Draw_Choice for the buttons. The last function in the choice turns the picked value into a
// message. It holds its own copy of the menu reference, because it runs on a press, when the
// parameter may be gone.
void QVAdminTestingView::Draw_Experience_Card(Page& page, const Menu& menu) {
  const TesterChoice choice{
      "the experience",
      ExperienceOverride::Choices,
      QVExperiments::Override_Allowed(),
      QVExperiments::Override(),
      ExperienceOverride::Label,
      QVExperiments::Set_Override,
      [menu](std::string_view value) -> std::string {
        // The menu reference is empty outside the menu scene; then there is nothing to redraw and
        // the message is still returned.
        if (menu) menu->buttons->Refresh_Minimal_Menu();
        // An empty value is the choice without an override, so it gets its own sentence instead of
        // a label.
        if (value.empty()) return "Experience follows the assigned arm again.";
        return "Experience: " + std::string(ExperienceOverride::Label(value)) +
               ". The menu has redrawn; cards and the game loop follow from the next level; relaunch for the launch "
               "push ask and the iOS frame rate. The arm and what is reported are unchanged; this install is now "
               "marked is_tester.";
      }};
  page.Card();
  // The three readings can differ: what is stored for the install, what the tester forces, and
  // what Simple_Mode makes of it all. Compare the last with the second to see whether an override
  // has taken effect.
  page.Reading("assigned arm", Arm("core717", "none stored yet (plays as simple)"));
  page.Reading("override", choice.Shown());
  page.Reading("showing now",
               QVExperiments::Simple_Mode(qvP) ? "SIMPLE - the 7.1.7 core" : "7.1.6 - holdout, or core_v1 off");
  Draw_Choice(page, choice);
  page.Note(
      "ASSIGNED follows the install’s own arm, which is what it reports. SIMPLE and HOLDOUT only change what this "
      "device shows: the stored arm, the profile and the analytics stay. The remote switches still apply: with "
      "core_v1.enabled or simple_mode off, SIMPLE shows 7.1.6. Editor and development builds only. Kept across "
      "launches until set back to ASSIGNED; a JOURNEY scenario resets it.");
  page.End_Card();
}

void QVAdminTestingView::Draw_Midnight_Card(Page& page, const Menu& menu) {
  const Policy::CorePolicy& core = Core();
  const TesterChoice choice{
      "Midnight-Thunder",
      MidnightOverride::Choices,
      QVMidnight::Override_Allowed(),
      QVMidnight::Override(),
      MidnightOverride::Label,
      QVMidnight::Set_Override,
      [menu](std::string_view value) {
        // ON drops the stored free-skip level, so that trying the mode again doesn't start from an
        // earlier run's record. This comes before the menu is redrawn. The other choices leave the
        // key as it is.
        if (value == "on") {
          ZSecurePrefs::DeleteKey("midnight_free_skip_level");
          ZSecurePrefs::Save();
        }
        if (menu) menu->buttons->Refresh_Minimal_Menu();
        return "Midnight-Thunder: " + std::string(MidnightOverride::Label(value)) +
               ". The menu has redrawn; the level curve, fails, passes and ads follow from the next level. RELAUNCH to "
               "see the launch side (no ATT or push ask, no ad SDK loads). The arm and what is reported are unchanged; "
               "is_tester is set.";
      }};
  page.Card();
  page.Reading("assigned arm", Arm("midnight717", "none (control)"));
  page.Reading("override", choice.Shown());
  // Asks the game's own rule and not the override, because the remote reset wins over ON: the
  // override can read ON while this says "normal mode".
  page.Reading("showing now", QVMidnight::On(qvP) ? "MIDNIGHT-THUNDER" : "normal mode");
  page.Reading("remote", "percent " + Text(core.midnight_percent) + "  -  active " +
                             (core.midnight_active ? "yes" : "NO (reset)"));
  Draw_Choice(page, choice);
  page.Note(
      "ON gives this device all of Midnight: no ads of any kind, no promotions, no share or rating prompts or buttons, "
      "no tracking or push ask, reminders only from the menu, no streak pop-up, only MENU and PLAY on the main screen, "
      "the accelerated curve (levels 1, 2, 3, 4, 5, 6, 8, 10, 12, 14, 15, 19, 23, 24, 25, 26, 27, 28, 29, 30), 0.85 s "
      "fails and fixed 1.5 s passes, no retry-last-dot, a free skip after " +
      Text(core.midnight_free_skip_fails) +
      " fails, zoom and colours unlocked. The remote reset (core_v1.midnight_active = false) wins over ON. Editor and "
      "development builds only. Kept across launches until set back to ASSIGNED.");
  page.End_Card();
}

void QVAdminTestingView::Draw_Phoenix_Card(Page& page, const Menu&) {
  const Policy::CorePolicy& core = Core();
  const int rest = core.phoenix_rest_fails;
  // Shared by the ON choice and the START button, so both ways in run the same scenario.
  const auto start = [this] { Apply_And_Quit(Climb_New_User_Scenario()); };
  // ON is a special case here. Its label says what the press does, and its setter runs the
  // new-user scenario instead of calling Set_Override; the comma then yields true, to report the
  // choice as accepted. The other values go to Set_Override as in the cards above.
  const TesterChoice choice{
      "DerozedArodiv",
      PhoenixOverride::Choices,
      QVPhoenix::Override_Allowed(),
      QVPhoenix::Override(),
      [](std::string_view value) { return value == "on" ? "ON - NEW USER FROM L1" : PhoenixOverride::Label(value); },
      [start](std::string_view value) { return value == "on" ? (start(), true) : QVPhoenix::Set_Override(value); },
      [this](std::string_view value) {
        // Returns the present status unchanged, so that the text standing there after the scenario
        // was started isn't replaced by one about the next level.
        if (value == "on") return status;
        // Leaving ON changes the override and doesn't bring the parked save back, hence the
        // reminder while a test is active.
        return "DerozedArodiv: " + std::string(PhoenixOverride::Label(value)) + " from the next level." +
               (Test_Active() ? " You are still in a test - EXIT TEST restores your real data." : "");
      }};
  page.Card();
  page.Reading("assigned arm", Arm("phoenix717", "none (original levels)"));
  // Doesn't use choice.Shown() as the other cards do: the label in this choice is worded for the
  // button, and the reading needs the plain name of the state.
  page.Reading("override", choice.allowed ? std::string(PhoenixOverride::Label(choice.current)) : kNotInRelease);
  // Midnight is asked first because it shuts the climb out; with both on, naming the climb would
  // be wrong.
  page.Reading("showing now", QVMidnight::On(qvP)  ? "Midnight-Thunder (DerozedArodiv never applies)"
                              : QVPhoenix::On(qvP) ? "THE CLIMB"
                                                   : "the normal game");
  page.Reading("remote", "percent " + Text(core.phoenix_percent) + "  -  enabled " +
                             (core.phoenix_enabled ? "yes" : "NO (all original)"));
  Draw_Choice(page, choice);
  // Without a player the table is drawn for level 0 instead of reading through an empty reference.
  page.Note(Climb_Table(qvP ? qvP->current_level : 0));
  // A limit below 1 switches the rest card off. With 5 it reads "after 5 fails on L31".
  page.Reading("rest card", rest < 1 ? "OFF (phoenix_rest_fails 0)"
                                     : "after " + Text(rest) + " fails on L31, install day  -  shown today: " +
                                           (QVPhoenix::Rest_Shown_Today() ? "YES" : "no"));
  // The player's state is copied into the action at the press, since the card opens a frame later.
  // The status is set at once, before the card is on screen.
  page.Item("REST CARD NOW (preview; stamps today, so TEST PUSH sends 'Day 2 is open.')", [this] {
    Spawn_Test("Rest card", [state = qvP] { QVPhoenix::Show_Rest_Card(state); });
    status = "Rest card shown and today stamped. PUSH COPY -> TEST PUSH now sends the day-2 copy when the Climb is on.";
  });
  if (choice.allowed) {
    page.Buttons({{(choice.current == "on" ? "RESTART" : "START") +
                       std::string(" THE CLIMB AS A NEW USER FROM L1 (closes the app)"),
                   start}},
                 46, 14);
    // Names one fail fewer than the limit, so the next fail is the one that brings the card: a
    // limit of 5 gives 4. The maximum keeps a limit of 0 from showing -1. The scenario is given
    // the limit itself, not the reduced number.
    page.Buttons({{"START AT THE WALL - L31, " + Text(std::max(0, rest - 1)) + " FAILS (closes the app)",
                   [this, rest] { Apply_And_Quit(Climb_Wall_Scenario(rest)); }}},
                 46, 14);
    if (Test_Active()) page.Buttons({Exit_Test_Button()}, 46, 14);
  }
  // The wall's number in the note is worked out from the ladder, so it stays in step with the
  // table when levels are added or taken out.
  page.Note(
      "ON plays this device the Climb: on day 0 only the levels above are played, so the L31 wall is level " +
      Text(DerozedArodiv::LevelsPlayedBefore(31) + 1) +
      ". The player sees 1, 2, 3 ... without gaps (the # column) while the real level (LEVEL) skips, so every rule "
      "keyed to L31 still lands on the wall. Every level plays its own setup, as in the normal game. PLANNED names "
      "the one that may take its place, with the values on the right: neither is in force yet.\n\nOn the install "
      "day, after the set fails on L31, the rest card shows once and the next morning’s push reads 'Day 2 is "
      "open.'\n\nON parks your data and reopens as a brand-new player at L1 with the climb on; RESTART runs it again "
      "from L1; EXIT TEST restores your data. ASSIGNED shows the install’s own arm (fixed by the install id, about 1 "
      "install in 20 is PHOENIX). core_v1.phoenix_enabled = false wins over ON. Editor and development builds only. "
      "Kept across launches until set back to ASSIGNED.");
  page.End_Card();
}

}  // namespace QV
