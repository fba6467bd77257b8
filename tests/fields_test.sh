#!/usr/bin/env bash
# Each field of a record has its FIELD: without one, what remote configuration says of it is ignored in silence. Runs in
# the source tree.
found=$(perl -0777 -ne '
  while (/^void (\w+)::Fields\(.*?^\}/gms) {
    my ($record, $body) = ($1 eq "CorePolicy" ? "Core" : $1, $&);
    $read{"$record $1"} = 1 while $body =~ /FIELD\((\w+)/g;
  }
  $read{"$1 $2"} = 1 while /&(\w+)::(\w+)\}/g;
  while (/^struct (\w+)[^;{]*\{(.*?)^\};/gms) {
    my ($record, $body) = ($1, $2);
    next unless $record =~ s/.*Core$/Core/ or $body =~ /void Fields\(/;
    $declared{"$record $1"} = $ARGV while $body =~ /^  (?!static)[\w:<>]+ (\w+)(?: = [^;]*|\{[^;]*)?;/gm;
  }
  END { print "$declared{$_}: $_\n" for sort grep { !$read{$_} } keys %declared;
        print "no record at all\n" unless %declared }' $(find policy/rules -name "*.h" -o -name "*.cpp"))
[ -z "$found" ] && exit 0
echo "These fields have no FIELD in their record's source:"
echo "$found"
exit 1
