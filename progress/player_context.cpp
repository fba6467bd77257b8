#include "progress/player_context.h"

#include <climits>

#include "ads/rules/allocator.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "policy/rules/player_context.h"
#include "policy/rules/player_norms.h"
#include "progress/days.h"

namespace QV {

using namespace Policy;

namespace {

constexpr int kAskCooldownSeconds = 60;

// Fails before the pass of every level but this one.
std::vector<int> FailsOfOtherLevels(int current_level) {
  std::vector<int> fails;
  for (const auto& [level, record] : QVJourneyFunnel::Level_Fails_Map())
    if (level != current_level && !record.empty()) fails.push_back(record.front());
  return fails;
}

void ReadInto(PlayerContext& context, QVPreferences& state) {
  context.Level = state.current_level;
  context.IsAndroid = engine::Device::Get().android();
  context.DaysPlayed = QVDays::Get_Total_Play_Dates(state);
  context.DaysOnThisLevel = QVJourneyFunnel::Days_On_Current_Level(state);
  context.FailsOnThisLevel = state.fail_count;

  const std::vector<int> fails = FailsOfOtherLevels(context.Level);
  context.PersonalFailNorm = PlayerNorms::PersonalFailNorm(fails);
  context.HasPersonalHistory =
      PlayerNorms::HasPersonalHistory(static_cast<int>(fails.size()), context.PersonalFailNorm);
  context.LevelDifficulty = LevelNorm::For(context.Level, context.IsAndroid);

  context.SessionSeconds = QVJourneyFunnel::Current_Level_Seconds(state);
  context.SkipsHeld = state.skip_level_count;
  context.FullscreenAdsThisSession = state.inter_ads_this_session;
  context.AdsAbandoned = QVJourneyFunnel::Ads_Abandoned();
  const int away = QVJourneyFunnel::Seconds_Away();
  context.SecondsSinceLastSession = away == INT_MAX ? 0 : away;
}

}  // namespace

// After a failure the context keeps what was read before it.
PlayerContext Player_Context(const engine::Ref<QVPreferences>& state) {
  PlayerContext context;
  if (state) engine::Guard("Player_Context", [&] { ReadInto(context, *state); });
  return context;
}

Allocator::Limits Ask_Limits(const engine::Ref<QVPreferences>& state) {
  Allocator::Limits limits;
  if (!state) return limits;
  engine::Guard("Ask_Limits", [&] {
    limits.NegativeEventRecently = state->level_failed;
    limits.InterruptiveShownThisSession = QVJourneyFunnel::Interruptive_Shown_This_Session();
    limits.SecondsSinceLastInterruptive = QVJourneyFunnel::Seconds_Since_Last_Interruptive();
    limits.CooldownSeconds = kAskCooldownSeconds;
  });
  return limits;
}

}  // namespace QV
