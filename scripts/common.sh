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
# Only what is missing is installed, so that a machine that has everything needs neither root nor a network.
install_packages() {
    local missing=() name
    while read -r name; do
        [ -z "$name" ] || dpkg-query -W -f='${Status}' "$name" 2>/dev/null | grep -q 'ok installed' || missing+=("$name")
    done < <(cd "$root/scripts" && cat "$@")
    [ ${#missing[@]} -gt 0 ] || return 0

    command -v apt-get >/dev/null || fail "This needs a Debian system: apt-get is missing, and so are: ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "These packages are missing, and without sudo only root can install them: ${missing[*]}"
        as_root=(sudo)
    fi
    say "Installing ${#missing[@]} packages …"
    local log="$root/build/install.log"
    { "${as_root[@]}" apt-get update -q &&
      "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends "${missing[@]}"; } \
        2>&1 | follow "$log" '^(Get:|Setting up )[^ ]+( [^ ]+)*' || { tail -n 5 "$log" >&2; fail "The packages could not be installed; the whole story is in build/install.log."; }
}

# build PRESET TARGET...
# Waits for another build in the same folder, since two at once would read files that the other has half
# written.
build() {
    { flock -n 9 || { say "Another build is on; waiting …"; flock 9; }; build_alone "$@" 9>&-; } 9>"$root/build/$1.lock"
}

build_alone() {
    local preset=$1 log="$root/build/$1.log"; shift
    export CCACHE_BASEDIR="$root" CCACHE_NOHASHDIR=1
    say "Building ($preset) …"
    { cmake --preset "$preset" && cmake --build "$root/build/$preset" --target "$@"; } 2>&1 | follow "$log" '^\[[0-9]+/[0-9]+\]' || {
        grep -a -E -A 8 'error|FAILED|Error' "$log" | head -n 60 >&2
        fail "The build failed; the whole story is in build/$preset.log."
    }
    grep -a '^warning: ' "$log" >&2 || true
}

root=$(cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.." && pwd)
cd "$root" && mkdir -p build || fail "This folder can't be written: $root"
