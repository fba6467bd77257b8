/*
 * Shows how far the current level has come between two medals, and which medal is held. Each
 * component draws itself when it is enabled; later changes of level or look need the setters
 * called again.
 */
#include "menu/views/medal_progress.h"

#include <algorithm>
#include <span>

#include "core/preferences.h"
#include "engine/guard.h"
#include "progress/rules/medals.h"

namespace QV {
namespace {

// The ring knows the medals from the second to the twenty-seventh.
std::span<const int> Tiers(const QVPreferences& state) { return std::span(state.medal_tiers).subspan(1, 26); }

}  // namespace

void SetMedalProgress::OnEnable() {
  Check_QVP();
  Set_Progress();
  Set_Progress_Back();
}

void SetMedalProgress::Set_Progress() {
  Check_QVP();
  const auto tiers = Tiers(*qvP);
  // Finds the first tier above the level, so the tiers must ascend. With tiers 10 and 25, level 16
  // gives (16 - 10) / (25 - 10) = 0.4. Level 10 itself starts the next stretch at 0, which is
  // raised to 0.025. With no stretch left ahead the ring is full.
  const auto next = std::ranges::upper_bound(tiers, qvP->current_level);
  const int from = next == tiers.begin() ? 0 : next[-1];
  const int to =
      next == tiers.end() ? qvP->last_level : std::min(*next, qvP->last_level);  // further ones cannot be won yet
  const float share = to > from ? static_cast<float>(qvP->current_level - from) / static_cast<float>(to - from) : 1;
  progress_to_next_medal = std::clamp(share, 0.025f, 1.f);
  medal_progress->amount = progress_to_next_medal;
}

void SetMedalProgress::Set_Progress_Back() {
  Check_QVP();
  progress_background->colour = qvP->dark_mode ? dark_color : light_color;
}

bool SetMedalProgress::Check_If_On_Medal() {
  Check_QVP();
  return std::ranges::binary_search(Tiers(*qvP), qvP->current_level);
}

void SetCurrentMedal::SetMedal() {
  engine::Guard("SetCurrentMedal.SetMedal", [this] {
    Check_QVP();
    medal_image->picture = qvP->Medal_Image(Policy::MedalArc::ArcIndexFor(qvP->current_level));
    // Image and lock follow the same test, so one of them is active and the other is not.
    medal_image->object().set_active(medal_image->picture != nullptr);
    medal_lock->set_active(!medal_image->picture);
  });
}

}  // namespace QV
