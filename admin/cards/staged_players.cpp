// What the game makes of players who are stuck, flawless, or further on their way.
#include <array>
#include <limits>

#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "admin/tester_choice.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/journey_day.h"
#include "policy/rules/simple_surfaces.h"
#include "progress/days.h"
#include "progress/journey_day_state.h"
#include "progress/jump_ahead.h"
#include "progress/rules/jump_ahead.h"
#include "progress/rules/phoenix.h"
#include "progress/sticky_monkey.h"
#include "remote/experiment_arms.h"

namespace QV {
namespace {

using Policy::JourneyDay, Policy::MinimalMenu, Policy::SimpleSurfaces, Policy::StickyMonkeyOverride, Policy::Text;

std::string L(int level) { return "L" + Text(level); }

std::string Listed(const std::vector<std::string>& names) { return names.empty() ? "-" : Policy::Join(names, ", "); }

// The offer's numbers, as the panel says them.
struct Jump {
  explicit Jump(const Policy::CorePolicy& core)
      : offer(L(core.jump_ahead_offer_level)),
        before(L(core.jump_ahead_offer_level - 1)),
        challenge(L(Policy::JumpAhead::ChallengeLevel(&core))),
        landing(L(Policy::JumpAhead::LandingLevel(&core))),
        tries(Text(Policy::JumpAhead::Attempts(&core))) {}
  std::string offer, before, challenge, landing, tries;
};

void Add_Jump_Readings(PanelPage& page, const Policy::CorePolicy& core, const Jump& jump,
                       const Ref<QVPreferences>& state) {
  const std::string forced = QVJumpAhead::Override();
  const int fails = core.jump_ahead_max_fails;
  page.Reading("switch", core.jump_ahead_enabled
                             ? "ON - jump717, " + Text(core.jump_ahead_percent) + "% of new installs"
                             : "OFF (remote) - no player is offered it");
  page.Reading("this device", forced == "on"    ? "FORCED ON - offered whenever the rule holds"
                              : forced == "off" ? "FORCED OFF"
                                                : "as assigned");
  page.Reading("rule", "install day, arriving at " + jump.offer + " with " +
                           (fails != 0 ? "at most " + Text(fails) + " fails" : "no fails") + " - beat the challenge (" +
                           jump.challenge + "'s parameters, shown as JUMP) in " + jump.tries + " tries, skip to " +
                           jump.landing);
  page.Reading("now", std::string(state && state->first_session ? "install day" : "not install day") + ", " +
                          L(state ? state->current_level : 0) + ", " + Text(state ? state->levels_failed : 0) +
                          " fails");
  page.Reading("state", QVJumpAhead::Readout());
  page.Reading("trigger", QVJumpAhead::Readiness(state));
}

std::string Jump_Note(const Jump& jump) {
  return "TEST AS A NEW USER parks your data and reopens as a brand-new player: pass L1-" + jump.before +
         " without a fail to be greeted at " + jump.offer +
         ". Quitting and reopening keeps the test until EXIT TEST restores your data.\n\n"
         "OFFER NOW shows the card here. Take the Challenge plays " +
         jump.challenge + "’s parameters (the ring reads JUMP) with " + jump.tries + " tries. A win lands on " +
         jump.landing + "; spent tries return you to where you were. Off for players until core_v1.jump_ahead_enabled.";
}

}  // namespace

void QVAdminTestingView::Draw_Sticky_Monkey_Card(Page& page, const Menu&) {
  const Policy::CorePolicy& core = Core();
  const TesterChoice choice{"Sticky Monkey",
                            StickyMonkeyOverride::Choices,
                            QVStickyMonkey::Override_Allowed(),
                            QVStickyMonkey::Override(),
                            StickyMonkeyOverride::Label,
                            QVStickyMonkey::Set_Override,
                            [this](std::string_view value) {
                              if (value == "on") QVStickyMonkey::Reset_Today_For_Test();
                              return "Sticky Monkey: " + std::string(StickyMonkeyOverride::Label(value)) + ".";
                            }};
  const auto test = [&](const char* label, const char* then, std::function<void()> act) {
    return PanelButton{label, [=, this, allowed = choice.allowed] {
                         if (!allowed) return;
                         act();
                         status = then;
                       }};
  };
  const auto prime = [this](bool stale) {
    return [this, stale] {
      if (qvP) QVStickyMonkey::Prime_For_Test(qvP, stale);
    };
  };
  const std::string arm = QVExperiments::Arm("sticky717");
  page.Card();
  page.Reading("mode", choice.Shown());
  page.Reading("remote", "sticky_enabled " + On_Off(core.sticky_enabled) + "  -  " +
                             Policy::AtMost(core.sticky_percent, 1) + "% treatment, first " +
                             Text(core.sticky_max_day_of_life) + " days");
  page.Reading("arm", arm.empty() ? "not assigned" : arm);
  page.Reading("now", qvP ? QVStickyMonkey::Readout(qvP) : "-");
  Draw_Choice(page, choice);
  page.Buttons(
      {test("PRIME STUCK",
            "This level is now a 2nd-day STUCK level (55+ fails, flat, effort today). Fail it near the end.",
            prime(false)),
       test("PRIME STALE", "This level is now a 3rd-day STALE level (120+ fails). Fail it near the end.", prime(true)),
       test("RESET", "Sticky Monkey counters cleared.", [this] { QVStickyMonkey::Reset_For_Test(qvP); })});
  page.Note(
      "ON shows every step on this device. After a PRIME, failing the level with 1-2 dots left brings first the "
      "rewarded continue (when an ad is loaded), then LAST SHOT. Editor and development builds, or "
      "AdminPanel.ManualOn.");
  page.End_Card();
}

void QVAdminTestingView::Draw_Jump_Ahead_Card(Page& page, const Menu& menu) {
  const Jump jump(Core());
  page.Card();
  Add_Jump_Readings(page, Core(), jump, qvP);
  Draw_Jump_Choice(page, "pass up to " + jump.before + " with no fails from now and it greets " + jump.offer);
  Draw_Jump_Test(page, "pass L1-" + jump.before + " without a fail and the offer greets " + jump.offer);
  const auto offer = [this, challenge = jump.challenge] {
    Spawn_Test("Jump Ahead card - Take the Challenge plays " + challenge + "'s parameters",
               [state = qvP] { QVJumpAhead::Offer(state); });
  };
  const auto reset = [this] {
    QVJumpAhead::Reset_For_Test();
    status = "Jump Ahead reset: it can be offered again on this device (the arm is untouched).";
  };
  page.Buttons({menu && qvP ? PanelButton{"OFFER NOW", offer} : PanelButton{"OFFER NOW (menu only)", nullptr},
                {"RESET (offer again)", reset}},
               42);
  page.Note(Jump_Note(jump));
  page.End_Card();
}

void QVAdminTestingView::Draw_Jump_Choice(Page& page, const std::string& task) {
  const auto follow = [this](std::string_view value, const std::string& then) {
    QVJumpAhead::Set_Override(value);
    status = then;
  };
  const auto force = [=, this] {
    follow("on", "Jump Ahead FORCED ON and reset - " + task + ".");
    QVJumpAhead::Reset_For_Test();
    QVJumpAhead::Start_Force_Window(qvP);
  };
  page.Buttons({{"AS ASSIGNED", [=] { follow("", "Jump Ahead: as assigned (OFF until core_v1.jump_ahead_enabled)."); }},
                {"FORCE ON", force},
                {"FORCE OFF", [=] { follow("off", "Jump Ahead FORCED OFF on this device."); }}});
}

void QVAdminTestingView::Draw_Jump_Test(Page& page, const std::string& task) {
  const bool testing = Test_Active() && QVJumpAhead::In_Test();
  if (testing) page.Reading("TEST", "a fresh install-day player - " + task);
  page.Buttons({{testing ? "RESTART AS A NEW USER (closes the app)" : "TEST AS A NEW USER (closes the app)",
                 [this] { Apply_And_Quit(Jump_New_User_Scenario()); }}},
               46);
  if (testing) page.Buttons({Exit_Test_Button()}, 46);
}

void QVAdminTestingView::Draw_Journey_Day_Card(Page& page, const Menu& menu) {
  const bool allowed = QVJourneyDayState::Allowed(), simple = QVExperiments::Simple_Mode(qvP);
  const int stage = QVJourneyDayState::Stage(), index = QVJourneyDayState::Days_Played_Index(qvP);
  const int played = qvP ? qvP->stored_play_dates_count : 0;
  const bool first_session = qvP && qvP->first_session;
  page.Card();
  page.Reading("real", Text(played) + " days played (D" + Text(JourneyDay::IndexFromPlayDates(played)) +
                           "), day of life " + Text(qvP ? QVInstall::Day_Of_Life() : 0));
  page.Reading("simulating", !allowed    ? kNotInRelease
                             : stage < 0 ? "LIVE - the real values"
                                         : JourneyDay::Label(stage));
  page.Reading("experience reads", "D" + Text(index) + " - day of life " + Text(qvP ? QVDays::Since_Install() : 0) +
                                       " - " + Text(qvP ? qvP->total_play_dates : 0) + " play dates - first session " +
                                       (first_session ? "YES" : "no"));
  if (simple)
    Draw_Surfaces(page, index, stage < 0 && first_session);
  else
    page.Reading("staged", "nothing - this is the 7.1.6 experience (holdout, or core_v1 off)");

  const PanelChoice<int> choice{
      allowed, stage, JourneyDay::Label, [this, menu](int day) {
        if (!QVJourneyDayState::Set_Stage(qvP, day)) {
          status = "Could not set the journey day - see the console.";
          return;
        }
        if (menu) menu->buttons->Refresh_Minimal_Menu();
        status =
            day < 0
                ? "Journey day: LIVE - the real days played and day of life again."
                : "Journey day: " + JourneyDay::Label(day) +
                      ". The top row has redrawn. Fail/pass toasts, cards, the stuck route, milestones and the medal "
                      "ceremony follow from the next menu arrival; the game loop (medal header, tap-to-skip) from the "
                      "next level; the weekly recap and new-levels cards on a cold launch. Nothing real was written; "
                      "this install is now marked is_tester.";
      }};
  const std::span<const int> stages = JourneyDay::Stages;
  page.Choices(stages.first(4), choice);
  page.Choices(stages.subspan(4), choice);
  page.Note(
      "Shows this device the experience of that day of the journey, in days played: D0 the install day, D1 the second "
      "day played, D7 the eighth. In memory only it replaces the days-played index that the staged reveal reads, the "
      "day of life, the first-session flag, the play-date count and every install-day gate; ads follow their real day "
      "rules.\n\nplayed_dates, install_date, the streak and the journey keys are never written, and reporting reads "
      "the stored values. Level and streak stay real: a JOURNEY scenario changes those. Kept across launches until set "
      "back to LIVE; a JOURNEY scenario resets it. Editor and development builds only.");
  page.End_Card();
}

// Which parts of the simple game a player of that day sees, and which come later.
void QVAdminTestingView::Draw_Surfaces(Page& page, int days_played_index, bool first_session) {
  const Policy::CorePolicy& core = Core();
  const bool minimal = MinimalMenu::Active(true, &core);
  const int level = qvP ? qvP->current_level : std::numeric_limits<int>::max();
  std::vector<std::string> shown, held;
  const auto on_day = [](int day) { return day < 0 ? std::string(" (never)") : " (D" + Text(day) + ")"; };
  static constexpr std::pair<const char*, const char*> kElements[] = {{"streak", "streak pill"},
                                                                      {"daily", "DAILY button"}};
  for (const auto& [element, name] : kElements) {
    if (MinimalMenu::HeldForLevel(element, minimal, &core, days_played_index, first_session, level))
      held.push_back(name + (" (past " + L(core.streak_pill_min_level) + ")"));
    else if (MinimalMenu::HiddenNow(element, minimal, &core, days_played_index, first_session, level))
      held.push_back(name + on_day(MinimalMenu::RevealDay(element, &core)));
    else
      shown.push_back(name);
  }
  for (const auto surface : SimpleSurfaces::All) {
    const std::string name(surface);
    if (SimpleSurfaces::Suppressed(surface, true, &core, days_played_index))
      held.push_back(name + on_day(SimpleSurfaces::RevealDay(surface, &core)));
    else
      shown.push_back(name);
  }
  page.Reading("shown", Listed(shown));
  page.Reading("held", Listed(held));
}

}  // namespace QV
