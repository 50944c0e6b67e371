# Shared by ./play, ./serve, ./test and ./bench: installs missing packages, builds, and chooses folders and an address.
# Two environment variables change what it does:
# BUILD  folder for everything that a command writes (default: build, with saved games in the home directory)
# JOBS   number of parallel build jobs (default: one per core)

if [ "${1:-}" = --help ]; then sed -n '2,/^[^#]/s/^# \?//p' "$0"; exit; fi
# If a command is run with sudo, continue as the user who ran it. Root would start a new saved game, and leave files
# that the user cannot change. In a root shell, stay root: a service that is set up there also runs as root, and must
# find the same data.
if [ "$EUID" = 0 ] && [ "${SUDO_UID:-0}" != 0 ] && [[ ${SUDO_COMMAND:-} = *"${0##*/}"* ]] &&
  [ "$(stat -c %u "${BASH_SOURCE[0]}")" = "$SUDO_UID" ] && sudo -EHu "#$SUDO_UID" true 2>/dev/null; then
  # The slash at the end follows symbolic links. Ignore errors: other commands may be creating and deleting files.
  chown -R "$SUDO_UID:$SUDO_GID" "$(dirname "${BASH_SOURCE[0]}")"/../{build,node_modules}/ 2>/dev/null || true
  exec sudo -EHu "#$SUDO_UID" "$BASH" "$0" "$@"
fi
cd "$(dirname "${BASH_SOURCE[0]}")/.."
SOURCE=$PWD
# Use Debian's tools and libraries, even if others come first, such as those of conda, Homebrew or nvm.
PATH=/usr/bin:/bin:$PATH
unset CMAKE_PREFIX_PATH CPATH CPLUS_INCLUDE_PATH PKG_CONFIG_PATH
own_build=${BUILD:-} own_data=${TIDEWAKE_DATA:-}
BUILD=${BUILD:-build}
case $BUILD in /*) ;; *) BUILD=$SOURCE/$BUILD ;; esac
JOBS=${JOBS:-$(nproc)}
need_folder() { # FOLDER
  mkdir -p "$1"
  local foreign=$1
  # A command that root has run here leaves its lock files, even in a folder that belongs to this user.
  if [ -w "$1" ]; then foreign=$(find "$1/" -maxdepth 1 -name '*.lock' ! -writable -print -quit); fi
  [ -z "$foreign" ] || {
    echo "Cannot write to $foreign, which belongs to $(stat -c %U "$foreign"). If you have run a command here as" \
      "root, make the folder yours again. As root, run: chown -R $(id -un) \"$1/\"." \
      "Otherwise, make your own copy of the game." >&2
    exit 1
  }
}
need_folder "$SOURCE/build"
need_folder "$BUILD"
export BUILD JOBS
CLANG=$(grep -om1 'clang++-[0-9]*' CMakePresets.json) # the only file that names its version
# Debian 14 and later don't have that version. Use their default there.
grep -qsE '^(1[23]|bookworm|trixie)' /etc/debian_version || CLANG=clang++

# Each BUILD folder that you choose gets its own loopback address, so that several games can run at the same time.
if [ -n "$own_build" ]; then
  sum=$(printf %s "$BUILD" | cksum | cut -d' ' -f1)
  TIDEWAKE_ADDRESS=127.$((1 + sum % 250)).$((sum / 250 % 250)).$((1 + sum / 62500 % 250))
else
  TIDEWAKE_ADDRESS=127.0.0.1
fi
export TIDEWAKE_ADDRESS
export TIDEWAKE_ASSETS=$BUILD/assets        # fonts, pictures and sounds, made at build time
export TIDEWAKE_GAMEDATA=$BUILD/gamedata    # the built-in game data
export TIDEWAKE_DATA=${TIDEWAKE_DATA:-$BUILD/saved} # what players and servers save

# Chooses the folder for saved games: usually in the home directory, because people delete build folders, and give
# copies of the game to friends. Older versions used the build folder: its saved games are moved, unless somebody is
# playing there.
open_home() {
  local former=$TIDEWAKE_DATA home=~/.local/share/tidewake
  # The flock command checks that the disk supports file locks. It also succeeds if another command holds this lock.
  if [ -z "$own_build$own_data" ] && [ -O . ] && [ -O ~ ] && mkdir -p "${home%/*}" && [ -w "${home%/*}" ] &&
    flock -nE 0 "${home%/*}" true; then
    # Don't move saved games if another copy of the game has some in the home directory, or if that is on another disk,
    # which may be deleted with its container.
    if has_won "$former" "$home" && [ ! -e "$home" ] && [ ! -L "$former" ] && [ -O "$former" ] && ! is_played "$former" &&
      [ "$(stat -c %d "$former")" = "$(stat -c %d "${home%/*}")" ]; then
      mv -T "$former" "$home" || true # another command may have moved it first
    fi
    has_won "$former" "$home" || TIDEWAKE_DATA=$home
  fi 2>/dev/null
  if [ "$TIDEWAKE_DATA" = "$former" ]; then
    echo "Your progress is saved in ${former#"$SOURCE"/}: do not delete that folder."
  else
    touch "$BUILD/at-home" || true # the disk may be full
    # Other users of this computer could lock any folder that they can open, and the game would not start.
    mkdir -pm 700 "$TIDEWAKE_DATA" || true
    chmod o= "$TIDEWAKE_DATA" 2>/dev/null || true # older versions created it with access for others
  fi
}

# True if the former folder contains saved games. They no longer count once this copy of the game has used the home
# directory: an older version may have created them since.
has_won() { # FORMER HOME
  [ -n "$(ls -d "$1"/{server,shared,at-*} 2>/dev/null)" ] && ! { [ -e "$BUILD/at-home" ] && [ -e "$2" ]; }
}

# True if a server uses this folder or has crashed there, or if a game uses it to play on somebody else's server.
is_played() { # FOLDER
  local game
  [ -z "$(ls "$1"/{,at-*/}{server,shared}/server.db-wal 2>/dev/null)" ] || return 0
  for game in "$1"/at-*; do
    [ ! -e "$game" ] || flock --nonblock "$game" true || return 0
  done
  return 1
}

# Uses a shared server instead of this computer's own. Each server has its own data folder, so that none learns the
# secrets with which the player signs in to another. Links may come from strangers, so other forms of host names are
# refused.
share_server() { # HOST
  local LC_ALL=C # in some languages, [a-z] leaves out a letter: i in Turkish, y in Latvian
  local host=${1,,}
  [[ $host =~ ^(10\.[0-9]+|192\.168|172\.(1[6-9]|2[0-9]|3[01]))(\.[0-9]+){2}$ ||
    $host =~ ^([a-z0-9-]+\.)+[a-z][a-z0-9-]+$ ]] ||
    { echo "\"$1\" is not a server name such as play.example.org, or a local address such as 192.168.1.5." >&2; exit 2; }
  export TIDEWAKE_ADDRESS=$host TIDEWAKE_WEB=https://$host TIDEWAKE_DATA=$TIDEWAKE_DATA/at-$host
  [[ $host = *[a-z]* ]] || TIDEWAKE_WEB=http://$host:8090 # there is no proxy: browsers connect to the server itself
  export TIDEWAKE_GAMEDATA=$TIDEWAKE_DATA/gamedata
  need_folder "$TIDEWAKE_DATA"
  mkdir -p "$TIDEWAKE_GAMEDATA"
  # The key that signs this server's game data. Every copy of the game can compute it, so it only reveals damage. The
  # server's certificate, if it has one, proves that the data comes from this server.
  printf %s "$host" | sha256sum | head -c 64 >"$TIDEWAKE_GAMEDATA/signing.key"
}

# Shows progress, given lines such as "Building 210 of 417". On a terminal, it updates a single line; elsewhere, it
# prints one line for each tenth. It prints all other lines unchanged, such as the output of a failed test.
progress() {
  local line word count total last=
  while IFS= read -r line; do
    if [[ ! $line =~ ^([[:alpha:]]+)\ ([0-9]+)\ of\ ([0-9]+)$ ]]; then
      if [ -t 1 ] && [ -n "$last" ]; then printf '\r\e[K'; fi
      printf '%s\n' "$line"
      last=
      continue
    fi
    word=${BASH_REMATCH[1]} count=${BASH_REMATCH[2]} total=${BASH_REMATCH[3]}
    if [ -t 1 ]; then printf '\r\e[K%s %s of %s' "$word" "$count" "$total"
    elif [ "$word$((count * 10 / total))" != "$last" ]; then echo "$word $count of $total"; fi
    last=$word$((count * 10 / total))
  done
  if [ -t 1 ] && [ -n "$last" ]; then echo; fi
}

# True if this user may run sudo, with or without a password. If root got a password when Debian was installed, other
# users may not.
may_sudo() {
  command -v sudo >/dev/null && [[ $(LC_ALL=C sudo -nv 2>&1) != *"may not run sudo"* ]]
}

# Runs a command as root. It gets no input, because apt-get could wait for the installation disc.
as_root() {
  if [ "$EUID" = 0 ]; then "$@" </dev/null
  elif may_sudo; then sudo "$@" </dev/null
  else
    {
      printf '\nEnter the password of root.\n' >/dev/tty
      su -c "${*@Q} </dev/null 2>&1" </dev/tty 2>/dev/tty
    } 2>/dev/null # without a terminal, this fails
  fi
}

# Runs a command that downloads something. If it fails, tries once more, because the network may be down for a moment.
twice() { "$@" || { sleep 10; "$@"; }; }

apt_counts() { # turns the English output of apt-get into lines for progress()
  local line waits= total=0 got unpacked ready
  while IFS= read -r line; do
    if [[ $line = "Waiting for cache lock"* && -z $waits ]]; then # apt-get repeats this line every second
      waits=1
      echo "Waiting until Debian has installed its updates"
    fi
    [[ ! $line =~ ^([0-9]+)\ upgraded,\ ([0-9]+)\ newly ]] ||
      total=$((BASH_REMATCH[1] + BASH_REMATCH[2])) got=0 unpacked=0 ready=0
    [ "$total" != 0 ] || continue # an interrupted installation is still being repaired
    case $line in
      Get:*) echo "Downloading $((++got)) of $total" ;;
      "Unpacking "*) echo "Unpacking $((++unpacked)) of $total" ;;
      "Setting up "*) echo "Installing $((++ready)) of $total" ;;
    esac
  done
}

# Writes preferences for apt. A library's headers must have the same version. So if the library comes from Debian's
# backports, as newer graphics drivers do, or from its updates, the headers must come from there, too, whatever apt
# prefers on this computer.
prefer_matching() {
  local release=$(grep -o '^\w*' /etc/debian_version) # such as 12, or forky before its release
  {
    cat /etc/apt/preferences 2>/dev/null || true
    dpkg-query -W -f='${Version} ${source:Package}\n' |
      sed -nE "s/.*(~bpo$release|deb${release}u).* (.*)/\nPackage: src:\2\nPin: version \/\1\/\nPin-Priority: 990/p"
  } >"$BUILD/preferences"
}

# Prints those packages of lists in tools/ that are missing. A line such as "a|b" stands for the first package that
# this Debian has.
missing_packages() { # LIST...
  local wanted names present
  mapfile -t wanted < <(grep -hvE '^(#|$)' "${@/#/tools/}" | sed "s/-VERSION/${CLANG#clang++}/")
  # One call for all packages, because each call reads the whole database of dpkg.
  present=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' ${wanted[*]//|/ } 2>/dev/null)" || true
  for names in "${wanted[@]}"; do
    if [ "$names" = nodejs ]; then # may have been installed without apt, or be too old
      printf '%s\n' v18.14 "$(node --version 2>/dev/null)" | sort -CV || echo "nodejs (>= 18.14)"
    elif [[ $present != *" installed:"@($names)" "* ]]; then
      echo "$names"
    fi
  done
}

# Installs the missing packages of a list.
install_packages() { # LIST REASON
  local missing log=$BUILD/install.log
  mapfile -t missing < <(missing_packages "$1")
  [ ${#missing[@]} -gt 0 ] || return 0
  # su asks for the password each time, so install everything at once.
  [ "$EUID" = 0 ] || may_sudo || mapfile -t missing < <(missing_packages packages-to-{build,run}.txt)
  prefer_matching
  echo "Installing ${#missing[@]} Debian packages $2: ${missing[*]}"
  {
    as_root bash "$SOURCE/tools/install-packages" "$BUILD/preferences" "${missing[@]}" ||
      [ -z "$(missing_packages "$1")" ] # apt-get also fails if only another package cannot be set up
  } 2>&1 | tee "$log" | apt_counts | progress ||
    {
      tail -n 20 "$log"
      echo "Cannot install the packages. The full log is in $log."
      # a service has no terminal
      (: </dev/tty) 2>/dev/null || echo "If this needs a password, run the same command once in a terminal."
      exit 1
    }
}

# Waits for other commands that hold this lock. Holds it until file descriptor 9 is closed.
lock() { # FILE WORK
  exec 9>"$1"
  chmod o= "$1" 2>/dev/null || true # keep other users from locking it, as in open_home
  flock -w 2 9 || { echo "Waiting for another command to finish $2"; flock 9; }
}

# Runs a command that installs something, after waiting for other such commands in this checkout.
alone() {
  (
    lock build/install.lock "installing packages"
    "$@"
  )
}

# Downloads the fonts with npm. Nothing else needs npm, and Debian's npm needs 350 other packages. So if npm isn't
# installed, unpack it with all of them into a temporary folder.
install_fonts() {
  cmp -s package-lock.json node_modules/.installed && return
  local npm folder=$SOURCE/build/npm
  npm=("$(dirname "$(command -v node)")/npm") # another one may need another version of Node.js
  if [ ! -x "${npm[0]}" ]; then
    mkdir -p "$folder/partial"
    prefer_matching
    get_npm() {
      apt-get install -qq -y --no-install-recommends --download-only \
        -o Debug::NoLocking=1 -o Dir::Cache::archives="$folder" -o Dir::Etc::Preferences="$BUILD/preferences" npm
    }
    get_npm || { as_root apt-get update -qq || true; get_npm; } # the package lists may be old
    printf '%s\0' "$folder"/*.deb | xargs -0 -P "$JOBS" -I{} dpkg-deb -x {} "$folder"
    ln -sfn . "$folder/usr/share/nodejs/node_modules" # so that its modules find each other outside /usr
    npm=(node "$folder/usr/share/nodejs/npm/bin/npm-cli.js")
  fi
  twice "${npm[@]}" ci --no-audit --no-fund || { echo "Cannot download the fonts from npm."; exit 1; }
  rm -rf "$folder"
  cp package-lock.json node_modules/.installed
}

# Deletes a build folder that has been moved or copied along with the checkout, because its files contain the old paths.
# Also deletes it if the compiler has been updated, because clang refuses headers that another version has precompiled.
forget_stale() { # FOLDER
  local made compiler
  made=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null) || true
  # Compare the compiler's time, which changes with each update, and its size, which depends on the type of processor.
  # clang --version would read 80 MB from the disk.
  compiler=$(stat -Lc '%Y %s' "$(command -v "$CLANG")")
  [[ $made -ef $1 && $compiler = "$(cat "$1/compiler" 2>/dev/null)" ]] || rm -rf "$1"
  mkdir -p "$1"
  echo "$compiler" >"$1/compiler"
}

# Makes fonts, pictures, sounds and music. The music takes longest, so it begins while the fonts are being downloaded.
draw() {
  lock "$BUILD/drawing.lock" "creating artwork" >/dev/null # a message would interrupt the compiler's progress
  exec >"$BUILD/drawing.log" 2>&1
  export SUDO_PROMPT=$'\n[sudo] password for %p:\n' # on lines of its own, which progress() doesn't overwrite
  alone install_packages packages-to-run.txt "to create the artwork and music, and to run the game"
  local tools=$BUILD/drawing
  forget_stale "$tools"
  node assets/build.mjs "$tools" "$TIDEWAKE_ASSETS" sounds &
  alone install_fonts
  [ -f "$tools/build.ninja" ] ||
    cmake --fresh -S assets -B "$tools" -G Ninja -DCMAKE_CXX_COMPILER="$CLANG" -DCMAKE_BUILD_TYPE=Release
  cmake --build "$tools"
  node assets/build.mjs "$tools" "$TIDEWAKE_ASSETS" fonts pictures
  wait $!
}

# Compiles, and shows the compiler's output only if it fails. The compiler has a low priority, because draw() has fewer
# threads and would otherwise finish last. Allocating memory in large pieces saves a fifth of the compile time. So does
# CCACHE_DEPEND, with which ccache gets the list of headers from the compiler instead of preprocessing each source.
compile() { # FOLDER TARGET...
  local folder=$1 log=$1.log memory=glibc.malloc.hugetlb=1:glibc.malloc.top_pad=134217728
  shift
  CCACHE_DEPEND=1 GLIBC_TUNABLES=$memory nice cmake --build "$folder" -j "$JOBS" --target "$@" 2>&1 | tee "$log" |
    sed -nu 's|^\[\([1-9][0-9]*\)/\([0-9]*\)\].*|Building \1 of \2|p' | progress ||
    { grep -vE '^\[[0-9]+/[0-9]+\] (Building|Linking)' "$log" | head -n 80; exit 1; }
}

# Builds everything that a command needs. Pictures and sounds are made while the compiler works.
build() { # PRESET TARGET...
  local folder=$BUILD/$1 preset=$1
  shift
  alone install_packages packages-to-build.txt "to build the game"
  lock "$folder.lock" building
  # If the clock was ahead when the game was downloaded, its files have future dates, and ninja fails.
  find . \( -path ./build -o -path ./.git -o -path ./node_modules \) -prune -o -newermt now -exec touch {} + || true
  draw &
  local drawing=$!
  trap "kill $drawing 2>/dev/null" EXIT
  forget_stale "$folder"
  if [ ! -f "$folder/build.ninja" ]; then
    echo "Configuring the build ($preset)"
    cmake --fresh --preset "$preset" -B "$folder" -DCMAKE_CXX_COMPILER="$CLANG" >"$folder.log" 2>&1 || {
      cat "$folder.log"
      # CMake cannot set the permissions of files on the drives of Windows in WSL, and on most USB sticks.
      ! grep -q "Operation not permitted" "$folder.log" ||
        echo "The game cannot be built on this disk. Copy it to your home directory, and start it there:" \
          "cp -r \"$SOURCE\" ~"
      exit 1
    }
  fi
  compile "$folder" gamedata-build "$@"
  if kill -0 "$drawing" 2>/dev/null; then echo "Creating artwork and music"; fi
  wait "$drawing" || { grep -v 'no work to do' "$BUILD/drawing.log"; exit 1; }
  trap - EXIT
  "$folder/tools/gamedata-build" data "$TIDEWAKE_GAMEDATA"
  git rev-list --count HEAD >"$TIDEWAKE_GAMEDATA/BuildNumber" 2>/dev/null || true # a copy without Git history has no build number
  exec 9>&-
}
