#pragma once
#include <functional>
#include <string>
#include <vector>

#include "menu/menu_room.h"

namespace QV {

// What comes up in the menu by itself: at most one card greets the player on each arrival, and all that comes stands in
// one queue. The next one comes once the menu rests and nothing else stands there. The queue ends with the menu, and
// what did not come is due again on the next arrival. So whatever remembers that it was shown is written in `shown`,
// which runs once it has stood there long enough to be seen, or by the card itself, with When_Seen.
class ArrivalCards final : public MenuRoom {
 public:
  using Step = std::function<void()>;
  bool Greet(int card, Step show, Step shown);  // of Policy::LaunchCards; false: another one greets on this arrival
  void Come_Up(Step show, Step shown);          // besides that one
  void Tell(std::string words, float seconds = 0, Step shown = {});  // a toast; 0: as long as it takes to read
  void Ask_Then(Step ask);   // which decides only then whether there is something to show
  void Wait(float seconds);  // until the next one may come

  int launch_card_holder = 0;  // of Policy::LaunchCards
  bool Claim_Launch_Card(int card);
  bool Arrival_Free_For(int card);
  bool Modal_Card_Showing();  // or about to

 protected:
  void OnFrame() override { Let_Next_Come(); }

 private:
  struct Due {
    Step show, shown;
    bool card;  // for certain
  };
  bool Launch_Card_Free(int card);
  bool Clear() const;
  void Let_Next_Come();

  std::vector<Due> due;  // the oldest first
  double next_at = 0;
};

}  // namespace QV
