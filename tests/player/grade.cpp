/*
 * Opens single ladder rows on a phone and measures by repeated plays how hard they are. Reachable
 * lists the rows and Wish gives the attempts aimed at, while an Arcade fixes one row and reopens
 * its level for each play. Judge lets one practised Player slip more and more; Measure takes a
 * fresh Hand for each seed. The row under test and the view are shared state, which the destructor
 * clears.
 */
#include "tests/player/grade.h"

#include <map>

#include "core/preferences.h"
#include "game/dot_game_manager.h"

namespace player {
namespace {

using QV::Policy::JJ2Ladder;

constexpr int kLessons = 8;  // attempts until a row counts as impossible
// The extra 0.0001 lets the step at 0.2 through, although adding 0.01 again and again is not
// exact.
constexpr double kSlipStep = 0.01, kMostSlip = 0.2001;
constexpr int kProofs = 3;  // plays for each
constexpr double kPatientCare = 0.15;
constexpr int kGivesUp = 40;         // attempts
constexpr int kAtLeast = 8;          // players
constexpr double kSureOfRow = 0.13;  // how far off a row's attempts may be: a standard error, relative
constexpr int kTooHard = 12;         // for each player on average: more is not told apart
constexpr double kMostLesson = 1.5, kWall = 5.5;

}  // namespace

std::vector<JJ2Ladder::Row> Reachable() {
  std::map<std::pair<JJ2Ladder::Mechanic, int>, JJ2Ladder::Row> found;
  // Levels ascend and try_emplace never overwrites, so the first meeting stays; on the same level
  // For goes before Classic.
  for (int level = 1; level <= JJ2Ladder::kLevels; ++level)
    for (const auto& row : {JJ2Ladder::For(level), JJ2Ladder::Classic(level)})
      found.try_emplace({row.Mechanic, row.Source}, row);
  std::vector<JJ2Ladder::Row> rows;
  for (const auto& [key, row] : found) rows.push_back(row);
  std::ranges::stable_sort(rows, {}, &JJ2Ladder::Row::Level);
  return rows;
}

double Wish(const JJ2Ladder::Row& row) {
  // Below 1 the square counts: a Target of 0.5 gives a share of 0.25, hence 1.25 attempts by
  // default and 1.5 for 'b'. A Target of 2 stays 2.
  const double share = std::min<double>(row.Target, row.Target * row.Target);
  switch (row.Role) {
    case 't':
      return std::min(1 + share / 2, kMostLesson);
    case 'r':
      return 1 + share / 2;
    case 'b':
    case 'g':
      return 1 + 2 * share;
    case 'w':
      return kWall;
    default:
      return 1 + share;
  }
}

Arcade::Arcade(const JJ2Ladder::Row& row) : level_(row.Level) {
  phone_.Launch(5 * QV::Phone::kFrame);
  engine::SetConsole(false);
  phone_.Play(QV::Phone::kToMenu);
  QV::DotGameManager::row_under_test = row;
}

Arcade::~Arcade() {
  QV::DotGameManager::row_under_test.reset();
  View::Reset();
}

void Arcade::Open() {
  auto& state = phone_.state();
  state.current_level = level_;
  state.fail_count = 0;
  state.first_session = false;
  state.LoadNextSceneAsync("Game");
}

bool Arcade::Learn(Player& player) {
  for (int i = 0; i < kLessons; ++i)
    if (Play(player).passed) return true;
  return false;
}

bool Arcade::Can_Be_Passed(const View& seen) {
  seen.Set();
  Player player;
  return Learn(player);
}

Grade Arcade::Judge() {
  Grade grade;
  Player player({.scatter = 0, .care = kPatientCare});
  if (!Learn(player)) return grade;
  grade.window = Play(player).Window();
  player.set_hands({});
  for (int i = 0; i < kProofs; ++i) {
    const Attempt attempt = Play(player);
    grade.wait = std::max(grade.wait, attempt.Wait());
    grade.seconds = std::max(grade.seconds, attempt.seconds);
  }
  for (double slip = kSlipStep; slip <= kMostSlip; slip += kSlipStep) {
    player.set_hands({.scatter = 0, .slip = slip, .care = std::max(slip, Hands().care)});
    for (int i = 0; i < kProofs; ++i)
      if (!Play(player).passed) return grade;
    // Raised only after all three plays have passed: a failure at 0.04 leaves 0.03.
    grade.forgives = slip;
  }
  return grade;
}

Toll Arcade::Measure(int players) {
  Toll toll;
  int attempts = 0, passes = 0;
  const auto sure = [&] {
    // The squared relative error, (1 - pass rate) / passes, must fall below 0.0169: 8 passes in 9
    // attempts give 0.0139 and suffice, 8 in 10 give 0.025 and do not.
    return passes >= kAtLeast && (1 - static_cast<double>(passes) / attempts) / passes < kSureOfRow * kSureOfRow;
  };
  for (int player = 1; player <= players && attempts < kTooHard * players && !sure(); ++player) {
    Hand hand(player);
    for (int i = 0; i < kGivesUp; ++i) {
      const auto attempt = Play(hand);
      ++attempts;
      if (!attempt.passed) continue;
      ++passes;
      toll.seconds += attempt.seconds;
      toll.waiting += attempt.waiting;
      break;
    }
  }
  toll.attempts = static_cast<double>(attempts) / std::max(1, passes);
  // The share comes first, while seconds is still a sum: 10 s of waiting in two passes of 100 s
  // together give 0.1, and then 50 s for each.
  if (passes > 0) toll.waiting /= toll.seconds, toll.seconds /= passes;
  return toll;
}

}  // namespace player
