#!/usr/bin/env bash
# Rooms stand on one another, and each calls only those below it. Includes are held to that by the build; this finds
# what is declared below but defined above. Arguments: a list of each room's objects, from the lowest room up.
found=$(for room in "$@"; do grep "\.o$" "$room" | xargs nm -A | sed "s|^|$(basename "$room") |"; done | awk '
  { room = $1; kind = $(NF - 1); name = $NF; file = $2; sub(/:.*/, "", file) }
  !(room in rank) { rank[room] = ++rooms }
  kind == "U" { used[file " " name] = room; next }
  kind ~ /[TDBRVW]/ && !(name in home) { home[name] = file; level[name] = rank[room] }
  END { for (use in used) { split(use, part, " ")
          if (level[part[2]] > rank[used[use]]) print part[1], "calls", part[2], "of", home[part[2]] } }' | c++filt | sort)
[ -z "$found" ] && exit 0
echo "$found"
exit 1
