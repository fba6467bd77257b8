#pragma once
#include <vector>

namespace QV::Policy {

constexpr double kFrame = 1 / 60.0;  // seconds

// What a player has learnt of a level by watching it. Whatever is not foreseen is expected to go on as it is.
struct Foresight {
  bool pace = false, direction = false, halts = false;  // changes that come by themselves
  bool sizes = false;  // dots swell or a ring shrinks: reckon with the largest dot and the smallest ring
};

// A board as it stands at one moment, and what would come of the finger's next move. Each way to play answers for
// itself, by the rules that it is played by. Only the player in code asks (tests/player), who tests and grades levels:
// players never come here, nor to the outlooks of each way to play. Seconds count from that moment.
class Outlook {
 public:
  struct Choice {
    float x = 0, y = 0;  // where on the board it is touched
  };

  virtual ~Outlook() = default;
  // The finger comes down then; on a board that is held, and is held now, it lifts then. Does that end the attempt, at
  // once or by what can't be helped afterwards? `choice`: what it picks.
  virtual bool Harms(double seconds, int choice = 0) const = 0;

  std::vector<Choice> choices;  // none: a touch anywhere does the same
  bool ready = true;            // a move counts now
  bool hold = false;            // the finger stays down until its next move
  double turn = 8;              // seconds in which everything comes round once
  double flight = 0.1;          // from the move to its landing
  double time = 1e9;            // left for all of them
  int left = 1;                 // landings still to come; on several rings: on each
  double apart = 1e9;  // seconds that a landing keeps the next one away; where an opening serves one alone, long
  struct {
    double pace = 0, direction = 0, halts = 0,
           sizes = 0;  // seconds from one such change to the next; 0: it never comes
  } beat;
};

}  // namespace QV::Policy
