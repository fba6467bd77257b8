#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/dates.h"

namespace engine {

struct Time {
  static float delta();           // game seconds of this frame: scaled, at most max_delta
  static float unscaled_delta();  // at most max_delta too
  static float real_delta();      // however long it took
  static double now();            // game seconds since start
  static double unscaled_now();
  static double real_now();  // real seconds since start, never stopping while the app is in front
  static std::int64_t frame();
  static float scale();
  static void set_scale(float scale);
  static inline float max_delta = 0.1f;
  static inline float fixed_step = 0.0167f;
  static inline int target_fps = 60;     // what the main loop aims at
  static constexpr double slack = 1e-5;  // seconds; sums of frame times are not exact
};

// Wall clock and zone; a test can stop and set them.
struct Clock {
  static QV::Policy::DateTime Utc();
  static QV::Policy::DateTime Local();
  static QV::Policy::DateTime ToLocal(QV::Policy::DateTime utc);
  static int OffsetMinutes();  // east of Greenwich, now
  // Stands at this moment and goes on with real_now(); the zone is fixed to the offset.
  static void Set(QV::Policy::DateTime utc, int offset_minutes);
  static void Reset();  // the machine's own clock again
};

struct Random {
  static int Range(int low, int high);        // high excluded; low when high <= low
  static float Range(float low, float high);  // both included
  static float Unit();                        // [0, 1]
  static std::string Guid();                  // "xxxxxxxx-xxxx-4xxx-…", lower case
  static void Seed(std::uint64_t seed);
};

}  // namespace engine
