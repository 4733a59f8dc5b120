# For ./play, ./test and the tools, which begin with it: builds what they run, in the project's folder.
[ "$BASH_VERSION" ] || exec bash "$0" "$@" # as of "sh play"
set -euo pipefail
project=${BASH_SOURCE%/tools/*}

# What root builds is in the way of the folder's owner. Who has only become root for this, as with sudo or su, goes on as
# himself: a process above this one is his. Who is root for good, as in a container, minds nobody's account.
owner=$(stat -c %u "$project") above=$$
while [[ $EUID = 0 && $owner != 0 && -e /proc/$above ]]; do
    if [ "$(awk '/^Uid/ { print $2 }' "/proc/$above/status")" = "$owner" ] && group=$(id -g "$owner" 2>/dev/null); then
        "$project/packages" >&2
        # His environment, then this one, but for root's name and folders.
        mapfile -td '' his < <(cat "/proc/$above/environ" <(env -0) 2>/dev/null |
            grep -zP '^\w+=(?!/?root(/|$)|.*/user/0(/|$))')
        exec setpriv --reuid="$owner" --regid="$group" --init-groups env -i "${his[@]}" bash "$0" "$@"
    fi
    above=$(awk '/^PPid/ { print $2 }' "/proc/$above/status")
done
if [ $EUID != 0 ] && [ "$(find "$project/build" -user root ! -writable -print -quit 2>/dev/null)" ]; then
    # Only root can delete that, but the folder's owner can rename it.
    if ! mv -T --backup=t "$project/build" "$project/build-old" 2>/dev/null; then
        echo "Root has built here, and $project belongs to $(stat -c %U "$project"), so only root can build here."
        exit 1
    fi
    echo "Root has built here, so all is built anew. The old build is in build-old, which only root can delete."
fi >&2

# Where the restaurant of whoever starts this lies.
export HOME=${HOME:-~}
own=$(realpath -m -- "${GAME_DATA:-${XDG_DATA_HOME:-$HOME/.local/share}/kkorimaeul}")
# Who has no home to write in, as in a container, keeps beside the build what was compiled.
[ -w "$HOME" ] || export CCACHE_DIR="${CCACHE_DIR:-$project/build/ccache}"

# configure FOLDER CMAKE-OPTIONS…, unless that is done. It begins anew where a checkout was moved or copied to, and when
# the last configuration fails, as after an upgrade of the system. Nobody else builds there until 9 is closed.
configure() {
    mkdir -p "$1"
    exec 9<"$1"
    if ! flock -w 1 9; then
        [ "${waited:-}" ] || echo "Waiting for another build in this folder to end"
        waited=yes
        flock 9
    fi
    (
        trap exit INT # or Ctrl-C would pass for a failure
        grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt" &&
            ninja -C "$1" build.ninja >/dev/null 2>&1 && exit
        echo "A whole build takes some minutes."
        cmake --fresh -G Ninja -S . -B "$@" >/dev/null
    )
}

# Shows how far it has come and what goes wrong, and nothing when there is nothing to do.
build() {
    configure build/play -DCMAKE_BUILD_TYPE=Release -DBUILD_TESTS=OFF
    NINJA_STATUS='step %f %t ' ninja -C build/play "$@" 2>&1 | {
        trap '' INT # it ends ninja, and thereby this
        shown=0 end=
        while IFS= read -r line; do
            if [[ $line =~ ^step\ ([0-9]+)\ ([0-9]+) ]]; then
                percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
                ((BASH_REMATCH[2] > 2 && percent != shown)) || continue
                if [ -t 1 ]; then
                    printf '\rBuilding: %3d%%' $percent
                    end=$'\n'
                elif ((percent / 10 != shown / 10)); then
                    echo "Building: $percent%"
                fi
                shown=$percent
            elif [[ ! $line =~ ^ninja:\ (Entering|no\ work)|\ 0\ faulty$ ]]; then
                echo "$end$line"
                end=
            fi
        done
        printf %s "$end"
    }
    exec 9<&-
}
