/*
 * Boils a run of frame times down to averages, percentiles, shares of late frames and a short
 * judgement. The samples are copied and sorted once, so the caller's data stays as it was and the
 * percentiles and shares read from the same order. The judgement needs the finished summary alone.
 */
#include "telemetry/rules/frame_stats.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

namespace QV::Policy {
namespace {

constexpr float kJanky = 18.667f, kSevere = 33.334f;

}  // namespace

float FrameStats::Percentile(std::span<const float> sorted, float p) {
  if (sorted.empty()) return 0;
  const auto count = static_cast<float>(sorted.size());
  // Five samples at p 0.5 give 2.5, so rank 3 and index 2. The lower clamp makes p 0 the smallest
  // sample instead of index -1.
  const float rank = std::ceil(count * std::clamp(p, 0.0f, 1.0f));
  return sorted[static_cast<std::size_t>(std::clamp(rank, 1.0f, count)) - 1];
}

FrameStats::Summary FrameStats::Summarise(std::span<const float> samples_ms) {
  if (samples_ms.empty()) return {};
  std::vector<float> sorted(samples_ms.begin(), samples_ms.end());
  for (float& ms : sorted) ms = std::max(ms, 0.0f);
  std::ranges::sort(sorted);
  const auto count = static_cast<float>(sorted.size());
  const auto percent_above = [&](float limit) {
    // A frame exactly on the limit does not count; 2 of 40 above it give 5.
    return static_cast<float>(sorted.end() - std::ranges::upper_bound(sorted, limit)) * 100 / count;
  };
  const auto mean = static_cast<float>(std::accumulate(sorted.begin(), sorted.end(), 0.0) / count);
  return {.Count = static_cast<int>(sorted.size()),
          .MeanMs = mean,
          .MedianMs = Percentile(sorted, 0.5f),
          .P90Ms = Percentile(sorted, 0.9f),
          .P95Ms = Percentile(sorted, 0.95f),
          .P99Ms = Percentile(sorted, 0.99f),
          .MaxMs = sorted.back(),
          .JankyPct = percent_above(kJanky),
          .SeverePct = percent_above(kSevere),
          .MeanFps = mean > 0 ? 1000 / mean : 0};
}

std::string_view FrameStats::Verdict(const Summary& s) {
  if (s.Count < 1) return "NO DATA";
  if (s.P90Ms <= kJanky && s.JankyPct < 5) return "HEALTHY — holding 60fps";
  // Asked before the janky share, so 6% severe with 20% janky reads as stutters.
  if (s.SeverePct >= 5) return "BAD — dropping two-frame stutters";
  if (s.JankyPct >= 15) return "BAD — missing the 60fps budget often";
  return "MARGINAL — over budget some of the time";
}

}  // namespace QV::Policy
