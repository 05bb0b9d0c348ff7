# What ./play, ./test and ./bench share. Each begins with:  . "$(dirname "$0")/tools/setup.sh"
set -euo pipefail
project=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

fail() {
    echo "$*" >&2
    exit 1
}

# Reads names of packages and prints the version of clang to use: 19, or else the newest.
choose_clang() {
    local versions
    versions=$(sed -nE 's/^clang-(19|[2-9][0-9])$/\1/p' | sort -n)
    grep -x 19 <<<"$versions" || tail -n 1 <<<"$versions"
}

# Prints which packages this machine lacks, of tools/packages.txt and of those named here. An installed clang stays, also
# when apt has a newer one, with which everything would be built anew.
list_missing() {
    local installed clang
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort)
    clang=$(choose_clang <<<"$installed")
    clang=${clang:-$(apt-cache pkgnames clang- | choose_clang)}
    printf '%s\n' $(sed "s/-19/-${clang:-19}/" "$project/tools/packages.txt") "$@" | sort |
        comm -23 - <(echo "$installed")
}

# install_packages [PACKAGE...]: installs what is missing. Other systems than Debian bring their own.
install_packages() {
    command -v dpkg-query >/dev/null && command -v apt-get >/dev/null || return 0
    local missing as_root=()
    missing=$(list_missing "$@")
    [ -n "$missing" ] || return 0

    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Only root can install packages. Run as root: apt-get install" $missing
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get -q update
    missing=$(list_missing "$@")  # Before the update, apt may not know which clang it has.
    echo "Installing with apt:" $missing
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends $missing
}

# install_tool TOOL: for clang-format-19 and clang-tidy-19, whose other versions have other rules.
install_tool() {
    command -v "$1" >/dev/null || install_packages "$1" || true
    command -v "$1" >/dev/null || fail "$0 needs $1, which this system lacks. Other versions have other rules."
}

# build PRESET TARGET...: into build/PRESET.
build() (
    cd "$project"
    preset=$1
    shift
    install_packages
    # Afterwards ninja itself sees what has changed, unless an upgrade of the system took the compiler away.
    compiler=$(sed -n 's/^CMAKE_CXX_COMPILER:[A-Z]*=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
    if [ ! -x "$compiler" ]; then
        cmake --fresh --preset "$preset"
    elif [ ! "build/$preset/build.ninja" -nt CMakePresets.json ]; then
        cmake --preset "$preset"
    fi
    cmake --build --preset "$preset" --target "$@"
)
