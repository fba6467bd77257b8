#pragma once
#include <vector>

namespace QV::Policy {

// What a player has learnt of a level by watching it. Whatever is not foreseen is expected to go on as it is.
struct Foresight {
  bool pace = false, direction = false, halts = false;  // changes that come by themselves
  bool sizes = false;  // dots swell or a ring shrinks: reckon with the largest dot and the smallest ring
};

// A board as it stands at one moment, and what would come of the finger's next move. Each way to play answers for
// itself, by the rules that it is played by; whoever plays or measures its levels asks. Seconds count from that moment.
class Outlook {
 public:
  struct Move {
    bool harm = false;  // it ends the attempt, at once or by what can't be helped afterwards
    // Seconds between its landing and the passing of the nearest thing to beware of, before or after it. 0: the target
    // itself is seen to arrive.
    double edge = 0;
  };
  struct Choice {
    float x = 0, y = 0;  // where on the board it is touched
  };
  struct Step {
    float x = 0, y = 0;
    double room = 0;  // how far the finger may stray there
    double wait = 0;  // seconds until the way to it is free
  };

  virtual ~Outlook() = default;
  // The finger comes down then; on a board that is held, and is held now, it lifts then. `choice`: what it picks.
  virtual Move At(double seconds, int choice = 0) const = 0;
  // Boards on which the finger leads: the way from here to the next thing to reach.
  virtual std::vector<Step> Way() const { return {}; }

  std::vector<Choice> choices;  // none: a touch anywhere does the same
  bool ready = true;            // a move counts now
  bool hold = false;            // the finger stays down until its next move
  double turn = 8;              // seconds in which everything comes round once
  double flight = 0.1;          // from the move to its landing
  int left = 1;                 // landings still to come
  int taken = 0;                // dots that are there already and share a turn with those
  struct {
    double pace = 0, direction = 0, halts = 0,
           sizes = 0;  // seconds from one such change to the next; 0: it never comes
  } beat;
};

}  // namespace QV::Policy
