# Shared by ./play and ./test: install what is missing, build what changed. Everything it says goes to stderr,
# and only when there is something to say.

top=$(cd "$(dirname "$0")" && pwd)

install_missing() {
    missing=
    for package in $(cat "$top/tools/packages"); do
        [ -e "/usr/share/doc/$package" ] || dpkg -s "$package" >/dev/null 2>&1 || missing="$missing $package"
    done
    [ -z "$missing" ] && return 0
    echo "installing:$missing" >&2
    root=
    [ "$(id -u)" = 0 ] || root=sudo
    mkdir -p "$top/build"
    { $root apt-get update -q && $root env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -q --no-install-recommends $missing; } >"$top/build/install.log" 2>&1 ||
        { tail -n 20 "$top/build/install.log" >&2; echo "could not install:$missing" >&2; exit 1; }
}

# build FOLDER [cmake options] -- [targets]
build() {
    folder=$top/build/$1
    shift
    options=
    while [ $# -gt 0 ] && [ "$1" != -- ]; do options="$options $1"; shift; done
    [ $# -gt 0 ] && shift
    mkdir -p "$folder"
    if [ ! -e "$folder/build.ninja" ]; then
        cmake -S "$top" -B "$folder" -G Ninja $options >"$folder/configure.log" 2>&1 ||
            { cat "$folder/configure.log" >&2; exit 1; }
    fi
    if [ ! -t 2 ]; then
        ninja -C "$folder" "$@" >"$folder/build.log" 2>&1 || { tail -n 60 "$folder/build.log" >&2; exit 1; }
    elif ! ninja -C "$folder" -n "$@" | grep -q "no work to do"; then # whoever looks on sees it go on
        ninja -C "$folder" "$@" >&2 || exit 1
    fi
}

# The compiler notes each warning beside its object file, so one that stands is found again without a rebuild.
fail_on_warnings() {
    find "$top/build/play" -name '*.o.warnings' -size +0 -exec cat {} + | grep . >&2 || return 0
    echo "the build has warnings" >&2
    exit 1
}
