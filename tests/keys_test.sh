#!/usr/bin/env bash
# Each stored value has one home: a row of Stored in one source file, and nobody else asks the store by its name. The
# load table of QVPreferences, the testers' panel and the tests may name any key. Runs in the source tree.
set -u

# What still waits to be mended: files that ask the store by name, and keys with two homes. These lists only shrink.
raw_yet="
menu/announcements.cpp
menu/cold_launch.cpp
menu/more_menu.cpp
menu/settings.cpp
progress/jump_ahead.cpp
progress/ledgers.cpp
progress/sticky_monkey.cpp
social/share_cards.cpp
"
shared_yet="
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
