# What ./play, ./test and ./bench share. Each begins with:  . "$(dirname "$0")/tools/setup.sh"
set -euo pipefail
project=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

fail() {
    echo "$*" >&2
    exit 1
}

# Installs those of tools/packages.txt that this machine lacks. Other systems than Debian bring their own.
install_packages() {
    command -v dpkg-query apt-get >/dev/null || return 0
    local missing
    missing=$(comm -23 <(sort "$project/tools/packages.txt") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort))
    [ -n "$missing" ] || return 0

    echo "Installing with apt:" $missing
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Only root can install packages. Run as root: apt-get install" $missing
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get -q update
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q install -y --no-install-recommends $missing
}

# build PRESET TARGET...: into build/PRESET.
build() (
    cd "$project"
    preset=$1
    shift
    install_packages
    # Afterwards ninja itself sees what has changed.
    [ "build/$preset/build.ninja" -nt CMakePresets.json ] || cmake --preset "$preset"
    cmake --build --preset "$preset" --target "$@"
)
