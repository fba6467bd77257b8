#pragma once
#include <vector>

#include "game/rules/jj2_ladder.h"
#include "tests/phone.h"
#include "tests/player/player.h"

namespace player {

// What a row asks of whoever plays it. Seconds.
struct Grade {
  double window = 0;    // in which its hardest tap must fall, for one who waits for the best moments
  double forgives = 0;  // every tap may come so much too early or too late: proven by plays
  double wait = 0;      // the longest one for a tap
  double seconds = 0;   // for the whole level
};

// Every level of a mechanic's own table that the master sequence can play, as a row of its own or in place of another,
// where the player meets it first.
std::vector<QV::Policy::JJ2Ladder::Row> Reachable();

// A game on a phone in which single rows are opened: any level of a mechanic's own table, as if the master sequence
// played it at row.Level.
class Arcade {
 public:
  explicit Arcade(const QV::Policy::JJ2Ladder::Row& row);
  ~Arcade();

  Attempt Play(Player& player);
  bool Learn(Player& player);  // plays until it passes for the first time; false: it does not
  Grade Judge();

 private:
  QV::Phone phone_;
  int level_;
};

}  // namespace player
