# Shared by ./play, ./serve, ./test and ./bench: installs what is missing, builds, and names this build's
# own folder and address.
# BUILD  the folder for everything a command writes (default: build, and what people win lies in their home)
# JOBS   build jobs (default: one a core)

if [ "${1:-}" = --help ]; then sed -n '2,/^[^#]/s/^# \?//p' "$0"; exit; fi
# Whoever writes sudo before a command goes on as himself: root would begin another world, and his files be in the way. In
# a shell of root's he stays root, like the service that he sets up there: both go on in one world.
if [ "$EUID" = 0 ] && [ "${SUDO_UID:-0}" != 0 ] && [[ ${SUDO_COMMAND:-} = *"${0##*/}"* ]] &&
  [ "$(stat -c %u "${BASH_SOURCE[0]}")" = "$SUDO_UID" ] && sudo -EHu "#$SUDO_UID" true 2>/dev/null; then
  # The slash leads through a link. Files may come and go meanwhile.
  chown -R "$SUDO_UID:$SUDO_GID" "$(dirname "${BASH_SOURCE[0]}")"/../{build,node_modules}/ 2>/dev/null || true
  exec sudo -EHu "#$SUDO_UID" "$BASH" "$0" "$@"
fi
cd "$(dirname "${BASH_SOURCE[0]}")/.."
SOURCE=$PWD
own_build=${BUILD:-} own_data=${TIDEWAKE_DATA:-}
BUILD=${BUILD:-build}
case $BUILD in /*) ;; *) BUILD=$SOURCE/$BUILD ;; esac
JOBS=${JOBS:-$(nproc)}
need_folder() { # FOLDER
  mkdir -p "$1"
  [ -w "$1" ] || {
    echo "The folder $1 belongs to $(stat -c %U "$1"). If you once wrote sudo before a command here, this makes" \
      "it yours: sudo chown -R $(id -un) \"$1\". Else take a copy of the game for yourself." >&2
    exit 1
  }
}
need_folder "$SOURCE/build"
need_folder "$BUILD"
export BUILD JOBS
CLANG=$(grep -om1 'clang++-[0-9]*' CMakePresets.json) # the one place that says which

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

# What people win lies in their home: a build folder gets deleted, and friends get copies of this one. It lay in the build
# folder once, and moves when nobody plays there.
open_home() {
  local former=$TIDEWAKE_DATA home=~/.local/share/tidewake
  if [ -z "$own_build$own_data" ] && [ -O . ] && [ -O ~ ] && mkdir -p "${home%/*}" && [ -w "${home%/*}" ] &&
    flock -nE 0 "${home%/*}" true; then # no server starts on a disk without locks; others may hold this one
    # Another copy of the game may have brought its own. Another disk may be a container's, and end with it.
    if has_won "$former" "$home" && [ ! -e "$home" ] && [ ! -L "$former" ] && [ -O "$former" ] && ! is_played "$former" &&
      [ "$(stat -c %d "$former")" = "$(stat -c %d "${home%/*}")" ]; then
      mv -T "$former" "$home" || true # another command may be faster
    fi
    has_won "$former" "$home" || TIDEWAKE_DATA=$home
  fi 2>/dev/null
  if [ "$TIDEWAKE_DATA" = "$former" ]; then
    echo "What you win is kept in ${former#"$SOURCE"/} here: do not delete that folder."
  else
    touch "$BUILD/at-home" || true # the disk may be full
    # Others on this computer could lock what they can open, and nothing would start.
    mkdir -pm 700 "$TIDEWAKE_DATA" || true
  fi
}

# Whether something was won in the former folder. What has come there since this copy plays at home, such as from an older
# version, does not count.
has_won() { # FORMER HOME
  [ -n "$(ls -d "$1"/{server,shared,at-*} 2>/dev/null)" ] && ! { [ -e "$BUILD/at-home" ] && [ -e "$2" ]; }
}

is_played() { # FOLDER: by a server, also one that has crashed, or by a game at somebody else's
  local game
  [ -z "$(ls "$1"/{,at-*/}{server,shared}/server.db-wal 2>/dev/null)" ] || return 0
  for game in "$1"/at-*; do
    [ ! -e "$game" ] || flock --nonblock "$game" true || return 0
  done
  return 1
}

# Takes a server that others share in place of this computer's own. Each has a folder of its own, so that none learns the
# secrets with which a player signs in elsewhere. A link may come from a stranger: no other form of a host gets further.
share_server() { # HOST
  local host=${1,,}
  [[ $host =~ ^(10\.[0-9]+|192\.168|172\.(1[6-9]|2[0-9]|3[01]))(\.[0-9]+){2}$ ||
    $host =~ ^([a-z0-9-]+\.)+[a-z][a-z0-9-]+$ ]] ||
    { echo "\"$1\" is neither a server's name nor an address such as 192.168.1.5." >&2; exit 2; }
  export TIDEWAKE_ADDRESS=$host TIDEWAKE_WEB=https://$host TIDEWAKE_DATA=$TIDEWAKE_DATA/at-$host
  [[ $host = *[a-z]* ]] || TIDEWAKE_WEB=http://$host:8090 # there is no proxy, and the server answers browsers itself
  export TIDEWAKE_GAMEDATA=$TIDEWAKE_DATA/gamedata
  need_folder "$TIDEWAKE_DATA"
  mkdir -p "$TIDEWAKE_GAMEDATA"
  # Every copy of the game must know the key of this server's game data. It shows damage; whose data it is, the server's
  # certificate proves.
  printf %s "$host" | sha256sum | head -c 64 >"$TIDEWAKE_GAMEDATA/signing.key"
}

# Shows lines such as "Building 210 of 417": one line that counts on a terminal, elsewhere every tenth of the way.
progress() {
  local word count of total last=
  while read -r word count of total; do
    if [ -t 1 ]; then printf '\r\e[K%s %s of %s' "$word" "$count" "$total"
    elif [ "$word$((count * 10 / total))" != "$last" ]; then echo "$word $count of $total"; fi
    last=$word$((count * 10 / total))
  done
  if [ -t 1 ] && [ -n "$last" ]; then echo; fi
}

as_root() {
  if [ "$(id -u)" = 0 ]; then "$@"
  elif command -v sudo >/dev/null; then sudo "$@"
  else echo "There is no sudo here: only root can install them." >&2; return 1; fi
}

# Runs what fetches something, and once more when that fails: the network may be away for a moment.
twice() { "$@" || { sleep 10; "$@"; }; }

apt_counts() { # turns what apt-get prints into lines for "progress"
  local line total= got unpacked ready
  while IFS= read -r line; do
    [[ ! $line =~ ^([0-9]+)\ upgraded,\ ([0-9]+)\ newly ]] ||
      total=$((BASH_REMATCH[1] + BASH_REMATCH[2])) got=0 unpacked=0 ready=0
    [ -n "$total" ] || continue # it still puts an interrupted installation right
    case $line in
      Get:*) echo "Downloading $((++got)) of $total" ;;
      "Unpacking "*) echo "Unpacking $((++unpacked)) of $total" ;;
      "Setting up "*) echo "Installing $((++ready)) of $total" ;;
    esac
  done
}

apt_install() {
  as_root apt-get update -qq &&
    as_root env DEBIAN_FRONTEND=noninteractive apt-get satisfy -y -q --no-remove --no-install-recommends "$@"
}

# Installs the missing ones of a list in this folder, and never takes away what is there. Where a line says "a|b", the
# first that this Debian has is taken.
install_packages() { # LIST REASON
  local wanted missing=() names present log=$BUILD/install.log
  mapfile -t wanted < <(grep -vE '^(#|$)' "tools/$1" | sed "s/VERSION/${CLANG##*-}/")
  # Asked once for all of them: every time dpkg reads all that it knows.
  present=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' ${wanted[*]//|/ } 2>/dev/null)" || true
  for names in "${wanted[@]}"; do
    [ "$names" != nodejs ] || ! command -v node >/dev/null || continue # it may come from elsewhere
    [[ $present = *" installed:"@($names)" "* ]] || missing+=("$names")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "Installing ${#missing[@]} Debian packages $2: ${missing[*]}"
  { # the first command puts an interrupted installation right
    as_root dpkg --configure -a && twice apt_install "${missing[@]}"
  } 2>&1 | tee "$log" | apt_counts | progress ||
    { tail -n 20 "$log"; echo "The packages above could not be installed."; exit 1; }
}

# Runs a command while no other one of this checkout installs anything.
alone() {
  (
    exec 9>build/install.lock
    chmod o= build/install.lock 2>/dev/null || true # as in open_home
    flock -n 9 || { echo "Waiting for an installation that is still under way"; flock 9; }
    "$@"
  )
}

# The game needs npm only to fetch its fonts, but Debian's npm needs 350 other packages: where it isn't installed, all
# of them are unpacked into a folder for this one time.
install_fonts() {
  cmp -s package-lock.json node_modules/.installed && return
  local npm=(npm) folder=$SOURCE/build/npm
  if ! command -v npm >/dev/null; then
    mkdir -p "$folder/partial"
    as_root apt-get update -qq
    twice apt-get install -qq -y --no-install-recommends --download-only \
      -o Debug::NoLocking=1 -o Dir::Cache::archives="$folder" npm
    printf '%s\0' "$folder"/*.deb | xargs -0 -P "$JOBS" -I{} dpkg-deb -x {} "$folder"
    ln -sfn . "$folder/usr/share/nodejs/node_modules" # so that they find each other outside of /usr
    npm=(node "$folder/usr/share/nodejs/npm/bin/npm-cli.js")
  fi
  twice "${npm[@]}" ci --no-audit --no-fund || { echo "The fonts could not be fetched."; exit 1; }
  rm -rf "$folder"
  cp package-lock.json node_modules/.installed
}

# What was built in another folder knows that one's paths: where the checkout has been moved or copied, it begins anew.
forget_moved() { # FOLDER
  local made
  made=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null) || return 0
  [ "$made" -ef "$1" ] || rm -rf "$1"
}

# Makes pictures, letters, sounds and music. The music takes longest: it begins while the fonts are still on their way.
draw() {
  alone install_packages packages-to-run.txt "to draw, to play and to run the game with"
  local tools=$BUILD/drawing
  forget_moved "$tools"
  node assets/build.mjs "$tools" "$TIDEWAKE_ASSETS" sounds &
  alone install_fonts
  [ -f "$tools/build.ninja" ] ||
    cmake -S assets -B "$tools" -G Ninja -DCMAKE_CXX_COMPILER="$CLANG" -DCMAKE_BUILD_TYPE=Release
  cmake --build "$tools"
  node assets/build.mjs "$tools" "$TIDEWAKE_ASSETS" fonts pictures
  wait $!
}

# The compiler's words are shown only when something fails. It leaves room for the drawing, which has fewer threads and
# would be waited for. Memory in large pieces saves it a fifth of its time, and so does a cache that takes the list of
# headers from the compiler instead of preprocessing each source first.
compile() { # FOLDER TARGET...
  local folder=$1 log=$1.log memory=glibc.malloc.hugetlb=1:glibc.malloc.top_pad=134217728
  shift
  CCACHE_DEPEND=1 GLIBC_TUNABLES=$memory nice cmake --build "$folder" -j "$JOBS" --target "$@" 2>&1 | tee "$log" |
    sed -nu 's|^\[\([1-9][0-9]*\)/\([0-9]*\)\].*|Building \1 of \2|p' | progress ||
    { grep -vE '^\[[0-9]+/[0-9]+\] (Building|Linking)' "$log" | head -n 80; exit 1; }
}

# build PRESET TARGET...: everything that a command needs. Pictures and sounds are made while the compiler works.
build() {
  local folder=$BUILD/$1 preset=$1
  shift
  alone install_packages packages-to-build.txt "to build the game with"
  draw >"$BUILD/drawing.log" 2>&1 &
  local drawing=$!
  trap "kill $drawing 2>/dev/null" EXIT
  forget_moved "$folder"
  if [ ! -f "$folder/build.ninja" ]; then
    echo "Preparing the build ($preset)"
    cmake --preset "$preset" -B "$folder" >"$folder.log" 2>&1 || { cat "$folder.log"; exit 1; }
  fi
  compile "$folder" gamedata-build "$@"
  if kill -0 "$drawing" 2>/dev/null; then echo "Drawing pictures and playing music for the game"; fi
  wait "$drawing" || { cat "$BUILD/drawing.log"; exit 1; }
  trap - EXIT
  "$folder/tools/gamedata-build" data "$TIDEWAKE_GAMEDATA"
  git rev-list --count HEAD >"$TIDEWAKE_GAMEDATA/BuildNumber" 2>/dev/null || true # no history, no number
}
