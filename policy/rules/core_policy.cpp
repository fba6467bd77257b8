/*
 * Presents the core policy's settings to a visitor and repairs the values that a plain range can't
 * judge. Fields pairs a setting's name with its bounds where it has them; Repair deals with texts,
 * lists and links that need a parser or a fixed set of words. A bad value there meets one of three
 * ends: it is replaced, it goes back to the shipped default, or it stays as it is with a note that
 * names the fallback. Some bounds are themselves fields, so the order of the lines in Fields
 * matters.
 */
#include "policy/rules/core_policy.h"

#include <algorithm>
#include <array>

#include "ads/rules/house_apps.h"
#include "ads/rules/mediation.h"
#include "base/numbers.h"
#include "game/outcome/rules/pass_hold.h"
#include "game/outcome/rules/rounds.h"
#include "policy/rules/field.h"
#include "progress/rules/midnight.h"

namespace QV::Policy {

// The base's fields go first, then those of the chapters. A visitor learns of a setting through
// its line here, so a new member of a chapter stays out of its reach until it gets one. The
// numbers after a name are its lowest and highest value. Where a bound is another field, that
// field must be visited earlier, or the bound is taken from a value that may still change.
void CorePolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(simple_mode);
  FIELD(holdout_percent, 0, 100);
  FIELD(adgate_percent, 0, 100);
  FIELD(autorestart_percent, 0, 100);
  FIELD(attlaunch_percent, 0, 100);
  // A fraction counts here: Experiments draws this share in tenths of a percent, so 12.5 means 125
  // installs in 1000.
  FIELD(midnight_percent, 0, 100);
  FIELD(midnight_active);
  FIELD(midnight_ladder);
  FIELD(midnight_fail_seconds, 0.3f, 3);
  FIELD(midnight_pass_seconds, 0.3f, 3);
  // One range can't describe the legal values, which are 0 or 25 to 500, so Repair enforces them.
  FIELD(midnight_free_skip_fails);
  FIELD(smooth_rotation);

  FIELD(house_ads_enabled);
  FIELD(house_ads_interstitial);
  FIELD(house_ads_banner);
  FIELD(house_ads_app_open);
  FIELD(house_ads_close_seconds, 0, 30);
  FIELD(house_ads_app_open_close_seconds, 0, 30);
  FIELD(house_ads_ios);
  FIELD(house_ads_android);
  FIELD(house_ads_offline);
  // Repair sets this field and the next two to "campaign", whatever value arrives.
  FIELD(house_ads_promo_interstitial);
  FIELD(house_ads_promo_banner);
  FIELD(house_ads_promo_app_open);
  FIELD(house_ads_interstitial_mode);
  FIELD(house_ads_banner_mode);
  FIELD(house_ads_app_open_mode);

  FIELD(house_apps_enabled);
  FIELD(house_apps_min_play_dates, 0, 365);
  FIELD(house_apps_min_level, 0, 5000);
  FIELD(house_apps_each_side, 0, 5);
  FIELD(house_apps_list);
  FIELD(house_apps_ios_fallback_url);
  FIELD(house_apps_android_fallback_url);
  FIELD(house_apps_ios_campaign);

  FIELD(sticky_enabled);
  // Experiments rounds a fraction up to a whole percent, so 0.2 still gives a share of 1 in 100
  // while the tracker is enabled.
  FIELD(sticky_percent, 0, 100);
  FIELD(sticky_max_day_of_life, 1, 3650);
  FIELD(sticky_w_fails, 0, 5);
  FIELD(sticky_w_time, 0, 5);
  FIELD(sticky_w_days, 0, 5);
  FIELD(sticky_w_sessions, 0, 5);
  FIELD(sticky_w_plateau, 0, 5);
  FIELD(sticky_fails_floor, 1, 1000);
  FIELD(sticky_fails_typical_multiple, 0, 50);
  FIELD(sticky_time_floor_seconds, 10, 36000);
  FIELD(sticky_time_typical_multiple, 0, 50);
  FIELD(sticky_plateau_fails, 1, 500);
  FIELD(sticky_improving_fails, 0, 100);
  FIELD(sticky_working_score, 0, 50);
  // The floor is the working score as it stands when this line runs. A working score of 3 lifts
  // the floor of the stuck score to 3, so the shipped 2.5 would no longer fit.
  FIELD(sticky_stuck_score, sticky_working_score, 50);
  // This continues the chain from the stuck score. All three scores share the ceiling of 50, so
  // the range can shrink to one value but never turn upside down.
  FIELD(sticky_stale_score, sticky_stuck_score, 50);
  FIELD(sticky_today_min_fails, 0, 1000);
  FIELD(sticky_today_min_seconds, 0, 36000);
  FIELD(sticky_last_shot);
  FIELD(sticky_last_shots_stuck, 0, 3);
  FIELD(sticky_last_shots_stale, 0, 3);
  FIELD(sticky_last_shot_max_dots_left, 1, 3);
  FIELD(sticky_last_shot_min_progress, 0.5f, 1);
  FIELD(sticky_last_shot_paid_first);
  FIELD(sticky_skip_offer);
  FIELD(sticky_extra_continue);
  FIELD(sticky_best_label);
  FIELD(sticky_menu_line);
  FIELD(sticky_reminder);
  FIELD(sticky_beaten_moment);

  FIELD(push_ask_at_launch);
  FIELD(push_soft_card);
  FIELD(reminders_card);
  FIELD(reminders_card_levels);
  FIELD(android_reminder_on_grant);

  FIELD(game_camera_y, -0.5f, 1);
  FIELD(game_camera_size, 5.05f, 6);
  FIELD(fail_hold_early_seconds, 0.15f, 1.2f);
  FIELD(fail_hold_seconds, 0.15f, 3);
  FIELD(fail_hold_last_dot_seconds, 0, 1.5f);
  FIELD(fail_shake_amplitude, 0.05f, 0.2f);
  FIELD(fail_shake_hz, 20, 45);
  FIELD(progress_lean, 0, 0.05f);
  FIELD(overlap_flash_min, 0, 10);
  FIELD(overlap_flash_max, 1, 20);
  FIELD(overlap_flash_coverage, 0.1f, 1);
  FIELD(overlap_flash_on_seconds, 0.03f, 0.3f);
  FIELD(overlap_flash_off_seconds, 0.03f, 0.3f);
  FIELD(corner_logo_size, 0, 125);
  FIELD(fail_hold_max_seconds, 0.15f, 3);
  FIELD(fail_tap_to_skip);
  FIELD(fail_tap_to_skip_install_day);
  FIELD(continue_decline_cuts);
  FIELD(continue_offer_hold_seconds, 4.5f, 8);
  FIELD(pass_hold_seconds, 1, 3.5f);
  FIELD(pass_hold_early_seconds, 0.8f, 3.5f);
  FIELD(fail_direct_reload_max_level, 0, 30);
  FIELD(fail_gated_reload_max_level, 0, 30);
  FIELD(att_at_launch);
  FIELD(fail_card_lines_min_fails, 0, 10000);
  FIELD(cold_launch_cover_fade_seconds, 0, 1);
  FIELD(launch_logo_handover);
  FIELD(launch_logo_handover_seconds, 0.3f, 1.5f);
  FIELD(left_hand_mode_enabled);
  FIELD(pass_choreography);
  FIELD(outward_pass_moves);
  FIELD(install_day_send_seconds);

  FIELD(phoenix_enabled);
  FIELD(phoenix_percent, 0, 100);
  FIELD(phoenix_rest_fails, 0, 500);
  FIELD(mediation_mode);
  FIELD(mediation_percent, 0, 100);
  FIELD(mediation_interstitial);
  FIELD(mediation_rewarded);
  FIELD(mediation_banner);
  FIELD(mediation_app_open);
  // Repair lists these eight units again in the same order and reports a bad one by its position,
  // counted from 0.
  FIELD(mediation_unit_ios_interstitial);
  FIELD(mediation_unit_ios_rewarded);
  FIELD(mediation_unit_ios_banner);
  FIELD(mediation_unit_ios_app_open);
  FIELD(mediation_unit_android_interstitial);
  FIELD(mediation_unit_android_rewarded);
  FIELD(mediation_unit_android_banner);
  FIELD(mediation_unit_android_app_open);

  FIELD(enlarge_shrink_as_designed);
  FIELD(enlarge_grow_as_designed);
  FIELD(fail_zoom);
  FIELD(classic_shake);
  FIELD(ios_120_fps);
  FIELD(classic_dot_feel);
  FIELD(medal_header_level, 1, 5000);
  FIELD(medal_header_install_day);
  FIELD(classic_labels);

  FIELD(minimal_menu);
  FIELD(suppress_cards);
  FIELD(share_ask_first_wall);
  FIELD(daily_promo_on_fail);
  FIELD(daily_challenge_reminder);
  FIELD(auto_share_prompt);
  // The floor of the reveal days is -1 and not 0, because -1 means never and 0 is the first played
  // day.
  FIELD(reveal_streak_pill_day, -1, RevealDayMax);
  FIELD(streak_pill_min_level, 0, 2000);
  FIELD(reveal_medal_ceremony_day, -1, RevealDayMax);
  FIELD(reveal_best_toast_day, -1, RevealDayMax);
  FIELD(reveal_daily_button_day, -1, RevealDayMax);
  FIELD(reveal_daily_reminder_day, -1, RevealDayMax);
  FIELD(reveal_daily_promo_day, -1, RevealDayMax);
  FIELD(reveal_second_session_day, -1, RevealDayMax);
  FIELD(reveal_week_goal_day, -1, RevealDayMax);
  FIELD(reveal_arc_screen_day, -1, RevealDayMax);
  FIELD(reveal_fail_toasts_day, -1, RevealDayMax);
  FIELD(reveal_weekly_recap_day, -1, RevealDayMax);
  FIELD(reveal_victory_lap_day, -1, RevealDayMax);
  FIELD(reveal_new_levels_day, -1, RevealDayMax);
  FIELD(reveal_breather_day, -1, RevealDayMax);
  FIELD(reveal_auto_share_day, -1, RevealDayMax);
  FIELD(reveal_share_moment_day, -1, RevealDayMax);

  FIELD(share_cards);
  FIELD(share_card_min_tries, 1, 1000);
  FIELD(share_card_time_line);
  FIELD(share_card_refined);
  FIELD(share_card_level_green);
  FIELD(share_card_v2_enabled);
  FIELD(share_card_v2_percent, 0, 100);
  FIELD(share_card_first_wall_invite);
  FIELD(pass_share_enabled);
  FIELD(pass_share_min_tries, 2, 1000);
  FIELD(pass_share_extra_seconds, 0, 4);
  FIELD(pass_share_max_offers, 0, 50);
  FIELD(pass_share_plain_banner);

  FIELD(tenure_share_enabled);
  FIELD(tenure_share_percent, 0, 100);
  // The list has no bounds of its own; Repair removes the single days that are out of range and
  // keeps the rest.
  FIELD(tenure_share_streak_days);
  FIELD(tenure_share_streak_max_asks, 0, 50);
  FIELD(tenure_share_anniversary_max_asks, 0, 50);
  FIELD(tenure_share_window_days, 1, 60);
  FIELD(tenure_share_min_days_between, 0, 365);

  FIELD(rounds_v2_enabled);
  FIELD(rounds_lives, 1, 5);
  FIELD(rounds_life_every, 0, 100);
  // The most lives a player can hold may not be below the number at the start. With 3 starting
  // lives the range is 3 to 5; with the shipped 5 it is 5 to 5. rounds_lives stops at 5 as well,
  // so the range is never empty.
  FIELD(rounds_lives_max, rounds_lives, 5);
  FIELD(rounds_bands);
  FIELD(rounds_band_every, 1, 50);
  FIELD(rounds_band_weights);
  FIELD(rounds_revive_enabled);
  FIELD(rounds_revive_per_run, 0, 5);
  // A revive can't give more lives than the maximum, so rounds_lives_max has to be visited before
  // this line.
  FIELD(rounds_revive_lives, 1, rounds_lives_max);
  FIELD(rounds_revive_hold_seconds, 3, 30);
  FIELD(rounds_entry_ad_percent, 0, 100);

  FIELD(push_punchy_enabled);
  FIELD(push_punchy_percent, 0, 100);
  FIELD(push_punchy_lines);
  FIELD(share_phrases);
  FIELD(share_phrase_edgy_percent, 0, 100);
  FIELD(share_phrase_holdout_percent, 0, 100);
  FIELD(share_phrases_normal);
  FIELD(share_phrases_edgy);

  FIELD(share_card_real_board);
  FIELD(share_card_near_miss);
  FIELD(share_card_near_miss_left, 1, 5);
  FIELD(jump_ahead_enabled);
  FIELD(jump_ahead_percent, 0, 100);
  FIELD(jump_ahead_offer_level, 2, 30);
  FIELD(jump_ahead_max_fails, 0, 20);
  FIELD(jump_ahead_to_level, 3, 30);
  FIELD(jump_ahead_challenge_level, 2, 60);
  FIELD(jump_ahead_attempts, 1, 10);

  FIELD(reveal_milestones_day, -1, RevealDayMax);
  FIELD(reveal_d0_recap_day, -1, RevealDayMax);
  FIELD(reveal_pass_animation_day, -1, RevealDayMax);
  FIELD(reveal_feel_day, -1, RevealDayMax);
  FIELD(reveal_fail_animation_day, -1, RevealDayMax);
  FIELD(fail_cinematic_start_day, -1, 3650);
  FIELD(fail_zoom_first_closeness, 0.5f, 1);
  FIELD(fail_cinematic_first_max_seconds, 1, 10.5f);
  FIELD(fail_journey_max_seconds, 1.2f, 10.5f);
  FIELD(fail_zoom_first_depth, 0.2f, 1);
  FIELD(fail_moment_boost, 0, 1);
  FIELD(fail_adapt_enabled);
  FIELD(fail_skip_streak_soft, 1, 50);
  FIELD(fail_skip_streak_hard, 1, 50);
  FIELD(fail_session_long_budget, 0, 100);
  FIELD(fail_long_seconds, 1, 10.5f);
  FIELD(fail_rage_quit_limit, 0, 20);
  FIELD(fail_red_pulse);
  FIELD(fail_graze_beat_fix);

  FIELD(pass_tap_enabled);
  FIELD(pass_tap_skip);
  FIELD(pass_tap_skip_min_seconds, 0.3f, 10);
  FIELD(pass_tap_skip_from_day, 0, 365);
  FIELD(pass_journey);
  // This field and the next two have no bounds here. While pass_journey is on, Repair has
  // PassJourney::Valid judge the settings together.
  FIELD(pass_journey_days);
  FIELD(pass_journey_scale);
  FIELD(pass_journey_max);
  FIELD(pass_adapt);
  FIELD(pass_skip_streak_soft, 1, 50);
  // The hard streak can't come before the soft one. The soft streak ends at 50 and this one at
  // 100, so there is always a legal value.
  FIELD(pass_skip_streak_hard, pass_skip_streak_soft, 100);
  FIELD(pass_tap_extend_seconds, 0, 10);
  FIELD(pass_tap_max_seconds, 1, 60);
  FIELD(pass_tap_rev_per_tap, 0, 2);
  FIELD(pass_tap_rev_max, 0, 4);

  FIELD(kk_queue_gaps);
  FIELD(kk_choose_symbol);
  FIELD(jj2_mechanics_off);
  FIELD(view_3d_enabled);
  FIELD(fail_spin_enabled);
  FIELD(fail_spin_seconds, 0.3f, 2);
  FIELD(fail_spin_dwell_seconds, 0.1f, 2);
  FIELD(fail_spin_min_degrees, 0, 180);
  FIELD(fail_spin_elevation_degrees, 30, 80);
  FIELD(fail_spin_frame_share, 0.2f, 0.95f);
}

namespace {

std::string Quoted(const std::string& text) { return "\"" + text + "\""; }

// An equal value returns early, so a setting that is already right leaves no note. The note is
// written before the move, because it quotes both the old text and the replacement.
void Replace(PolicyValidation& validation, std::string_view field, std::string& value, std::string replacement) {
  if (value == replacement) return;
  validation.Note("clamp core_v1.", field, " ", Quoted(value), " -> ", Quoted(replacement));
  value = std::move(replacement);
}

// Spaces around a link are trimmed without a note, and only then is the link tested. A text that
// is no link becomes empty; one that was empty already stays so in silence, because Replace sees
// no change.
void KeepLink(PolicyValidation& validation, std::string_view field, std::string& link) {
  link = std::string(Trim(link));
  if (!HouseApps::IsLink(link)) Replace(validation, field, link, "");
}

// Used where an empty text would be no good substitute for one that fails to parse. The note
// quotes the refused text, so it must come before the assignment, and it says "default" instead of
// printing the shipped text, which can be long.
void RestoreDefault(PolicyValidation& validation, std::string_view field, std::string& value,
                    const std::string& shipped) {
  validation.Note("clamp core_v1.", field, " ", Quoted(value), " -> default");
  value = shipped;
}

}  // namespace

// Each step works on a field in place and writes to the validation what it changed or refused; two
// steps, the free-skip switch-off and the filter of streak days, change a value without a note.
// Steps that only write a note leave the bad text in the field, so code that reads such a field
// has to parse it again and take the fallback itself.
void CorePolicy::Repair(PolicyValidation& validation) {
  // A null policy stands for the shipped one, which supplies the defaults that RestoreDefault puts
  // back.
  const CorePolicy& shipped = OrShipped<CorePolicy>(nullptr);

  // An empty ladder is a legal choice and draws no note. One that fails to parse is reported but
  // stays in the field.
  if (!midnight_ladder.empty() && !MidnightThunder::ParseLadder(midnight_ladder))
    validation.Note("core_v1.midnight_ladder invalid ('", midnight_ladder, "') — the normal curve plays");
  // Everything below 1 becomes 0 and skips the clamp, which would otherwise lift it to 25 and so
  // switch on what was off. From 1 upwards the clamp applies: 10 becomes 25, 600 becomes 500, and
  // -3 becomes 0.
  if (midnight_free_skip_fails < 1)
    midnight_free_skip_fails = 0;
  else
    midnight_free_skip_fails =
        validation.Clamp(PolicyKey, "midnight_free_skip_fails", midnight_free_skip_fails, 25, 500);

  // These three have one legal value, so configuration can't change them; another text is noted
  // and overwritten.
  Replace(validation, "house_ads_promo_interstitial", house_ads_promo_interstitial, "campaign");
  Replace(validation, "house_ads_promo_banner", house_ads_promo_banner, "campaign");
  Replace(validation, "house_ads_promo_app_open", house_ads_promo_app_open, "campaign");
  // Reduces a mode to one of two words. "always" is kept, and everything else becomes "nofill",
  // including an empty text or "Always" with a capital, since the comparison is exact. A value
  // that is "nofill" already passes without a note.
  const auto mode = [&](std::string_view field, std::string& value) {
    if (value != "always") Replace(validation, field, value, "nofill");
  };
  mode("house_ads_interstitial_mode", house_ads_interstitial_mode);
  mode("house_ads_banner_mode", house_ads_banner_mode);
  mode("house_ads_app_open_mode", house_ads_app_open_mode);

  // One failed parse discards the whole list, so the shipped apps come back together and are not
  // mixed with the configured ones.
  if (!HouseApps::TryParse(house_apps_list))
    RestoreDefault(validation, "house_apps_list", house_apps_list, shipped.house_apps_list);
  KeepLink(validation, "house_apps_ios_fallback_url", house_apps_ios_fallback_url);
  KeepLink(validation, "house_apps_android_fallback_url", house_apps_android_fallback_url);
  // The test and the cut both count through the character helpers and must keep the same unit. A
  // name of 41 characters loses its last one; one of exactly 40 is untouched.
  if (Characters(house_apps_ios_campaign) > 40) {
    house_apps_ios_campaign = FirstCharacters(house_apps_ios_campaign, 40);
    validation.Note("clamp core_v1.house_apps_ios_campaign -> 40 chars");
  }

  // The comparison is made with the trimmed, lower-case text, so " OFF " or other differences of
  // case and spacing alone draw no note. The field itself isn't rewritten.
  if (Mediation::NormaliseMode(mediation_mode) != Lower(Trim(mediation_mode)))
    validation.Note("core_v1.mediation_mode invalid ('", mediation_mode, "') — mediation is off");
  // The position in this array is the number in the note: 0 to 3 are the iOS units and 4 to 7 the
  // Android ones, so #5 is the Android rewarded unit. A change of order changes what the notes
  // mean.
  const std::array units = {&mediation_unit_ios_interstitial,     &mediation_unit_ios_rewarded,
                            &mediation_unit_ios_banner,           &mediation_unit_ios_app_open,
                            &mediation_unit_android_interstitial, &mediation_unit_android_rewarded,
                            &mediation_unit_android_banner,       &mediation_unit_android_app_open};
  // An empty unit counts as not configured and passes in silence. An invalid one is reported and
  // left in place.
  for (std::size_t i = 0; i < units.size(); ++i)
    if (!units[i]->empty() && !Mediation::ValidUnitId(*units[i]))
      validation.Note("core_v1.mediation_unit #", std::to_string(i), " invalid ('", *units[i],
                      "') — today's unit is used");

  // Works day by day: {0, 7, 5000, 30} becomes {7, 30}. Order and duplicates are kept, and the
  // list may end up empty.
  std::erase_if(tenure_share_streak_days, [](int days) { return days < 1 || days > 3650; });
  // Bands and weights are checked apart, so a bad text in one brings back its own default and
  // leaves the other as configured.
  if (!Rounds::TryParseBands(rounds_bands, INT_MAX))
    RestoreDefault(validation, "rounds_bands", rounds_bands, shipped.rounds_bands);
  if (!Rounds::TryParseWeights(rounds_band_weights))
    RestoreDefault(validation, "rounds_band_weights", rounds_band_weights, shipped.rounds_band_weights);
  // The journey is judged only while it is switched on, so unfinished settings can wait behind the
  // flag without a note. Nothing is changed here.
  if (pass_journey && !PassJourney::Valid(this))
    validation.Note("core_v1.pass_journey_* invalid — the 7.1.6 pass hold plays");
}

}  // namespace QV::Policy
