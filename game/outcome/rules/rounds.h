#pragma once
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct RoundsCore;

// The endless run: levels drawn from bands that grow harder, played with lives.
struct Rounds {
  struct Band {  // levels of the master sequence, both included
    int first = 1, last = 1;

    bool operator==(const Band&) const = default;
  };
  struct Lives {
    int lives = 0;
    bool gained = false;
  };
  struct Picked {
    int level = 1;
    int band = 0;
  };
  using Range = std::function<int(int min, int max)>;  // min <= answer < max

  static bool V2(const RoundsCore* policy);
  static int StartLives(const RoundsCore* policy);
  static int TopLevel(int last_level);

  // "1-20,21-50,51-last": ascending, gaps allowed; nothing when the text is wrong or holds no level up to last_level.
  static std::optional<std::vector<Band>> TryParseBands(std::string_view text, int last_level);
  static std::vector<Band> Bands(const RoundsCore* policy, int last_level);
  // "50,20,5": the weight of a band by its distance from the round's centre.
  static std::optional<std::vector<int>> TryParseWeights(std::string_view text);
  static std::vector<int> Weights(const RoundsCore* policy);

  static int CentreBand(int round, int band_every, int band_count);
  static std::vector<int> BandWeights(int round, int band_count, int band_every, std::span<const int> weights,
                                      int last_band);
  static Picked Pick(int round, int last_level, const RoundsCore* policy, std::span<const int> used, int last_band,
                     const Range& range);
  static int Clamp(int v, int min, int max) { return v < min ? min : v > max ? max : v; }

  static Lives LivesAfterPass(int lives, int rounds_passed, const RoundsCore* policy);
  static int LivesAfterFail(int lives) { return lives > 1 ? lives - 1 : 0; }
  static bool RunOver(int lives) { return lives < 1; }
  static bool AnnounceNewBest(int rounds_passed, int best_at_run_start, bool already_announced);
  static std::string_view SubLabel(bool new_best, bool life_gained);
  static bool ReviveOffered(const RoundsCore* policy, int revives_used_this_run, bool rewarded_loaded);
  static int ReviveLives(const RoundsCore* policy);
  static bool EntryAdDue(const RoundsCore* policy, int roll);  // roll: 0 to 99
};

}  // namespace QV::Policy
