/*
 * Checks what happens after a failed attempt: how long the fail beat lasts, whether it zooms, when
 * it may be skipped, and which screen comes next. The plan tests go through one helper that fills
 * a default close fail, so a test names only the inputs it changes. Mostly a null policy is
 * passed, which pins the built-in defaults; a real policy appears only where a setting itself is
 * under test. The last tests cover simple mode, where surfaces, menu items and share asks depend
 * on the day or on the level passed.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "game/outcome/rules/fail_cinematic.h"
#include "game/outcome/rules/fail_routing.h"
#include "game/outcome/rules/fail_spin.h"
#include "game/rules/core_feel.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/simple_surfaces.h"

namespace QV::Policy {
namespace {

// The defaults form a beat that does zoom, so `For({})` is the positive case and each changed
// field shows its own effect. Designated initializers must follow the declaration order of these
// fields, so reordering them breaks the calls below.
struct Beat {
  float intensity = 1;
  bool simple = false;
  int level = 20;
  float closeness = 0.6f;
  bool offer = false, timed_out = false, last_dot = false;
  float moment = 0;
};
// Impact beat 0.2 and shake 0.4 are fixed here. The limits test passes the same two numbers to
// `Arrives`, and they must stay equal, or it would judge a plan by timings it was not made with.
FailCinematic::Plan For(const Beat& b) {
  return FailCinematic::For(nullptr, {.Level = b.level,
                                      .Intensity = b.intensity,
                                      .Moment = b.moment,
                                      .Closeness = b.closeness,
                                      .ImpactBeat = 0.2f,
                                      .ShakeSeconds = 0.4f,
                                      .SimpleMode = b.simple,
                                      .OfferPending = b.offer,
                                      .TimedOut = b.timed_out,
                                      .LastDot = b.last_dot});
}

TEST(FailBeat, IsShortForNewPlayers) {
  // The three values fit (day - 1) / 29: day 1 gives 0, day 2 gives 1/29 and day 30 gives 1.
  EXPECT_EQ(FailCinematic::Intensity(true, nullptr, 1), 0);
  EXPECT_FLOAT_EQ(FailCinematic::Intensity(true, nullptr, 2), 1.f / 29);
  EXPECT_EQ(FailCinematic::Intensity(true, nullptr, 30), 1);

  // Intensity 0 in simple mode selects the fast hold, where the cut comes at the very end of the
  // hold: both are 0.35.
  const auto first = For({.intensity = 0, .simple = true, .level = 5});
  EXPECT_TRUE(first.FastHold);
  EXPECT_FALSE(first.Zoom);
  EXPECT_FLOAT_EQ(first.Hold, 0.35f);
  EXPECT_FLOAT_EQ(first.Cut, 0.35f);
  // A pending offer or a fail on the last dot needs more time even at intensity 0, so each
  // lengthens the short hold: to 5.5 and to 1.15.
  EXPECT_FLOAT_EQ(For({.intensity = 0, .simple = true, .offer = true}).Hold, 5.5f);
  EXPECT_FLOAT_EQ(For({.intensity = 0, .simple = true, .last_dot = true}).Hold, 1.15f);
}

TEST(FailBeat, ZoomsOntoCloseFails) {
  const auto plan = For({});
  EXPECT_TRUE(plan.Zoom);
  EXPECT_FLOAT_EQ(plan.Travel, 2.024f);
  EXPECT_FLOAT_EQ(plan.Dwell, 2.292f);
  // The hold is the sum of its parts, travel, dwell and a further 0.6, which makes 4.916 here.
  EXPECT_FLOAT_EQ(plan.Hold, 2.024f + 2.292f + 0.6f);
  // Closeness 0.49 is too far for a zoom, while the default 0.6 is enough, so the threshold lies
  // between them.
  EXPECT_FALSE(For({.closeness = 0.49f}).Zoom);
  // Running out of time rules out the zoom even at the default closeness, and the card push takes
  // its place.
  const auto late = For({.timed_out = true});
  EXPECT_FALSE(late.Zoom);
  EXPECT_TRUE(late.CardPush);
}

// While the animation grows, no beat outlasts the journey's limit, and a zoom always has the time to arrive.
TEST(FailBeat, GrowsWithinItsLimits) {
  // This limit binds only beats without an offer. With an offer the hold has a lower bound of 5.5
  // instead, as the assertion on `Hold` shows.
  const float longest = FailCinematic::JourneyMaxSeconds(nullptr);
  int zooms = 0;
  // Starts at day 2 because day 1 has intensity 0 and would take the fast hold, which the loop
  // rules out. The sweep covers 29 days, 21 closeness steps and both offer states, 1218 plans in
  // all.
  for (int day = 2; day <= 30; ++day)
    for (int step = 0; step <= 20; ++step)
      for (const bool offer : {false, true}) {
        const auto plan = For({.intensity = FailCinematic::Intensity(true, nullptr, day),
                               .simple = true,
                               .closeness = static_cast<float>(step) / 20,
                               .offer = offer,
                               .moment = 1});
        // The trace names the failing combination. It matters because an ASSERT leaves the test at
        // the first failure.
        SCOPED_TRACE(testing::Message() << "day " << day << " step " << step << " offer " << offer);
        ASSERT_FALSE(plan.FastHold);
        ASSERT_GE(plan.Cut, 0.15f);
        // The small tolerance absorbs float rounding when a cut sits exactly on its ceiling.
        ASSERT_LE(plan.Cut, plan.Ceiling + 1e-4f);
        ASSERT_TRUE(offer ? plan.Hold >= 5.5f : plan.Hold <= longest + 1e-4f) << plan.Hold;
        // Only a zoom has a target to reach, so the other plans end their checks here.
        if (!plan.Zoom) continue;
        ++zooms;
        ASSERT_TRUE(FailCinematic::Arrives(plan, 0.2f, 0.4f, 1));
      }
  // Guards against an empty success: if no plan zoomed, the arrival check above would never have
  // run.
  EXPECT_GT(zooms, 100);
}

TEST(FailBeat, BendsToThePlayer) {
  // Indexed by streak: the factor halves at every third skip, so 0 to 2 give 1, 3 to 5 give 0.5
  // and 6 gives 0.25. Powers of two are exact in float, which allows the plain equality check.
  const float damps[] = {1, 1, 1, 0.5f, 0.5f, 0.5f, 0.25f};
  for (int streak = 0; streak < 7; ++streak) EXPECT_EQ(FailAdapt::Damp(nullptr, streak, 0, 0), damps[streak]) << streak;
  // A 3 in the next argument halves once more, 0.5 to 0.25, and a 2 in the last one brings the
  // factor down to 0.
  EXPECT_EQ(FailAdapt::Damp(nullptr, 3, 3, 0), 0.25f);
  EXPECT_EQ(FailAdapt::Damp(nullptr, 0, 0, 2), 0);
  // The streak stops growing at 20 and does not fall below 0. With the first flag false it comes
  // back unchanged.
  EXPECT_EQ(FailAdapt::NextSkipStreak(20, true, true), 20);
  EXPECT_EQ(FailAdapt::NextSkipStreak(0, true, false), 0);
  EXPECT_EQ(FailAdapt::NextSkipStreak(5, false, true), 5);

  CorePolicy core;
  // The setting is kept between 4.5 and 8. NaN compares false with everything and would slip
  // through a plain clamp, so it has to be caught on its own; it yields the default 5.5.
  for (const auto& [seconds, hold] : {std::pair{3.f, 4.5f}, {20.f, 8.f}, {NAN, 5.5f}}) {
    core.continue_offer_hold_seconds = seconds;
    EXPECT_EQ(FailHold::OfferHoldSeconds(&core), hold);
  }
  // The two plans differ only in the last argument, the latest time allowed for the cut. With 3.4
  // there is no room for the way back, so nothing is planned and the cut stays at 3; with 5 the
  // cut moves out to 5 and the return starts at 3.9.
  const auto tight = FailHold::PlanZoomOut(0.5f, 2, 2, 0.8f, 3, 3.4f);
  EXPECT_FALSE(tight.Planned);
  EXPECT_EQ(tight.CutAt, 3);
  const auto shortened = FailHold::PlanZoomOut(0.5f, 2, 2, 0.8f, 3, 5);
  EXPECT_TRUE(shortened.Planned);
  EXPECT_FLOAT_EQ(shortened.ReturnAt, 3.9f);
  EXPECT_FLOAT_EQ(shortened.CutAt, 5);

  const CoreFeel feel = CoreFeel::For(true, nullptr, 0);
  // A tap right after the fail is ignored: 0.1 seconds is too early, 0.15 is enough.
  EXPECT_TRUE(FailHold::TapSkipAllowed(&feel, {.SecondsSinceFail = 0.15f}));
  EXPECT_FALSE(FailHold::TapSkipAllowed(&feel, {.SecondsSinceFail = 0.1f}));
  EXPECT_FALSE(FailHold::TapSkipAllowed(&feel, {.SecondsSinceFail = 1, .InstallDay = true}))
      << "not on the install day";
}

TEST(FailSpin, ShowsTheTwoDotsThatTouched) {
  EXPECT_FLOAT_EQ(FailSpin::SpinSeconds(nullptr, 0), 0.85f);
  EXPECT_FLOAT_EQ(FailSpin::SpinSeconds(nullptr, 0.2f), 0.45f);
  // The second argument runs from -1, which keeps the full amount, to 1, which leaves none; the
  // first scales the result.
  EXPECT_EQ(FailSpin::Amount(1, -1), 1);
  EXPECT_EQ(FailSpin::Amount(0.5, -1), 0.5);
  EXPECT_EQ(FailSpin::Amount(1, 1), 0);
  EXPECT_DOUBLE_EQ(FailSpin::Reach(0.1, 0.1, 0.5, 0.5), 0.2);

  // Both dots lie across the view after the smallest swing to the right: nothing is gained by going on.
  const double angle = 45 * 3.14159265358979 / 180, axis_x = std::cos(angle), axis_y = -std::sin(angle);
  const FailSpin::Focus focus{.Reach = 0.2, .Half = 2, .Elevation = 50};
  // Everything but the other dots is fixed here, so a different angle can only come from them.
  const auto sweep = [&](std::span<const FailSpin::Ball> others) {
    return FailSpin::ChooseSweep(others, focus, 0, axis_x, axis_y, 45);
  };
  EXPECT_EQ(sweep({}), 45);
  // A dot right before the camera there makes it look elsewhere.
  const FailSpin::Ball between[] = {{-0.4 * std::sin(angle), -0.4 * std::cos(angle), 0.3}};
  // Shows first that the view at 45 really is blocked. Without this, the different sweep below
  // would not prove that the dot caused it.
  EXPECT_GT(FailSpin::Blocked(45, focus, between), 0);
  EXPECT_NE(sweep(between), 45);
}

TEST(FailRoute, LeadsToTheNextAttempt) {
  using Route = AutoRestartL30::Route;
  struct Case {
    int level;
    bool replay, plus, l30;
    Route route;
  };
  // The bounds passed below are 14 and 19: level 14 restarts directly, 15 goes through the gate
  // and 20 is past both, so it leads to the menu. With `l30` set, 20 still goes through the gate
  // but 31 does not. A replay ignores the level: 5 would restart directly, yet it leads to the
  // menu, or to `Dudi` with `plus`.
  const Case cases[] = {
      {14, false, false, false, Route::Game}, {15, false, false, false, Route::GameThroughInterstitialGate},
      {20, false, false, false, Route::Menu}, {20, false, false, true, Route::GameThroughInterstitialGate},
      {31, false, false, true, Route::Menu},  {5, true, false, true, Route::Menu},
      {5, true, true, false, Route::Dudi}};
  for (const Case& c : cases)
    EXPECT_EQ(AutoRestartL30::FailRoute(c.level, c.replay, c.plus, c.l30, 14, 19), c.route) << c.level;

  // The second argument is the level to leave out, so with two levels the roll no longer matters.
  // A roll of exactly 1 must stay on the last level: 50, or 49 when 50 is left out, and not 51.
  EXPECT_EQ(ReplayPick::FromRoll(2, 1, 0.3), 2);
  EXPECT_EQ(ReplayPick::FromRoll(2, 2, 0.9), 1);
  EXPECT_EQ(ReplayPick::FromRoll(1, 0, 0.9), 1);
  EXPECT_EQ(ReplayPick::FromRoll(50, 0, 1), 50);
  EXPECT_EQ(ReplayPick::FromRoll(50, 50, 1), 49);
}

TEST(SimpleMode, RevealsTheGameDayByDay) {
  const auto hidden = [](const char* surface, int day) {
    return SimpleSurfaces::Suppressed(surface, true, nullptr, day);
  };
  EXPECT_TRUE(hidden("week_goal", 2));
  EXPECT_FALSE(hidden("week_goal", 3));
  // This surface stays hidden on day 1000 but is not held for a reveal, so its hiding does not
  // depend on waiting for a day.
  EXPECT_TRUE(hidden("d0_recap", 1000));
  EXPECT_FALSE(SimpleSurfaces::HeldForReveal("d0_recap", true, nullptr, 0));
  EXPECT_FALSE(hidden("share_moment_ask", 0));
  // An unknown name counts as visible, so a misspelt surface name shows the surface instead of
  // raising an error.
  EXPECT_FALSE(hidden("no_such_thing", 0));
  EXPECT_FALSE(SimpleSurfaces::Suppressed("week_goal", false, nullptr, 0));
  // Walks the whole list, so a newly added surface must get a reveal day other than 0 or be named
  // here as an exception.
  for (const std::string_view surface : SimpleSurfaces::All)
    EXPECT_TRUE(SimpleSurfaces::RevealDay(surface, nullptr) != 0 || surface == "share_moment_ask") << surface;

  EXPECT_EQ(SimpleSurfaces::FailSideCloseLineFor(true, nullptr, 0, 3, 5, 30), "");
  EXPECT_EQ(SimpleSurfaces::FailSideCloseLineFor(false, nullptr, 0, 3, 5, 30), "days_on_level");

  EXPECT_TRUE(MinimalMenu::HiddenNow("streak", true, nullptr, 0, true, 12));
  EXPECT_FALSE(MinimalMenu::HiddenNow("streak", true, nullptr, 1, false, 12));
  EXPECT_TRUE(MinimalMenu::HiddenNow("daily", true, nullptr, 2, false, 12));
  EXPECT_FALSE(MinimalMenu::HiddenNow("daily", true, nullptr, 3, false, 12));
  // Unlike the two items above, this one is still hidden on day 1000.
  EXPECT_TRUE(MinimalMenu::HiddenNow("face", true, nullptr, 1000, false, 400));
}

TEST(SimpleMode, AsksForTheFirstShareAtTheFirstWall) {
  const int medals[] = {15, 30, 50};
  // Pairs of the level passed and the level asked about. The medal level 15 gives -1, no ask; 31
  // asks about 15 although medal 30 is nearer; 20, which has no medal, asks about itself.
  const std::pair<int, int> levels[] = {{15, -1}, {31, 15}, {20, 20}};
  for (const auto& [passed, asked] : levels)
    EXPECT_EQ(SimpleSurfaces::ShareAskLevelForFirstWall(true, nullptr, medals, passed), asked) << passed;
  // The last flag decides whether a pass of 35 asks about 15 or about 35 itself.
  EXPECT_EQ(SimpleSurfaces::ShareAskLevelFor(true, nullptr, medals, 35, false), 15);
  EXPECT_EQ(SimpleSurfaces::ShareAskLevelFor(true, nullptr, medals, 35, true), 35);
  EXPECT_EQ(SimpleSurfaces::ShareAskLevelFor(false, nullptr, medals, 15, false), 15);
}

}  // namespace
}  // namespace QV::Policy
