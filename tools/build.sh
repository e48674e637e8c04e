# Shared by ./play and ./test: install what is missing, build what changed. Everything it says goes to stderr,
# and only when there is something to say. Whoever needs the tests' programs too sets with_tests.

top=$(cd "$(dirname "$(readlink -f "$0")")" && pwd -P)

# Neither cmake nor ninja can cope with these in a path.
case $top in
*[\#\;\"\<\>\|\\]*)
    printf '%s\n' "the game can't be built in a folder with one of # ; \" < > | \\ in its path: $top" >&2
    exit 1
    ;;
esac

# quietly COMMAND...: shows the end of what it says, if it fails. No file holds it, since the disk may be full.
quietly() {
    said=$("$@" 2>&1) || { echo "$said" | tail -n 60 >&2; return 1; }
}

# wait_turn WHAT: only one start at a time does WHAT with the folder that is open as 9. The next one says that it
# waits. It goes on at once where the disk has no locks.
wait_turn() {
    flock -n 9 || [ $? != 1 ] && return 0
    echo "another ./play or ./test is $1; this one waits for it" >&2
    flock 9
}

nothing_missing() {
    missing=
    for package in $(cat "$top/tools/packages" ${with_tests:+"$top/tools/packages.test"}); do
        [ -e "/usr/share/doc/$package" ] || dpkg -s "$package" >/dev/null 2>&1 || missing="$missing $package"
    done
    [ -z "$missing" ]
}

install_missing() {
    nothing_missing && return 0
    {
        wait_turn "installing packages"
        nothing_missing || run_apt 9<&- || {
            echo "could not install what is missing. An administrator can: apt-get install$missing" >&2
            exit 1
        }
    } 9</ # one on the whole machine
}

run_apt() {
    root=
    [ "$(id -u)" = 0 ] || root=sudo
    [ -z "$root" ] || command -v sudo >/dev/null || return 1
    echo "installing:$missing" >&2
    quietly $root apt-get update -q && quietly $root env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -q --no-install-recommends $missing
}

# build FOLDER [cmake options] -- [targets]
build() {
    folder=$top/build/$1
    shift
    options=
    while [ $# -gt 0 ] && [ "$1" != -- ]; do options="$options $1"; shift; done
    [ $# -gt 0 ] && shift
    up_to_date "$@" && return 0
    mkdir -p "$folder" || exit 1
    {
        wait_turn "building"
        configured || configure $options
        up_to_date "$@" || run_ninja "$@" || give_up
    } 9<"$folder"
}

up_to_date() {
    configured && ninja -C "$folder" -n "$@" 2>/dev/null | grep -q "no work to do"
}

run_ninja() {
    if [ -t 2 ]; then # whoever looks on sees it go on
        ninja -C "$folder" "$@" >&2
    else
        quietly ninja -C "$folder" "$@"
    fi
}

# For want of room, compilers fail in many words, and cmake in none.
give_up() {
    df -Pk "$folder" "${TMPDIR:-/tmp}" |
        awk 'NR > 1 && $4 < 100000 { print "the disk is full: " $6 " has only " $4 " KB left" }' | uniq >&2
    exit 1
}

# A build belongs to the place where it was made, and the whole folder may have been moved or copied since. One
# that ./play has made has no tests.
configured() {
    [ -e "$folder/build.ninja" ] &&
        { [ -z "$with_tests" ] || ! grep -qsxF PLAY_ONLY:BOOL=ON "$folder/CMakeCache.txt"; } &&
        grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$top" "$folder/CMakeCache.txt"
}

configure() {
    if [ -z "$with_tests" ]; then
        set -- "$@" -DPLAY_ONLY=ON
        cores=$(nproc)
        one_core=25 # minutes
        echo "The first time, the game is built here and its disc is made, with films, voices and music. On $cores" \
            "cores that takes about $(((one_core + cores - 1) / cores)) minutes." >&2
    fi
    quietly cmake --fresh -S "$top" -B "$folder" -G Ninja "$@" || give_up
}

# The compiler notes each warning beside its object file, so one that stands is found again without a rebuild.
fail_on_warnings() {
    find "$top/build/play" -name '*.o.warnings' -size +0 -exec cat {} + | grep . >&2 || return 0
    echo "the build has warnings" >&2
    exit 1
}
