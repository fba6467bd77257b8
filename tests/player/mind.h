#pragma once
#include <optional>
#include <random>
#include <vector>

#include "game/rules/outlook.h"

namespace player {

using QV::Policy::Foresight, QV::Policy::Outlook;

// Players are not alike: by how much this one misses, where 1 is the middle. Some miss by twice as much as others, and
// players with following numbers stand for all of them evenly, however few they are.
double Clumsiness(unsigned player);

// How an ordinary player decides when to move. It looks one turn ahead for moments in which a move does no harm,
// spreads what is left over them, aims at the middle of what stays free, and misses as people do. It does not improve
// with practice; what it learns of a level is what changes there by itself.
class Mind {
 public:
  explicit Mind(unsigned player) : random_(player), clumsiness_(Clumsiness(player)) {}

  void Begin();             // another attempt
  Foresight known() const;  // what it foresees by now
  std::optional<int> Moves(const Outlook& outlook,
                           double now);  // once a frame: the choice that it moves on, if it does

 private:
  struct Moment {
    double from = 0, to = 0;  // seconds in which a move does no harm
    int choice = 0;
    int takes = 0;        // so many landings should go into it
    double at = 0;        // where it aims
    double forgives = 0;  // by how much that may miss
  };

  double Miss(const Outlook& outlook) const;
  void Learn(const Outlook& outlook);
  bool Long_Shut(int turns) const;
  bool Surprised(const Outlook& outlook);
  void Decide(const Outlook& outlook);
  double Time_For_Each(const Outlook& outlook) const { return outlook.time / std::max(1, outlook.left); }
  std::vector<Moment> Openings(const Outlook& outlook, int choice) const;
  std::vector<Moment> Moments(const Outlook& outlook) const;
  void Aim(const Outlook& outlook, Moment& moment) const;

  std::mt19937 random_;
  double clumsiness_;
  struct Heard {
    double pace = 0, direction = 0, halts = 0, sizes = 0;  // changes in all attempts
  } heard_;
  std::optional<Moment> aim_;
  bool corrected_ = false;  // since the last move
  // Seconds of the attempt.
  double now_ = 0, last_ = 0, aimed_at_ = 0, due_ = 0, look_again_ = 0;
  double turn_ = 0;
  double lets_pass_ = 0;  // of a safe moment
  double luck_ = 0;       // of the next move, in standard deviations
};

}  // namespace player
