# Sourced by ./play and ./check: installs what is missing on Debian 12, and builds.
packages=(g++ cmake ninja-build pkg-config libsdl2-dev libgles-dev libopenal-dev libfreetype-dev libharfbuzz-dev libpng-dev
  nlohmann-json3-dev libssl-dev libcurl4-openssl-dev libgtest-dev libbenchmark-dev fonts-manrope fonts-dejavu-core)

install_missing() {
  local missing=() package
  for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing: ${missing[*]}"
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  "${as_root[@]}" apt-get update -qq &&
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]}" >/dev/null ||
    { echo "Not everything could be installed." >&2; exit 1; }
}

# build FOLDER [cmake options] -- targets
build() {
  local folder=$1 options=()
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do options+=("$1"); shift; done
  [ $# -gt 0 ] && shift
  command -v ccache >/dev/null && options+=(-DCMAKE_CXX_COMPILER_LAUNCHER=ccache)
  cmake -S . -B "$folder" -G Ninja "${options[@]}" >"$folder.log" 2>&1 || { cat "$folder.log"; exit 1; }
  ninja -C "$folder" "$@" >"$folder.log" 2>&1 || { grep -vE '^\[[0-9]+/[0-9]+\]' "$folder.log" | head -80; exit 1; }
  rm -f "$folder.log"
}
