# Shared by ./play, ./test and ./bench: installs what is missing, builds, and names this build's own folder and address.
# BUILD  the folder for everything a command writes (default: build)
# JOBS   build jobs (default: one a core)

cd "$(dirname "${BASH_SOURCE[0]}")/.."
SOURCE=$PWD
own_build=${BUILD:-}
BUILD=${BUILD:-build}
case $BUILD in /*) ;; *) BUILD=$SOURCE/$BUILD ;; esac
JOBS=${JOBS:-$(nproc)}
mkdir -p "$BUILD"
export BUILD JOBS

# A build folder of its own gets a loopback address of its own, so that two of them can run side by side.
if [ -n "$own_build" ]; then
  sum=$(printf %s "$BUILD" | cksum | cut -d' ' -f1)
  TIDEWAKE_ADDRESS=127.$((1 + sum % 250)).$((sum / 250 % 250)).$((1 + sum / 62500 % 250))
else
  TIDEWAKE_ADDRESS=127.0.0.1
fi
export TIDEWAKE_ADDRESS
export TIDEWAKE_ASSETS=$BUILD/assets        # fonts, pictures and sounds, made at build time
export TIDEWAKE_GAMEDATA=$BUILD/gamedata    # the built-in game data
export TIDEWAKE_DATA=${TIDEWAKE_DATA:-$BUILD/saved} # what a player or a server leaves behind

as_root() { if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi; }

install_packages() {
  local wanted missing=()
  mapfile -t wanted < <(grep -vE '^(#|$)' tools/debian-packages.txt)
  command -v npm >/dev/null || wanted+=(npm) # some builds of nodejs bring their own and refuse this package
  command -v node >/dev/null && wanted=("${wanted[@]/#nodejs/}")
  for package in "${wanted[@]}"; do
    [ -z "$package" ] || dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q '^install ok installed$' || missing+=("$package")
  done
  if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing ${#missing[@]} Debian packages: ${missing[*]}"
    as_root apt-get update -qq
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >"$BUILD/install.log" 2>&1 ||
      { tail -n 20 "$BUILD/install.log"; echo "The packages above could not be installed."; exit 1; }
  fi
  if ! cmp -s package-lock.json node_modules/.installed; then
    npm ci --silent --no-audit --no-fund
    cp package-lock.json node_modules/.installed
  fi
}

# build PRESET TARGET...: configures once, then builds. Prints the compiler's words only when something fails.
build() {
  local preset=$1 folder=$BUILD/$1
  shift
  if [ ! -f "$folder/build.ninja" ]; then
    cmake --preset "$preset" -B "$folder" >"$folder.log" 2>&1 || { cat "$folder.log"; exit 1; }
  fi
  echo "Building ($preset, $JOBS jobs)"
  cmake --build "$folder" -j "$JOBS" --target "$@" >"$folder.log" 2>&1 || { grep -vE '^\[[0-9]+/[0-9]+\] (Building|Linking)' "$folder.log" | tail -n 80; exit 1; }
}

# Everything the game loads besides its code.
build_assets() {
  build release asset_tools
  node assets/build.mjs "$BUILD/release/tools" "$TIDEWAKE_ASSETS" &&
    "$BUILD/release/tools/gamedata-build" data "$TIDEWAKE_GAMEDATA" &&
    { git rev-list --count HEAD >"$TIDEWAKE_GAMEDATA/BuildNumber" 2>/dev/null || true; } # no history, no number
}

exec 9>"$SOURCE/.git/setup.lock" 2>/dev/null && flock 9 || true
install_packages
exec 9>&-
