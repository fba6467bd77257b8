/*
 * Decides from the mode, the policy record and the days played whether a named surface or menu
 * element is hidden. A surface is looked up in one table that ties its name to a reveal day and
 * perhaps a switch; it is suppressed while the switch holds it back and its day has not come. The
 * fail line, the stuck route and the share ask build on these answers. Nothing is remembered
 * between calls, and a null record means the shipped defaults.
 */
#include "policy/rules/simple_surfaces.h"

#include <algorithm>

#include "game/outcome/rules/fail_routing.h"
#include "policy/rules/core/surfaces.h"
#include "progress/rules/sticky_monkey.h"

namespace QV::Policy {
namespace {

constexpr int kFirstWall = 31, kSecondWall = 35;

// In simple mode a surface hides until its reveal day unless its switch lets it through. Cards share one switch.
struct Surface {
  std::string_view name;
  // Pointers to members let the table be built at compile time and then be read against whichever
  // record a call brings.
  int SurfacesCore::*reveal_day;
  bool SurfacesCore::*allowed_by;  // null: a card
};
constexpr Surface kSurfaces[] = {
    {"d0_recap", &SurfacesCore::reveal_d0_recap_day, nullptr},
    {"medal_ceremony", &SurfacesCore::reveal_medal_ceremony_day, nullptr},
    {"fail_side_close", &SurfacesCore::reveal_fail_toasts_day, nullptr},
    {"fail_side_close_best", &SurfacesCore::reveal_best_toast_day, nullptr},
    {"second_session", &SurfacesCore::reveal_second_session_day, nullptr},
    {"breather", &SurfacesCore::reveal_breather_day, nullptr},
    {"daily_promo", &SurfacesCore::reveal_daily_promo_day, &SurfacesCore::daily_promo_on_fail},
    {"week_goal", &SurfacesCore::reveal_week_goal_day, nullptr},
    {"arc_screen", &SurfacesCore::reveal_arc_screen_day, nullptr},
    {"weekly_recap", &SurfacesCore::reveal_weekly_recap_day, nullptr},
    {"new_levels", &SurfacesCore::reveal_new_levels_day, nullptr},
    {"victory_lap", &SurfacesCore::reveal_victory_lap_day, nullptr},
    {"daily_challenge_reminder", &SurfacesCore::reveal_daily_reminder_day, &SurfacesCore::daily_challenge_reminder},
    {"auto_share_prompt", &SurfacesCore::reveal_auto_share_day, &SurfacesCore::auto_share_prompt},
    {"share_moment_ask", &SurfacesCore::reveal_share_moment_day, &SurfacesCore::auto_share_prompt},
    {"milestone_cards", &SurfacesCore::reveal_milestones_day, nullptr},
};

// Null for an unknown name. RevealDay then answers 0 and MasterSuppresses false, so a surface
// without a row is not hidden.
const Surface* FindSurface(std::string_view name) {
  const auto found = std::find_if(std::begin(kSurfaces), std::end(kSurfaces),
                                  [&](const Surface& surface) { return surface.name == name; });
  return found == std::end(kSurfaces) ? nullptr : found;
}

}  // namespace

int SimpleSurfaces::RevealDay(std::string_view surface, const SurfacesCore* core) {
  const Surface* found = FindSurface(surface);
  return found ? OrShipped(core).*found->reveal_day : 0;
}

bool SimpleSurfaces::RevealedOn(int reveal_day, int days_played_index) {
  // The sign is tested first, because an index of 0 would otherwise count as having reached day
  // -1. A negative index counts as 0, so a reveal day of 0 is open from the start.
  return reveal_day >= 0 && std::max(0, days_played_index) >= reveal_day;
}

bool SimpleSurfaces::IsRevealed(std::string_view surface, const SurfacesCore* core, int days_played_index) {
  return RevealedOn(RevealDay(surface, core), days_played_index);
}

bool SimpleSurfaces::MasterSuppresses(std::string_view surface, bool simple_mode, const SurfacesCore* core) {
  const Surface* found = FindSurface(surface);
  if (!simple_mode || !found) return false;
  const SurfacesCore& record = OrShipped(core);
  // The two fields have opposite senses: a surface's own switch lets it through when true, while
  // suppress_cards hides the cards when true.
  return found->allowed_by ? !(record.*found->allowed_by) : record.suppress_cards;
}

bool SimpleSurfaces::Suppressed(std::string_view surface, bool simple_mode, const SurfacesCore* core,
                                int days_played_index) {
  // With suppress_cards on and a reveal day of 3, a card is hidden at indexes 0 to 2 and appears
  // at 3. With a negative reveal day it stays hidden for as long as the switch holds.
  return MasterSuppresses(surface, simple_mode, core) && !IsRevealed(surface, core, days_played_index);
}

bool SimpleSurfaces::HeldForReveal(std::string_view surface, bool simple_mode, const SurfacesCore* core,
                                   int days_played_index) {
  // The second test leaves out surfaces with a negative reveal day, which are suppressed with no
  // day to wait for.
  return Suppressed(surface, simple_mode, core, days_played_index) && RevealDay(surface, core) >= 0;
}

std::string SimpleSurfaces::FailSideCloseLineFor(bool simple_mode, const SurfacesCore* core, int days_played_index,
                                                 int days_on_this_level, int best_attempt_dots, int next_medal_level) {
  const bool no_line = Suppressed("fail_side_close", simple_mode, core, days_played_index);
  const bool no_best = Suppressed("fail_side_close_best", simple_mode, core, days_played_index);
  // FailSideClose chooses only when both surfaces are open. Otherwise the order is spelled out
  // below, passing over what is suppressed: with just the best line held back, 1 day on the level
  // and a next medal at 40, the answer is "next_target".
  if (!no_line && !no_best) return FailSideClose::LineFor(days_on_this_level, best_attempt_dots, next_medal_level);
  if (!no_line && days_on_this_level >= 2) return "days_on_level";
  if (!no_best && best_attempt_dots >= 1) return "best_attempt";
  return !no_line && next_medal_level >= 1 ? "next_target" : "";
}

std::string SimpleSurfaces::StuckRouteFor(bool simple_mode, const SurfacesCore* core, int days_played_index,
                                          const WallPolicy* wall, StuckRoute::Player player) {
  // The player arrives by value, so these changes reach StuckRoute::For and not the caller's
  // object. They have to come before that call.
  if (Suppressed("daily_promo", simple_mode, core, days_played_index)) player.DailyAvailable = false;
  if (Suppressed("breather", simple_mode, core, days_played_index)) player.ClearableAfterDays = 0;
  return StuckRoute::For(wall, player);
}

// In simple mode the first medal's ask waits until the first wall has fallen.
int SimpleSurfaces::ShareAskLevelForFirstWall(bool simple_mode, const SurfacesCore* core,
                                              std::span<const int> medal_levels, int level_just_passed) {
  // Nothing is put off outside simple mode, with the switch off, or when the first medal is at
  // level 31 or later. The test for an empty list must stand before front(), which is undefined on
  // an empty span.
  if (!simple_mode || medal_levels.empty() || !OrShipped(core).share_ask_first_wall ||
      medal_levels.front() >= kFirstWall)
    return level_just_passed;
  // With medals starting at level 10, passing 10 gives -1, passing 20 gives 20, and passing 31
  // gives 10, so the ask put off at 10 is made at the first wall.
  if (level_just_passed == medal_levels.front()) return -1;
  return level_just_passed == kFirstWall ? medal_levels.front() : level_just_passed;
}

// A player who was not asked there is asked at the second wall.
int SimpleSurfaces::ShareAskLevelFor(bool simple_mode, const SurfacesCore* core, std::span<const int> medal_levels,
                                     int level_just_passed, bool first_rung_asked_before) {
  const int level = ShareAskLevelForFirstWall(simple_mode, core, medal_levels, level_just_passed);
  // The same conditions as for the first wall are checked again, since a plain 35 can also come
  // back when nothing was put off. With medals from level 10 and no ask so far, passing 35 gives
  // 10; if the ask was already made, it gives 35.
  const bool second_chance = level_just_passed == kSecondWall && level == kSecondWall && !first_rung_asked_before &&
                             simple_mode && !medal_levels.empty() && OrShipped(core).share_ask_first_wall &&
                             medal_levels.front() < kFirstWall;
  return second_chance ? medal_levels.front() : level;
}

bool MinimalMenu::Active(bool simple_mode, const SurfacesCore* core) {
  return simple_mode && OrShipped(core).minimal_menu;
}

int MinimalMenu::RevealDay(std::string_view element, const SurfacesCore* core) {
  if (element == "streak") return OrShipped(core).reveal_streak_pill_day;
  if (element == "daily") return OrShipped(core).reveal_daily_button_day;
  // For "face" and "chat" -1 means that no day reveals them, so they stay hidden while the minimal
  // menu is active. Other names get 0.
  return element == "face" || element == "chat" ? -1 : 0;
}

bool MinimalMenu::Hides(std::string_view element, bool minimal_active, const SurfacesCore* core,
                        int days_played_index) {
  // Membership of HiddenInMinimal is required as well, so an element outside that list stays
  // visible whatever its reveal day.
  return minimal_active &&
         std::find(HiddenInMinimal.begin(), HiddenInMinimal.end(), element) != HiddenInMinimal.end() &&
         !SimpleSurfaces::RevealedOn(RevealDay(element, core), days_played_index);
}

bool MinimalMenu::HeldForLevel(std::string_view element, bool minimal_active, const SurfacesCore* core,
                               int days_played_index, bool first_session, int current_level) {
  // A hold on the streak element that does not look at its reveal day; a level of 0 turns it off.
  // With a level of 5, a player in the first session is held at level 5 and released at 6. Later
  // sessions are held too while the day index is below 1.
  const int level = OrShipped(core).streak_pill_min_level;
  return minimal_active && element == "streak" && level > 0 && current_level <= level &&
         (first_session || days_played_index < 1);
}

bool MinimalMenu::HiddenNow(std::string_view element, bool minimal_active, const SurfacesCore* core,
                            int days_played_index, bool first_session, int current_level) {
  return Hides(element, minimal_active, core, days_played_index) ||
         HeldForLevel(element, minimal_active, core, days_played_index, first_session, current_level);
}

// Moves the button to x = 0 when the leaders are hidden, and otherwise keeps the authored place.
float MinimalMenu::PlayButtonX(bool leaders_hidden, float authored_x) { return leaders_hidden ? 0 : authored_x; }

}  // namespace QV::Policy
