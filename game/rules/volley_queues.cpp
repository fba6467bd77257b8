#include "game/rules/volley_queues.h"

#include <algorithm>

namespace QV::Policy {
namespace {

int FiredOf(std::span<const int> fired, int queue) {
  return queue >= 0 && queue < static_cast<int>(fired.size()) ? fired[queue] : 0;
}

}  // namespace

int VolleyQueues::Dots() const {
  int dots = 0;
  for (const Queue& queue : queues) dots += std::max(0, queue.count);
  return dots;
}

int VolleyQueues::SlotIn(std::string_view slots, int dot) {
  int seen = 0;
  for (std::size_t slot = 0; slot < slots.size(); ++slot)
    if (slots[slot] == 'o' && seen++ == dot) return static_cast<int>(slot);
  return dot + static_cast<int>(slots.size()) - seen;
}

int VolleyQueues::SlotOf(int queue, int dot) const {
  if (choose || queue < 0 || queue >= static_cast<int>(queues.size())) return dot;
  return SlotIn(queues[queue].slots, dot);
}

bool VolleyQueues::Gapped() const {
  for (int i = 0; i < static_cast<int>(queues.size()); ++i)
    if (const int last = queues[i].count - 1; last >= 0 && SlotOf(i, last) != last) return true;
  return false;
}

int VolleyQueues::NextColumn(std::span<const int> fired) const {
  int column = -1;
  for (int i = 0; i < static_cast<int>(queues.size()); ++i) {
    const int next = FiredOf(fired, i);
    if (next >= queues[i].count) continue;
    const int slot = SlotOf(i, next);
    if (column < 0 || slot < column) column = slot;
  }
  return column;
}

std::vector<int> VolleyQueues::NextVolley(std::span<const int> fired) const {
  std::vector<int> volley;
  const int column = NextColumn(fired);
  for (int i = 0; i < static_cast<int>(queues.size()); ++i) {
    const int next = FiredOf(fired, i);
    if (next < queues[i].count && SlotOf(i, next) == column) volley.push_back(i);
  }
  return volley;
}

int VolleyQueues::SlotsBack(int queue, int dot, std::span<const int> fired) const {
  if (choose) return std::max(0, dot - FiredOf(fired, queue));
  return std::max(0, SlotOf(queue, dot) - std::max(0, NextColumn(fired)));
}

}  // namespace QV::Policy
