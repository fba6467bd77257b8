#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The fixed vocabularies of the telemetry. The backend knows these texts; order matters where JSON or numbers follow
// it.
namespace QV::Policy {

template <std::size_t N>
constexpr bool Holds(const std::array<std::string_view, N>& list, std::string_view code) {
  return std::ranges::find(list, code) != list.end();
}

struct EventNames {
  static constexpr std::array<std::string_view, 13> Fixed{
      "journey_wall_entered",      "journey_wall_cleared",  "journey_comeback_return", "push_opened",
      "inter_gate_no_fill",        "app_open_not_ready",    "rate_flow_result",        "config_fetch",
      "ad_abandoned_interstitial", "ad_abandoned_rewarded", "ad_abandoned_app_open",   "reminder_hour_changed",
      "challenge_link_played"};

  static std::string OfferShown(std::string_view offer);
  static std::string OfferTaken(std::string_view offer);
  static std::string DayUser(int day_of_life);  // "jj_7_day_user" on days 4 to 7; empty after the last of them
};

struct OfferKeys {
  static constexpr std::array<std::string_view, 7> All{"continue",      "share",         "rate",      "streak_repair",
                                                       "rewarded_skip", "rounds_revive", "jump_ahead"};
  // Asks that count as taken only when the player follows them the same day.
  static constexpr std::array<std::string_view, 2> RequestOffers{"share", "rate"};

  static bool IsValid(std::string_view offer) { return Holds(All, offer); }
  static bool StampsInterruptiveClock(std::string_view) { return true; }  // every offer shown interrupts
  static bool ArmsTakenPendingOnShown(std::string_view offer) { return Holds(RequestOffers, offer); }
};

struct ConfigFetch {
  static constexpr std::array<std::string_view, 6> Results{"success",   "timeout", "error",
                                                           "throttled", "pending", "unknown"};
  static constexpr std::array<std::string_view, 2> Sources{"network", "cache"};

  static std::string_view ResultCode(std::string_view last_fetch_status, std::string_view failure_reason);
  static std::string_view SourceCode(std::int64_t fetch_time_before, std::int64_t fetch_time_after);  // ticks
};

struct AdNoFill {
  static constexpr std::array<std::string_view, 5> ReasonCodes{"none_loaded", "stale", "consumed", "loading",
                                                               "load_failed"};

  static bool IsKnownReasonCode(std::string_view code) { return Holds(ReasonCodes, code); }
  static int ValueFor(std::string_view code);  // from 1 on in the list's order; 0 for any other text
};

// What the install day's recorder accepts.
struct FirstSession {
  struct Exit {
    static constexpr std::array<std::string_view, 5> All{"passed", "failed", "menu", "mid_level", "unknown"};
  };

  static bool IsInstallDay(int days_since_install) { return days_since_install == 0; }
  static bool ShouldRecord(int days_since_install, bool recorded) { return days_since_install == 0 && !recorded; }
  static int Clamp(int v, int lo, int hi) { return v < lo ? lo : v < hi ? v : hi; }
  static int ClampSeconds(int v) { return Clamp(v, 0, 86'400); }
  static int ClampHoldMs(int v) { return Clamp(v, 0, 3'600'000); }
  static int ClampCount(int v) { return Clamp(v, 0, 10'000); }
  static bool IsKnownExit(std::string_view reason) { return Holds(Exit::All, reason); }
};

// Taps on the entries of the menu's more menu.
struct MoreMenu {
  static constexpr std::array<std::string_view, 6> Features{"daily", "calendar", "stats", "leaders", "rate", "share"};

  static int Increment(int stored);
  static std::string Json(std::span<const int> counts);  // in the order of Features
};

struct RateFlowPath {
  static constexpr std::array<std::string_view, 3> Paths{"sheet", "url_fallback", "store_direct"};

  static bool IsKnownPath(std::string_view path) { return Holds(Paths, path); }
};

// Levels credited to the player without playing them.
struct LevelCredit {
  static constexpr std::array<std::string_view, 2> Sources{"restore", "jump_ahead"};

  static int Raise(int stored, int credited);
  static std::string Json(std::span<const int> values);  // in the order of Sources
};

struct ShownThrottle {
  struct Answer {
    bool due = true;
    std::string updated;  // the new stored text
  };

  // Whether an offer may be counted as shown on this level today; stored is "day|level,level".
  static Answer OncePerLevelPerDay(std::string_view stored, int level, std::string_view today);
};

}  // namespace QV::Policy
