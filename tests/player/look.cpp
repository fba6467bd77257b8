#include "tests/player/look.h"

#include <algorithm>
#include <iterator>

#include "engine/timers.h"

namespace player {
namespace {

using Kind = QV::Policy::JJ2Ladder::Mechanic;

struct Way {
  Kind kind;
  std::unique_ptr<Outlook> (*look)(QV::DotGameManager& game, const Foresight& known);
};
