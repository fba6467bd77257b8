#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The queues of a level whose front dots fire together, column by column. `fired` tells how many dots have left each.
struct VolleyQueues {
  struct Queue {
    int count = 0;      // dots in the whole level
    std::string slots;  // "o" a dot, "." an empty slot; dots beyond it follow without gaps
  };
  std::vector<Queue> queues;
  bool choose = false;  // the player says which fires: each closes up by itself and has no gaps

  int Dots() const;
  int SlotOf(int queue, int dot) const;
  bool Gapped() const;
  int NextColumn(std::span<const int> fired) const;                     // -1 when nothing is left
  std::vector<int> NextVolley(std::span<const int> fired) const;        // the queues whose next dot stands there
  int SlotsBack(int queue, int dot, std::span<const int> fired) const;  // from the front to that dot of the level's

  static int SlotIn(std::string_view slots, int dot);
};

}  // namespace QV::Policy
