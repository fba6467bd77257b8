#include "menu/rules/completion.h"

#include "base/numbers.h"

namespace QV::Policy {

std::string Completion::Body(int last_level, std::string_view top_medal, int dots_landed, int first_try_passes,
                             int hardest_level, int hardest_tries) {
  std::string text = "<size=64>All " + Grouped(last_level) + " levels cleared.</size><alpha=#B8>";
  if (!top_medal.empty()) text += "\n" + std::string(top_medal) + " is yours.";
  if (dots_landed > 0 || first_try_passes > 0) text += "\n";
  if (dots_landed > 0) text += "\n" + Grouped(dots_landed) + " dots landed";
  if (first_try_passes > 0)
    text += "\n" + Grouped(first_try_passes) + (first_try_passes == 1 ? " first try pass" : " first try passes");
  if (HardestLinkLevel(hardest_level, last_level) > 0 && hardest_tries > 1)
    text += "\nHardest: level " + Grouped(hardest_level) + ", " + Grouped(hardest_tries) + " tries";
  return text + "\n\nNew levels are on the way.";
}

int Completion::HardestLinkLevel(int hardest_level, int last_level) {
  return hardest_level >= 1 && hardest_level <= last_level ? hardest_level : 0;
}

std::string Completion::ReplayLevelLabel(int level) { return "Replay Level " + Grouped(level); }

}  // namespace QV::Policy
