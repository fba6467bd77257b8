#pragma once
#include <vector>

#include "game/rules/jj2_ladder.h"
#include "tests/phone.h"
#include "tests/player/hand.h"
#include "tests/player/player.h"
#include "tests/player/views.h"

namespace player {

// What a row asks of whoever plays it. Seconds.
struct Grade {
  double window = 0;    // in which its hardest tap must fall, for one who waits for the best moments
  double forgives = 0;  // every tap may come so much too early or too late: proven by plays
  double wait = 0;      // the longest one for a tap
  double seconds = 0;   // for the whole level
};

// What it costs ordinary players.
struct Toll {
  double attempts = 0;  // until one passes
  double seconds = 0;   // of an attempt that passes
  double waiting = 0;   // the share of it that pauses take beyond a second
};
double Wish(const QV::Policy::JJ2Ladder::Row& row);  // the attempts that its place in the master sequence asks for

// Every level of a mechanic's own table that the master sequence can play, as a row of its own or in place of another,
// where the player meets it first; also those that nobody here has learnt to play.
std::vector<QV::Policy::JJ2Ladder::Row> Reachable();

// A game on a phone in which single rows are opened: any level of a mechanic's own table, as if the master sequence
// played it at row.Level.
class Arcade {
 public:
  explicit Arcade(const QV::Policy::JJ2Ladder::Row& row);
  ~Arcade();

  template <class Someone>
  auto Play(Someone& player);
  bool Learn(Player& player);  // plays until it passes for the first time; false: it does not
  Grade Judge();
  bool Can_Be_Passed(const View& seen);  // by who taps and avoids only what is in sight
  Toll Measure(int players);             // at most; each begins anew and plays until it passes, or gives up

 private:
  void Open();
  QV::Phone phone_;
  int level_;
};

template <class Someone>
auto Arcade::Play(Someone& player) {
  Open();
  return player.Play();
}

}  // namespace player
