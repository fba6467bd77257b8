/*
 * Picks the level of each round in an endless run and settles its lives, revives and entry ads.
 * Pick leads the draw: the round sets a centre band, weights fall on the bands around it, one band
 * is drawn, then a level inside it. Bands and weights are read from policy text, and text that
 * doesn't parse gives way to the shipped text. Chance comes in from outside as a Range or a roll,
 * and the caller keeps the used levels, last band and lives.
 */
#include "game/outcome/rules/rounds.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "base/numbers.h"
#include "policy/rules/core/rounds.h"

namespace QV::Policy {
namespace {

constexpr int kMostLives = 5;
// Stands for "last" until TryParseBands cuts the band down to the top level.
constexpr int kNoLimit = std::numeric_limits<int>::max();

const RoundsCore& ShippedCore() { return OrShipped<RoundsCore>(nullptr); }

int LivesCap(const RoundsCore& core) { return Rounds::Clamp(core.rounds_lives_max, 1, kMostLives); }

std::optional<Rounds::Band> ParseBand(std::string_view text) {
  const std::vector<std::string> ends = Split(text, '-');
  if (ends.size() != 2) return std::nullopt;
  const auto first = ParseInt(ends[0]);
  const auto last = Lower(Trim(ends[1])) == "last" ? kNoLimit : ParseInt(ends[1]);
  if (!first || !last || *first < 1 || *last < *first) return std::nullopt;
  return Rounds::Band{*first, *last};
}

// Walks the weights until the draw is used up: with 50, 20, 5 a draw of 60 leaves 10 after the
// first band and lands in band 1. The clamp keeps the draw below the total, so the walk ends
// inside the list, and a band of weight 0 is passed over.
int DrawBand(std::span<const int> weights, const Rounds::Range& range) {
  const int total = std::accumulate(weights.begin(), weights.end(), 0);
  if (total < 1) return 0;
  int left = Rounds::Clamp(range(0, total), 0, total - 1);
  int band = 0;
  while (left >= weights[band]) left -= weights[band++];
  return band;
}

std::vector<int> FreeLevels(const Rounds::Band& band, std::span<const int> used) {
  std::vector<int> free;
  // With nothing used there is nothing to filter; Pick takes an empty answer as leave to draw from
  // the whole band.
  if (used.empty()) return free;
  // Relies on a band already cut to the top level: with kNoLimit as its end the counter would
  // overflow.
  for (int level = band.first; level <= band.last; ++level)
    if (std::ranges::find(used, level) == used.end()) free.push_back(level);
  return free;
}

}  // namespace

bool Rounds::V2(const RoundsCore* policy) { return !policy || policy->rounds_v2_enabled; }
int Rounds::StartLives(const RoundsCore* policy) { return Clamp(OrShipped(policy).rounds_lives, 1, kMostLives); }
// One below last_level, but at least 1: 100 gives 99, and 0 gives 1.
int Rounds::TopLevel(int last_level) { return std::max(2, last_level) - 1; }

std::optional<std::vector<Rounds::Band>> Rounds::TryParseBands(std::string_view text, int last_level) {
  const int top = TopLevel(last_level);
  int previous = 0;
  std::vector<Band> bands;
  for (const std::string& part : Split(text, ',')) {
    const auto band = ParseBand(part);
    // Compared with the uncut end of the band before, so overlaps are refused even above the top
    // level, and nothing may follow a band that ends in "last".
    if (!band || band->first <= previous) return std::nullopt;
    previous = band->last;
    // With last_level 41 the top is 40: "1-20,21-50,51-last" becomes 1-20 and 21-40, and the third
    // band is dropped.
    if (band->first <= top) bands.push_back({band->first, std::min(band->last, top)});
  }
  if (bands.empty()) return std::nullopt;
  return bands;
}

std::vector<Rounds::Band> Rounds::Bands(const RoundsCore* policy, int last_level) {
  const auto bands = TryParseBands(OrShipped(policy).rounds_bands, last_level);
  // value() throws if the shipped text yields no band. As the top level can be as low as 1, that
  // text must have a band starting at 1.
  return bands ? *bands : TryParseBands(ShippedCore().rounds_bands, last_level).value();
}

std::optional<std::vector<int>> Rounds::TryParseWeights(std::string_view text) {
  std::vector<int> weights;
  for (const std::string& part : Split(text, ',')) {
    const auto weight = ParseInt(part);
    if (!weight || *weight < 0 || *weight > 1000) return std::nullopt;
    weights.push_back(*weight);
  }
  // At least one weight must be above zero, or no distance from the centre could be drawn.
  if (std::ranges::all_of(weights, [](int weight) { return weight == 0; })) return std::nullopt;
  return weights;
}

std::vector<int> Rounds::Weights(const RoundsCore* policy) {
  const auto weights = TryParseWeights(OrShipped(policy).rounds_band_weights);
  return weights ? *weights : TryParseWeights(ShippedCore().rounds_band_weights).value();
}

int Rounds::CentreBand(int round, int band_every, int band_count) {
  // The centre moves up one band every band_every rounds and stays at the last one. With 5, rounds
  // 1 to 5 give band 0 and round 6 gives band 1.
  return band_count < 2 ? 0 : std::min(band_count - 1, (std::max(1, round) - 1) / std::max(1, band_every));
}

// Weights are laid out by distance on both sides of the centre. Four bands, centre 1 and weights
// 50, 20, 5 give 20, 50, 20, 5; with last_band 1 the result is 20, 0, 20, 5.
std::vector<int> Rounds::BandWeights(int round, int band_count, int band_every, std::span<const int> weights,
                                     int last_band) {
  std::vector<int> result(std::max(0, band_count));
  if (result.empty() || weights.empty()) return result;
  const int centre = CentreBand(round, band_every, band_count);
  for (int i = 0; i < band_count; ++i) {
    const auto distance = static_cast<std::size_t>(std::abs(i - centre));
    // Bands further off than the list reaches keep weight 0.
    if (distance < weights.size()) result[i] = weights[distance];
  }
  const int total = std::accumulate(result.begin(), result.end(), 0);
  // No band twice in a row, unless it is the only one left.
  if (last_band >= 0 && last_band < band_count && total > result[last_band]) result[last_band] = 0;
  // When no weight reaches a band, the centre gets 1 so that DrawBand still has something to draw.
  if (total == 0) result[centre] = 1;
  return result;
}

Rounds::Picked Rounds::Pick(int round, int last_level, const RoundsCore* policy, std::span<const int> used,
                            int last_band, const Range& range) {
  const std::vector<Band> bands = Bands(policy, last_level);
  // Without a source of chance the answer is fixed: the first level of the first band.
  if (!range) return {bands[0].first, 0};
  const int band = DrawBand(BandWeights(round, static_cast<int>(bands.size()), OrShipped(policy).rounds_band_every,
                                        Weights(policy), last_band),
                            range);
  const auto [first, last] = bands[band];
  const std::vector<int> free = FreeLevels(bands[band], used);
  // Reached when no level has been used yet or when the whole band has; in the second case a
  // repeat is accepted. The upper end of range is exclusive, hence last + 1.
  if (free.empty()) return {Clamp(range(first, last + 1), first, last), band};
  const int count = static_cast<int>(free.size());
  return {free[Clamp(range(0, count), 0, count - 1)], band};
}

Rounds::Lives Rounds::LivesAfterPass(int lives, int rounds_passed, const RoundsCore* policy) {
  const RoundsCore& core = OrShipped(policy);
  // Testing rounds_life_every first keeps a zero out of the remainder. With 5, a life is due after
  // rounds 5, 10 and so on.
  const bool due = rounds_passed > 0 && core.rounds_life_every > 0 && rounds_passed % core.rounds_life_every == 0;
  // A life that falls due at the cap is lost, not saved for later.
  if (!due || lives >= LivesCap(core)) return {lives, false};
  return {lives + 1, true};
}

bool Rounds::AnnounceNewBest(int rounds_passed, int best_at_run_start, bool already_announced) {
  // A player without an earlier best gets no announcement, as there is no record to beat.
  return best_at_run_start > 0 && rounds_passed > best_at_run_start && !already_announced;
}

std::string_view Rounds::SubLabel(bool new_best, bool life_gained) {
  return new_best ? "NEW BEST" : life_gained ? "+1 LIFE" : "ROUND";
}

bool Rounds::ReviveOffered(const RoundsCore* policy, int revives_used_this_run, bool rewarded_loaded) {
  const RoundsCore& core = OrShipped(policy);
  return core.rounds_revive_enabled && std::max(0, revives_used_this_run) < core.rounds_revive_per_run &&
         rewarded_loaded;
}

int Rounds::ReviveLives(const RoundsCore* policy) {
  const RoundsCore& core = OrShipped(policy);
  return Clamp(core.rounds_revive_lives, 1, LivesCap(core));
}

bool Rounds::EntryAdDue(const RoundsCore* policy, int roll) {
  // With 30, rolls 0 to 29 bring an ad; 0 means never and 100 means on every roll.
  return Clamp(roll, 0, 99) < Clamp(OrShipped(policy).rounds_entry_ad_percent, 0, 100);
}

}  // namespace QV::Policy
