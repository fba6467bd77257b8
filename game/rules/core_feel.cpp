/*
 * Turns the play policy, the mode and the number of days played into decisions about how the game
 * feels. CoreFeel::For gathers the switches in one object, with stages revealed by day, while the
 * smaller helpers answer single questions on the medal header, landing size, camera lean and tap
 * zones. The functions keep no state, so the same input gives the same answer.
 */
#include "game/rules/core_feel.h"

#include <algorithm>
#include <limits>

#include "game/outcome/rules/fail_cinematic.h"
#include "policy/rules/simple_surfaces.h"

namespace QV::Policy {

CoreFeel CoreFeel::For(bool simple_mode, const PlayCore* policy, int days_played_index) {
  CoreFeel feel;
  feel.Simple = simple_mode;
  feel.Policy = OrShipped(policy);
  feel.DaysPlayedIndex = days_played_index;
  // Outside simple mode the switches below keep their defaults.
  if (!simple_mode) return feel;

  const PlayCore& core = feel.Policy;
  const bool pass_animation = Revealed(PassAnimationStage, &core, days_played_index);
  const bool newer_feel = Revealed(FeelStage, &core, days_played_index);
  feel.TapToSkip = core.fail_tap_to_skip;
  feel.TapToSkipInstallDay = core.fail_tap_to_skip && core.fail_tap_to_skip_install_day;
  feel.ContinueDeclineCuts = core.continue_decline_cuts;
  feel.PassChoreography = pass_animation || core.pass_choreography;
  feel.FlatPassHold = !pass_animation;
  feel.ClassicShake = !newer_feel && core.classic_shake;
  feel.ClassicDotFeel = !newer_feel && core.classic_dot_feel;
  feel.ClassicLabels = !newer_feel && core.classic_labels;
  feel.WallEntryPulse = !feel.ClassicDotFeel;
  feel.FailIntensity = FailCinematic::Intensity(true, &core, days_played_index);
  feel.FailZoom = feel.FailIntensity > 0;
  // Exactly one of zoom and fast hold is on, depending on whether the intensity is above 0.
  feel.FastFailHold = !feel.FailZoom;
  return feel;
}

int CoreFeel::RevealDay(std::string_view stage, const PlayCore* policy) {
  const PlayCore& core = OrShipped(policy);
  if (stage == PassAnimationStage) return core.reveal_pass_animation_day;
  if (stage == FeelStage) return core.reveal_feel_day;
  return stage == FailAnimationStage ? core.reveal_fail_animation_day : -1;
}

bool CoreFeel::Revealed(std::string_view stage, const PlayCore* policy, int days_played_index) {
  return SimpleSurfaces::RevealedOn(RevealDay(stage, policy), days_played_index);
}

bool MedalHeader::Visible(bool simple_mode, const PlayCore* policy, int level, bool replay, bool plus_mode,
                          bool install_day) {
  if (replay || plus_mode) return false;
  const PlayCore& core = OrShipped(policy);
  // The level and install day limits apply in simple mode only.
  return !simple_mode || ((!install_day || core.medal_header_install_day) && level >= core.medal_header_level);
}

float EnlargeOnLand::Scale(float designed, const PlayCore* policy) {
  const PlayCore& core = OrShipped(policy);
  // Shrinking and growing have separate switches. With its switch off, or for a size of 0 or less,
  // the result is 1.05.
  const bool as_designed = designed < 1 ? core.enlarge_shrink_as_designed : core.enlarge_grow_as_designed;
  return designed > 0 && as_designed ? designed : 1.05f;
}

// The size at which half the view's width is 2.19: an aspect of 0.5 gives 4.38. Without a valid
// aspect the huge value makes SizeFor stay at home.
float ProgressLean::MinSizeFor(float aspect) { return aspect > 0 ? 2.19f / aspect : std::numeric_limits<float>::max(); }

float ProgressLean::SizeFor(float home, int total_dots, int remaining_dots, float lean, float min_size) {
  if (total_dots < 2 || !(home > 0) || !(lean > 0)) return home;
  // Reaches 1 when one dot is left. Squared below, it leans in slowly at first: home 5, lean 0.1
  // and 6 of 11 dots left give 4.875.
  const float progress = std::clamp(static_cast<float>(total_dots - remaining_dots) / (total_dots - 1), 0.f, 1.f);
  return std::max(home * (1 - lean * progress * progress), std::min(min_size, home));
}

bool TapZone::InButtonBand(float y, float screen_height) { return screen_height > 0 && y > 0.8f * screen_height; }

bool TapZone::InReservedTop(float y, float screen_height, float safe_area_top) {
  if (!(screen_height > 0)) return false;
  const float notch = screen_height - safe_area_top;
  // An inset above a fifth of the screen is ignored, leaving the 5 percent minimum. On a height of
  // 2000, a safe top of 1850 reserves 150, but one of 1500 reserves only 100.
  const float strip = notch > 0.2f * screen_height ? 0 : notch;
  return y > screen_height - std::max(strip, 0.05f * screen_height);
}

}  // namespace QV::Policy
