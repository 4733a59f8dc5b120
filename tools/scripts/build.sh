# Included first by ./play, ./test and the tools: has the functions that build what they run.
[ "$BASH_VERSION" ] || exec bash "$0" "$@" # if started by "sh play"
set -euo pipefail
project=${BASH_SOURCE%/tools/*}

# The folder's owner couldn't change files that root has built. So if the owner has started this with sudo or su, it goes on
# under his own account: one of its parent processes is his. If none is, as for root in a container, it goes on as root.
owner=$(stat -c %u "$project") above=$$
while [[ $EUID = 0 && $owner != 0 && -e /proc/$above ]]; do
    if [ "$(awk '/^Uid/ { print $2 }' "/proc/$above/status")" = "$owner" ] && group=$(id -g "$owner" 2>/dev/null); then
        "$project/packages" >&2
        # The owner's environment, overridden by the present one, except for root's name and folders.
        mapfile -td '' his < <(cat "/proc/$above/environ" <(env -0) 2>/dev/null |
            grep -zP '^\w+=(?!/?root(/|$)|.*/user/0(/|$))')
        exec setpriv --reuid="$owner" --regid="$group" --init-groups env -i "${his[@]}" bash "$0" "$@"
    fi
    above=$(awk '/^PPid/ { print $2 }' "/proc/$above/status")
done
if [ $EUID != 0 ] && [ "$(find "$project/build" -user root ! -writable -print -quit 2>/dev/null)" ]; then
    # Only root can delete root's build, but the folder's owner can rename it.
    if ! mv -T --backup=t "$project/build" "$project/build-old" 2>/dev/null; then
        echo "Root has built here, and $project belongs to $(stat -c %U "$project"), so only root can build here."
        exit 1
    fi
    echo "Root has built here, so all is built anew. The old build is in build-old, which only root can delete."
fi >&2

# The folder with the player's restaurant.
export HOME=${HOME:-~}
own=$(realpath -m -- "${GAME_DATA:-${XDG_DATA_HOME:-$HOME/.local/share}/kkorimaeul}")
# Without a writable home folder, as in a container, the compiler's cache is kept in the build folder.
[ -w "$HOME" ] || export CCACHE_DIR="${CCACHE_DIR:-$project/build/ccache}"

# configure FOLDER CMAKE-OPTIONS…: configures a build folder, unless that is done already. It starts afresh if the checkout
# was moved or copied, or if the last configuration no longer works, as after an upgrade of the system. No other process
# can build there until file descriptor 9 is closed.
configure() {
    mkdir -p "$1"
    exec 9<"$1"
    if ! flock -w 1 9; then
        [ "${waited:-}" ] || echo "Waiting for another build in this folder to end"
        waited=yes
        flock 9
    fi
    (
        trap exit INT # otherwise Ctrl-C would count as a failure
        grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt" &&
            ninja -C "$1" build.ninja >/dev/null 2>&1 && exit
        echo "A whole build takes some minutes."
        cmake --fresh -G Ninja -S . -B "$@" >/dev/null
    )
}

# Builds the given targets for ./play. Shows the progress and any errors, and nothing if there is nothing to do.
build() {
    configure build/play -DCMAKE_BUILD_TYPE=Release -DBUILD_TESTS=OFF
    NINJA_STATUS='step %f %t ' ninja -C build/play "$@" 2>&1 | {
        trap '' INT # Ctrl-C ends ninja, and that ends this loop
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
