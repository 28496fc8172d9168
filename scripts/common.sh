# Shared by ./play, ./test and ./bench: installs what the build needs, and builds.

say() { printf '%s\n' "$*" >&2; }
fail() { say "$*"; exit 1; }
set -o pipefail
trap 'say; exit 130' INT

# follow LOG PATTERN: writes its input into a file. On a terminal, it also shows the latest part that matches,
# in one line.
follow() {
    local line
    while IFS= read -r line; do
        printf '%s\n' "$line"
        [ ! -t 2 ] || [[ ! $line =~ $2 ]] || printf '\r\e[K%s' "${BASH_REMATCH[0]}" >&2
    done >"$1"
    [ ! -t 2 ] || printf '\r\e[K' >&2
}

# install_packages LIST...
# Each line of a list is a dependency as Debian's own packages write them, so that one list fits several
# releases. A machine that has everything needs neither root nor a network.
install_packages() {
    command -v apt-get >/dev/null || fail "This needs a Debian system: apt-get is missing."
    local wanted plan as_root=() log="$root/build/install.log"
    wanted=$(cd "$root/scripts" && cat "$@" | paste -sd,)
    # Whatever else is installed stays.
    local install=(apt-get satisfy --no-install-recommends --no-remove "$wanted")
    # It also fails when something else on this machine lacks a dependency, which need not trouble us.
    plan=$(LC_ALL=C "${install[@]}" --simulate 2>&1) || true
    ! grep -q '^0 upgraded, 0 newly installed' <<<"$plan" || return 0

    say "Installing packages …"
    if [ "$(id -u)" != 0 ]; then
        { command -v sudo >/dev/null && sudo true; } ||
            fail "Without sudo only root can do that: ${install[*]:0:4} \"$wanted\""
        as_root=(sudo)
    fi
    { "${as_root[@]}" apt-get update -q &&
      "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive LC_ALL=C "${install[@]}" -yq; } \
        2>&1 | follow "$log" '^(Get:|Setting up )[^ ]+( [^ ]+)*' || {
        say "The packages could not be installed; the whole story is in build/install.log. These are the causes:"
        fail "$(grep -a -m 6 -A 1 -E '^E: |^W: Failed to fetch|REMOVED|(Depends|Conflicts): ' "$log" || tail -n 5 "$log")"
    }
}

# at_once MB: how many programs that take so much memory each can run at once.
at_once() {
    local cores free allowed=max
    cores=$(nproc) free=$(awk '/^MemAvailable:/ { print int($2 / 1024) }' /proc/meminfo)
    # A container may take less than its machine has.
    [ ! -r /sys/fs/cgroup/memory.max ] || read -r allowed </sys/fs/cgroup/memory.max
    [ "$allowed" = max ] || ((allowed >> 20 > free)) || free=$((allowed >> 20))
    echo $((free < $1 ? 1 : free / $1 < cores ? free / $1 : cores))
}

# build PRESET TARGET...
# Waits for another build in the same folder, since two at once would read files that the other has half
# written.
build() {
    { flock -n 9 || { say "Another build is on; waiting …"; flock 9; }; build_alone "$@" 9>&-; } 9>"$root/build/$1.lock"
}

build_alone() {
    local preset=$1 log="$root/build/$1.log" fresh=(); shift
    # CMake can't go on in a folder that was moved or copied. What was compiled comes back from ccache.
    grep -qsFx "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "build/$preset/CMakeCache.txt" || fresh=(--fresh)
    export CCACHE_BASEDIR="$root" CCACHE_NOHASHDIR=1
    # In a container one may be nobody, without a home where ccache could keep its files.
    [ -w "${HOME:-}" ] || local -x HOME="$root/build"
    # Other collections, such as Anaconda, bring tools that don't fit Debian's libraries.
    export PATH="/usr/bin:$PATH"
    # What a compiler takes for some forty files as one.
    local each=1200 parallel cause
    [ "$preset" != checked ] || each=1600
    parallel=${CMAKE_BUILD_PARALLEL_LEVEL:-$(at_once $each)}
    say "Building ($preset) …"
    { cmake --preset "$preset" "${fresh[@]}" &&
      cmake --build "build/$preset" --parallel "$parallel" --target "$@"; } \
        2>&1 | follow "$log" '^\[[0-9]+/[0-9]+\]' || {
        cause=$(causes "$log")
        say "The build failed; the whole story is in build/$preset.log. It began with this:"
        fail "${cause:-$(tail "$log")}"
    }
    grep -a '^warning: ' "$log" >&2 || true
}

# causes LOG: what the first failed steps of a build said, without their commands, which are long.
causes() {
    awk '/^\[[0-9]+\/[0-9]+\]/ { on = 0 }
         /^FAILED: / { on = 1; getline; next }
         /^CMake Error|^ninja: / { on = 1 }
         on && ++lines <= 40' "$1"
}

root=$(cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.." && pwd)
# Neither CMake nor ccache can be told that these belong to a name.
unfit='[]["#$*;<>?\|]'
[[ ! $root =~ $unfit ]] || fail "Nothing can be built in a folder with one of [ ] \" # \$ * ; < > ? \\ | in its name: $root"
cd "$root" && mkdir -p build && [ -w build ] || fail "This folder can't be written: $root/build"
[ -z "$(find build -user root ! -writable -print -quit)" ] ||
    fail "Root has built here, too, and left files that can't be written. Delete this folder as root: $root/build"
