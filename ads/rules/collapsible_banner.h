#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace QV::Policy {

struct BannerPolicy;
struct WallPolicy;

// When a banner may be asked for in the form that opens larger until the player folds it.
struct CollapsibleBanner {
  struct Input {
    std::string Scene;  // "menu" or "game"
    bool OnSceneEntry = true;
    bool FirstBannerOfSession = false, JustShowedFullscreen = false, ArrivedAfterFail = false;
    int CurrentLevel = 0, FailCount = 0;
    int DayOfLife = 0, TotalPlayDates = 0;
    std::string StoredDay, Today;  // the day that the stored count belongs to
    int StoredCount = 0;
    int HoursSinceLast = -1;  // -1: never shown
  };
  struct Verdict {
    bool Allowed = false;
    std::string_view Reason;
  };

  static Verdict MayShow(const BannerPolicy* banner, const WallPolicy* wall, const Input& input);
  static int MaxPerDayFor(const BannerPolicy* banner, int total_play_dates);
  static int HoursSince(std::string_view stored_unix_seconds, std::int64_t now_unix_seconds);
  static int CountToday(std::string_view stored_day, int stored_count, std::string_view today);
  static bool SceneAllowed(std::string_view configured, std::string_view scene);
  // Does the one that is shown, or on its way, give way to a plain one in this scene?
  static bool ReplaceWithPlain(const BannerPolicy* banner, std::string_view scene, bool showing, bool in_flight);

 private:
  static Verdict Gate(const BannerPolicy* banner, const WallPolicy* wall, const Input& input, int max_per_day,
                      int min_hours_between);
};

}  // namespace QV::Policy
