/*
 * Offers stateless rules for what new players get to see: one struct answers for surfaces outside
 * the menu, the other for menu elements. Each call brings the mode or the minimal flag, the policy
 * record and the player's progress, so the caller owns all the state. The menu rules borrow
 * RevealedOn from the surface rules, so both read a reveal day in the same way.
 */
#pragma once
#include <array>
#include <span>
#include <string>
#include <string_view>

#include "progress/rules/sticky_monkey.h"

namespace QV::Policy {

// Declaring the name is enough here, as the record is only passed by pointer; code that reads its
// fields needs the full definition.
struct SurfacesCore;

// The quiet game of new players: which cards, prompts and lines stay hidden until a later journey day.
struct SimpleSurfaces {
  // These names must match the rows of the table in simple_surfaces.cpp, because a name without a
  // row is treated as revealed and not suppressed. The size is written out: one name too many does
  // not compile, but one too few leaves an empty entry at the end.
  static constexpr std::array<std::string_view, 16> All{"d0_recap",
                                                        "medal_ceremony",
                                                        "fail_side_close",
                                                        "fail_side_close_best",
                                                        "second_session",
                                                        "breather",
                                                        "daily_promo",
                                                        "week_goal",
                                                        "arc_screen",
                                                        "weekly_recap",
                                                        "new_levels",
                                                        "victory_lap",
                                                        "daily_challenge_reminder",
                                                        "auto_share_prompt",
                                                        "share_moment_ask",
                                                        "milestone_cards"};
  // The surfaces whose table row has no switch of its own, so that suppress_cards governs them
  // together. Giving a row a switch means taking its name out of this list.
  static constexpr std::array<std::string_view, 12> Cards{
      "d0_recap",  "medal_ceremony", "fail_side_close", "fail_side_close_best", "second_session", "breather",
      "week_goal", "arc_screen",     "weekly_recap",    "new_levels",           "victory_lap",    "milestone_cards"};

  // An unknown name gives 0, the same as a surface that is open from the first day.
  static int RevealDay(std::string_view surface, const SurfacesCore* core);  // below 0: never
  // The index counts from 0, and a negative one is treated as 0.
  static bool RevealedOn(int reveal_day, int days_played_index);
  static bool IsRevealed(std::string_view surface, const SurfacesCore* core, int days_played_index);
  // Looks at the mode and the switch alone; Suppressed adds the reveal day to this.
  static bool MasterSuppresses(std::string_view surface, bool simple_mode, const SurfacesCore* core);
  static bool Suppressed(std::string_view surface, bool simple_mode, const SurfacesCore* core, int days_played_index);
  // Hidden now, but it will appear.
  static bool HeldForReveal(std::string_view surface, bool simple_mode, const SurfacesCore* core,
                            int days_played_index);

  // The line of the fail side card: "days_on_level", "best_attempt", "next_target", or empty for none.
  static std::string FailSideCloseLineFor(bool simple_mode, const SurfacesCore* core, int days_played_index,
                                          int days_on_this_level, int best_attempt_dots, int next_medal_level);
  // "clearable", "daily" or "none".
  static std::string StuckRouteFor(bool simple_mode, const SurfacesCore* core, int days_played_index,
                                   const WallPolicy* wall, StuckRoute::Player player);
  // The level to treat as passed for the share ask; -1 for no ask.
  static int ShareAskLevelForFirstWall(bool simple_mode, const SurfacesCore* core, std::span<const int> medal_levels,
                                       int level_just_passed);
  // Whether the ask was made before must come from the caller, since no ask is recorded here. The
  // result is read like that of ShareAskLevelForFirstWall.
  static int ShareAskLevelFor(bool simple_mode, const SurfacesCore* core, std::span<const int> medal_levels,
                              int level_just_passed, bool first_rung_asked_before);
};

// Active works out the flag that the hiding rules take as minimal_active; when it is false, none
// of them hides anything. HiddenNow joins the two reasons to hide, the reveal day and the level
// hold.
struct MinimalMenu {
  static constexpr std::array<std::string_view, 10> All{"menu", "daily", "streak", "face", "leaders",
                                                        "rate", "share", "chat",   "play", "card"};
  // Hides acts on these names alone, so a new element with a reveal day must be added here as
  // well.
  static constexpr std::array<std::string_view, 4> HiddenInMinimal{"daily", "streak", "face", "chat"};
  static constexpr std::array<std::string_view, 3> ShownInBoth{"leaders", "rate", "share"};

  static bool Active(bool simple_mode, const SurfacesCore* core);
  static int RevealDay(std::string_view element, const SurfacesCore* core);
  static bool Hides(std::string_view element, bool minimal_active, const SurfacesCore* core, int days_played_index);
  static bool HeldForLevel(std::string_view element, bool minimal_active, const SurfacesCore* core,
                           int days_played_index, bool first_session, int current_level);
  static bool HiddenNow(std::string_view element, bool minimal_active, const SurfacesCore* core, int days_played_index,
                        bool first_session, int current_level);
  static float PlayButtonX(bool leaders_hidden, float authored_x);
};

}  // namespace QV::Policy
