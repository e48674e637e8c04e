#!/bin/sh
# ./play in a tree of its own, with stand-ins for the tools that it calls: two started at once, and machines on
# which something is missing.
source=$(cd "$(dirname "$0")/../.." && pwd)
tree=$(mktemp -d) || exit 1
trap 'rm -rf "$tree"' EXIT
mkdir -p "$tree/tools" "$tree/commands"
cp "$source/play" "$tree"
cp "$source/tools/build.sh" "$tree/tools"
: >"$tree/tools/packages"
cd "$tree" || exit 1
export PATH="$tree/commands:$PATH"

# stand_in NAME: its script comes from the standard input.
stand_in() {
    { echo '#!/bin/sh'; cat; } >"commands/$1"
    chmod +x "commands/$1"
}
fail() {
    echo "$1" >&2
    tail -n 100 first second >&2
    exit 1
}
says() { grep -qF "$2" "$1" || fail "$1 doesn't say: $2"; }

stand_in cmake <<END
touch build/play/build.ninja
echo CMAKE_HOME_DIRECTORY:INTERNAL=$tree >build/play/CMakeCache.txt
END

# The build goes on until the other start waits for it.
stand_in ninja <<END
case "\$*" in *" -n "*) [ -e made ] && echo "ninja: no work to do."; exit; esac
echo built >>builds
for i in \$(seq 1000); do grep -qs "waits for it" first second && break; sleep 0.02; done
mkdir -p build/play/bin
echo 'echo plays' >build/play/bin/play
chmod +x build/play/bin/play
touch made
END
./play >first 2>&1 &
./play >second 2>&1 &
wait
says first plays
says second plays
[ "$(cat first second | grep -c "another ./play or ./test is building; this one waits for it")" = 1 ] ||
    fail "not just one of them waits"
[ "$(cat builds)" = built ] || fail "both have built"

# A folder's name may keep it from being built there.
for folder in 'number #1' 'a;b' 'say "play"' 'a<b' 'a\b'; do
    mkdir "$folder"
    cp -r play tools "$folder"
    "$folder/play" >first 2>&1 && fail "it builds in $folder"
    says first "in its path: $tree/$folder"
    [ "$(wc -l <first)" = 1 ] || fail "it says more than that"
done

# What a failed build says is shown, and not by way of a file.
rm made
stand_in ninja <<END
echo "No space left on device"
exit 1
END
./play >first 2>&1 && fail "it plays what couldn't be built"
says first "No space left on device"

# Whoever may not install packages learns what an administrator has to install.
echo "cmake no-such-package" >tools/packages
stand_in id <<END
echo 1000
END
stand_in sudo <<END
echo "the player is not in the sudoers file" >&2
exit 1
END
./play >first 2>&1 && fail "it plays without its packages"
says first "the player is not in the sudoers file"
says first "An administrator can: apt-get install no-such-package"
