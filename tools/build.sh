# Shared by ./play and ./test: install what is missing, build what changed. Everything it says goes to stderr,
# and only when there is something to say. Whoever needs the tests' programs too sets with_tests.

top=$(cd "$(dirname "$(readlink -f "$0")")" && pwd -P)

install_missing() {
    missing=
    for package in $(cat "$top/tools/packages" ${with_tests:+"$top/tools/packages.test"}); do
        [ -e "/usr/share/doc/$package" ] || dpkg -s "$package" >/dev/null 2>&1 || missing="$missing $package"
    done
    [ -z "$missing" ] && return 0
    echo "installing:$missing" >&2
    root=
    [ "$(id -u)" = 0 ] || root=sudo
    log_to "$top/build" install
    { $root apt-get update -q && $root env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -q --no-install-recommends $missing; } >"$log" 2>&1 ||
        { tail -n 20 "$log" >&2; echo "could not install:$missing" >&2; exit 1; }
}

# log_to FOLDER NAME: sets $log to a file there, or to a temporary one where the folder can't be written.
log_to() {
    log=$1/$2.log
    { mkdir -p "$1" && touch "$log"; } 2>/dev/null || log=$(mktemp)
}

# build FOLDER [cmake options] -- [targets]
build() {
    folder=$top/build/$1
    shift
    options=
    while [ $# -gt 0 ] && [ "$1" != -- ]; do options="$options $1"; shift; done
    [ $# -gt 0 ] && shift
    configured || configure $options
    ninja -C "$folder" -n "$@" 2>/dev/null | grep -q "no work to do" && return 0
    if [ -t 2 ]; then # whoever looks on sees it go on
        ninja -C "$folder" "$@" >&2 || exit 1
    else
        log_to "$folder" build
        ninja -C "$folder" "$@" >"$log" 2>&1 || { tail -n 60 "$log" >&2; exit 1; }
    fi
}

# A build belongs to the place where it was made, and the whole folder may have been moved or copied since. One
# that ./play has made has no tests.
configured() {
    [ -e "$folder/build.ninja" ] && { [ -z "$with_tests" ] || [ -e "$folder/tests" ]; } &&
        grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$top" "$folder/CMakeCache.txt"
}

configure() {
    if [ -z "$with_tests" ]; then
        set -- "$@" -DPLAY_ONLY=ON
        cores=$(nproc)
        one_core=25 # minutes
        echo "The first time, the game is built here and its disc is made, with films, voices and music. On $cores" \
            "cores that takes about $(((one_core + cores - 1) / cores)) minutes." >&2
    fi
    log_to "$folder" configure
    cmake --fresh -S "$top" -B "$folder" -G Ninja "$@" >"$log" 2>&1 || { cat "$log" >&2; exit 1; }
}

# The compiler notes each warning beside its object file, so one that stands is found again without a rebuild.
fail_on_warnings() {
    find "$top/build/play" -name '*.o.warnings' -size +0 -exec cat {} + | grep . >&2 || return 0
    echo "the build has warnings" >&2
    exit 1
}
