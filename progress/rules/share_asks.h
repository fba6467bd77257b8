#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"

namespace QV::Policy {

struct SharingCore;

// The places at which the game asks for a share, and how often each was tapped.
struct ShareAsk {
  static constexpr int All[] = {1, 2, 3, 4, 5, 6};
  static constexpr int MenuCard = 1, PassButton = 2, Ceremony = 3, Prompt = 4, Streak = 5, Anniversary = 6;

  static bool IsSurface(int surface) { return surface >= MenuCard && surface <= Anniversary; }
  static int ValueFor(int surface) { return IsSurface(surface) ? surface : 0; }
  static std::string_view Key(int surface);
  static int Increment(int stored);
  static std::string TapsJson(std::span<const int> counts_in_surface_order);
};

// The share button on the pass screen.
struct PassShare {
  struct Pass {
    bool SimpleMode = false;
    int Attempts = 0;
    bool OfferedToday = false;
    int OffersSoFar = 0;
    bool ExcludedMode = false;  // a replay, the daily, a jump, the rounds or Midnight
    bool Forced = false;        // by a tester
  };
  static bool ShouldOffer(const SharingCore* core, const Pass& pass);
  static float ExtraSeconds(const SharingCore* core);
  static bool MenuAskStandsDown(int pass_screen_offered_level, int level_just_passed);
  static bool HoldsCollapsible(const SharingCore* core, bool pass_share_tapped_this_visit);
};

// Asks on streak milestones and on the anniversaries of the install.
struct TenureShare {
  struct Decision {
    int Surface = 0;          // 0 none, else ShareAsk::Streak or ShareAsk::Anniversary
    int Count = 0;            // days or years
    std::string_view Reason;  // "off", "control", "asked_today", "spacing" or "none_due"; empty for an ask

    bool Ask() const { return Surface != 0; }
    bool operator==(const Decision&) const = default;
  };

  static bool InMomentsArm(const SharingCore* core, std::string_view install_id);
  static std::string_view ArmFor(const SharingCore* core, std::string_view install_id);  // "moments" or "control"
  struct Player {
    bool InMomentsArm = false, Forced = false;
    int Streak = 0;
    std::span<const int> StreakAsked = {}, YearsAsked = {};
    std::optional<DateTime> InstallDay = {}, LastAsk = {};
    bool AskedToday = false;
  };
  static Decision Decide(const SharingCore* core, const Player& player, DateTime today);
  static int DueStreakMilestone(const SharingCore* core, int streak, std::span<const int> asked_milestones);
  static int DueAnniversary(const SharingCore* core, std::optional<DateTime> install_day, DateTime today,
                            std::span<const int> asked_years);
  static bool SpacingAllows(const SharingCore* core, std::optional<DateTime> last_ask, DateTime today);
  static int YearsCompleted(DateTime install_day, DateTime today);
  static int Cap(int value);
  static int Window(const SharingCore* core);
  static bool Contains(std::span<const int> values, int value);
  static Decision None(std::string_view reason) { return {0, 0, reason}; }

  // What was asked already is stored as "7,30".
  static std::vector<int> ParseAsked(std::string_view csv);
  static std::string WithAsked(std::string_view csv, int value);

  static std::string Opener(int surface, int count);
};

}  // namespace QV::Policy
