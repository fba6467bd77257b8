#include "core/preferences.h"

#include <algorithm>

#include "engine/guard.h"

namespace QV {

Ref<QVPreferences> FindPreferences() { return engine::FindAny<QVPreferences>(); }

void QVPreferences::OnEnable() {
  if (start_up) start_up(*this);
}

void QVPreferences::Go_To_Menu() {
  Debug("QVPreferences - Go_To_Menu()");
  engine::Scenes::OnLoaded(this, [this](const std::string&) {
    if (!std::exchange(up_, true)) Once("Show_What_Waited", 0, [this] { Show_What_Waited(); });
  });
  LoadNextSceneAsync("Menu");
}

void QVPreferences::Once_Up(std::function<void()> show) {
  if (up_) return show();
  waiting_.push_back(std::move(show));
}

void QVPreferences::Show_What_Waited() {
  for (const auto& show : std::exchange(waiting_, {})) engine::Guard("QVPreferences.Show_What_Waited", show);
}

// Each starts its own work when it is switched on; the order matters.
void QVPreferences::Enable_Managers() {
  Debug("QVPreferences - Enable_Required_Scripts()");
  for (const Ref<engine::Component>& manager : managers)
    engine::Guard("QVPreferences.Enable_Required_Scripts", [&] { manager->set_enabled(true); });
  managers_on_ = true;
}

std::vector<int> QVPreferences::Medal_Ladder() const { return {medal_tiers.begin(), medal_tiers.end()}; }
std::vector<int> QVPreferences::Medal_Tiers() const { return {medal_tiers.begin() + 1, medal_tiers.end()}; }

int QVPreferences::Next_Medal_Level() const {
  const auto next = std::ranges::find_if(medal_tiers, [this](int tier) { return tier > current_level; });
  return next == medal_tiers.end() || *next > last_level ? 0 : *next;
}

int QVPreferences::Current_Medal_Level() const {
  const auto next = std::ranges::upper_bound(medal_tiers, current_level);
  return next == medal_tiers.begin() ? 0 : *std::prev(next);
}

engine::PicturePtr QVPreferences::Medal_Image(int index) const {
  return index >= 0 && index < static_cast<int>(medal_tier_images.size()) ? medal_tier_images[index] : nullptr;
}

}  // namespace QV
