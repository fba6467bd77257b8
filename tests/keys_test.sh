#!/usr/bin/env bash
# Each stored value has one home: a row of Stored in one source file, and nobody else asks the store by its name. The
# load table of QVPreferences, the testers' panel and the tests may name any key. Runs in the source tree.
set -u

# What still waits to be mended: files that ask the store by name, and keys with two homes. These lists only shrink.
raw_yet="
game/outcome/pass_rewards.cpp
journal/journal_push.cpp
menu/announcements.cpp
menu/asks.cpp
menu/cold_launch.cpp
menu/fail_screen.cpp
menu/medals.cpp
menu/menu_room.cpp
menu/more_menu.cpp
menu/pass_screen.cpp
menu/promotions.cpp
menu/recap.cpp
menu/replay.cpp
menu/settings.cpp
menu/streak.cpp
menu/views/daily_view.cpp
menu/views/reminders_picker.cpp
menu/views/reminders_view.cpp
menu/views/soft_prompt_view.cpp
menu/views/stats_view.cpp
progress/daily_challenge_state.cpp
progress/days.cpp
progress/fail_adapt.cpp
progress/interruptions.cpp
progress/journey_day_state.cpp
progress/jump_ahead.cpp
progress/ledgers.cpp
progress/midnight.cpp
progress/new_levels.cpp
progress/own_level.cpp
progress/phoenix.cpp
progress/player_context.cpp
progress/sticky_monkey.cpp
progress/tester_override.cpp
progress/week_goal_state.cpp
social/daily_reminder.cpp
social/google_play_services.cpp
social/notification_launch.cpp
social/notification_manager.cpp
social/own_promos.cpp
social/push.cpp
social/rate_manager.cpp
social/reminder_check.cpp
social/reminder_hour.cpp
social/reminders.cpp
social/share_cards.cpp
social/share_log.cpp
social/share_manager.cpp
social/share_phrases.cpp
social/share_pictures.cpp
telemetry/perf_probe.cpp
telemetry/profile_snapshot.cpp
"
shared_yet="
ads_abandoned_total
daily_reminder_state
fail_count_final
install_date
install_hour
level_first_attempt_date_final
level_passed_shown_date
levels_passed_
new_levels_pending
played_dates
promo_custom_color_shown
promo_custom_zoom_shown
push_ask_point
push_fcm
push_first_day_copy
push_state
reminder_24_time
reminder_user_off
reminder_user_set
total_inters_shown_today
"

sources=$(find ads app core game journal menu progress remote social telemetry -name '*.cpp' -o -name '*.h' |
  grep -vE '^core/(secure_prefs|stored)\.|^progress/(stored_fields|load)\.cpp$')
raw=$(grep -lE 'ZSecurePrefs::(Has|Get|Set|Delete)(Key|String|Int|Float)\(' $sources)
shared=$(perl -0777 -ne '
  s{//[^\n]*}{}g;
  while (/\bStored(Each|Today|)(?:<[\w:]+>)?\s+(k\w+\s*\{[^;]*);/g) {
    my ($kind, $rows) = ($1, $2);
    while ($rows =~ /\{\s*"([^"]*)"(?:,\s*"([^"]*)")?/g) {
      my ($key, $more) = ($1, $2 // "");
      $key .= "*$more" if $kind eq "Each";
      $home{$key}{$ARGV} = 1;
      $home{$more}{$ARGV} = 1 if $kind eq "Today";
    }
  }
  $home{$1}{$ARGV} = 1 while /ZSecurePrefs::\w+\("([^"]*)"/g;
  END { for (keys %home) { print "$_\n" if keys %{$home{$_}} > 1 } }' $sources)

beyond() { comm -23 <(sort <<<"$1" | grep .) <(sort <<<"$2"); }
tell() { [ -z "$2" ] || { echo "$1"; echo "$2"; failed=1; }; }
failed=0
tell "These files ask the store by name:" "$(beyond "$raw" "$raw_yet")"
tell "These keys have two homes:" "$(beyond "$shared" "$shared_yet")"
mended=$(beyond "$raw_yet" "$raw"; beyond "$shared_yet" "$shared")
[ -z "$mended" ] || echo "These are mended, so take them from the lists above:" $mended
exit $failed
