# Sourced by ./play, ./check and .ci/run: installs what is missing on Debian 12, and builds.
to_play=(g++ cmake ninja-build pkg-config libsdl2-dev libgles-dev libopenal-dev libfreetype-dev libharfbuzz-dev libpng-dev
  nlohmann-json3-dev libssl-dev libcurl4-openssl-dev fonts-manrope fonts-dejavu-core)
to_check=(libgtest-dev libbenchmark-dev)
to_ship=(clang)

install_missing() {  # of the packages named
  local missing=() as_root=() package
  for package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing: ${missing[*]}"
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  "${as_root[@]}" sh -c 'apt-get update; DEBIAN_FRONTEND=noninteractive apt-get install -y "$@"' - "${missing[@]}" \
    >/dev/null 2>&1 && return
  printf '%s\n' "That did not work here. Run this as root, then try again:" "  apt install ${missing[*]}" >&2
  exit 1
}

# One line that counts, where somebody watches.
count() {
  local line
  while IFS= read -r line; do
    [ -t 1 ] && [[ $line =~ ^\[([0-9]+ of [0-9]+)\] ]] && printf '\r%s ' "${BASH_REMATCH[1]}"
  done
  [ -t 1 ] && printf '\r\033[K'
}

# build FOLDER [cmake options] -- targets
build() {
  local folder=$1 options=()
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do options+=("$1"); shift; done
  [ $# -gt 0 ] && shift
  # A folder that was moved or copied here still builds where it came from.
  [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$folder"
  [ -e "$folder" ] || echo "The first time takes a little."
  command -v ccache >/dev/null && options+=(-DCMAKE_CXX_COMPILER_LAUNCHER=ccache)
  cmake -S . -B "$folder" -G Ninja "${options[@]}" >"$folder.log" 2>&1 || { cat "$folder.log"; exit 1; }
  NINJA_STATUS='[%f of %t] ' ninja -C "$folder" "$@" 2>&1 | tee "$folder.log" | count
  [ "${PIPESTATUS[0]}" -eq 0 ] || { grep -vE '^\[[0-9]+ of [0-9]+\]' "$folder.log" | head -80; exit 1; }
  rm -f "$folder.log"
}
