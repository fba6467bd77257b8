#pragma once
#include <span>
#include <string_view>

namespace QV::Policy {

// Frame times in milliseconds, and a plain word on them.
struct FrameStats {
  struct Summary {
    int Count = 0;
    float MeanMs = 0, MedianMs = 0, P90Ms = 0, P95Ms = 0, P99Ms = 0, MaxMs = 0;
    float JankyPct = 0, SeverePct = 0, MeanFps = 0;  // janky: late by 2 ms at 60 frames a second; severe: by a frame
  };

  static float Percentile(std::span<const float> sorted, float p);  // the nearest rank
  static Summary Summarise(std::span<const float> samples_ms);
  static std::string_view Verdict(const Summary& summary);
};

}  // namespace QV::Policy
