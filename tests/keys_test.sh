#!/usr/bin/env bash
# Each stored value has one home: a row of Stored in one source file, or of the state object's own table, and nobody else
# asks the store by its name. The testers' panel and the tests may name any key. Runs in the source tree.
set -u

sources=$(find ads app core game journal menu progress remote social telemetry -name '*.cpp' -o -name '*.h' |
  grep -vE '^core/(secure_prefs|stored)\.')
raw=$(grep -lE 'ZSecurePrefs::(Has|Get|Set|Delete)(Key|String|Int|Float)\(' ${sources/core\/stored_fields.cpp/})
shared=$(perl -0777 -ne '
  s{//[^\n]*}{}g;
  while (/\bStored(Each|Today|Text|)(?:<[\w:]+>)?\s+(k\w+\s*\{[^;]*);/g) {
    my ($kind, $rows) = ($1, $2);
    while ($rows =~ /\{\s*"([^"]*)"(?:,\s*"([^"]*)")?/g) {
      my ($key, $more) = ($1, $2 // "");
      $key .= "*$more" if $kind eq "Each";
      $home{$key}{$ARGV} = 1;
      $home{$more}{$ARGV} = 1 if $kind eq "Today";
    }
  }
  $home{$1}{$ARGV} = 1 while /\{"([^"]*)", &P::/g;
  END { for (keys %home) { print "$_\n" if keys %{$home{$_}} > 1 } }' $sources)

tell() { [ -z "$2" ] || { echo "$1"; echo "$2"; failed=1; }; }
failed=0
tell "These files ask the store by name:" "$raw"
tell "These keys have two homes:" "$shared"
exit $failed
