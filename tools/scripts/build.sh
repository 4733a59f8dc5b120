# For ./play, ./test and the tools, which begin with it: builds what they run, in the project's folder.
[ "$BASH_VERSION" ] || exec bash "$0" "$@" # as of "sh play"
set -euo pipefail
project=${BASH_SOURCE%/tools/*}

# Where the restaurant of whoever starts this lies.
own=$(realpath -m -- "${GAME_DATA:-${XDG_DATA_HOME:-$(echo ~)/.local/share}/kkorimaeul}")

# What root builds is in the way of the folder's owner. In CI there is none to mind, nor where he has no account.
owner=$(stat -c %U "$project")
if [[ $EUID = 0 && $owner != @(root|UNKNOWN) && ! ${CI:-} ]]; then
    echo "Please start this as $owner, without sudo or su, or $owner can't build here any more."
    if [ "$(find "$own" -user root -print -quit 2>/dev/null)" ]; then
        from=$(printf %q "$own") data="~$owner/.local/share"
        give="chown -R $owner: $from"
        # Root's own home is closed to others, so it moves.
        [[ $own != ~root/* ]] || give+=" && su $owner -c \"mkdir -p $data\" && mv -T --backup=t $from $data/kkorimaeul"
        echo "The restaurant that was opened as root lies in $own."
        echo "With the game closed, this gives it to $owner, and keeps one that is there by now:"
        echo "$([ "${SUDO_UID:-}" ] && echo sudo bash || echo su) -c ${give@Q}"
    fi
    exit 1
elif [ "$(find "$project/build" -user root ! -writable -print -quit 2>/dev/null)" ]; then
    # Only root can delete that, but the folder's owner can rename it.
    if ! mv -T --backup=t "$project/build" "$project/build-old" 2>/dev/null; then
        echo "Root has built here, and $project belongs to $owner, so only root can build here."
        exit 1
    fi
    echo "Root has built here, so all is built anew. The old build is in build-old, which only root can delete."
fi >&2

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
        shown=0
        while IFS= read -r line; do
            if [[ $line =~ ^step\ ([0-9]+)\ ([0-9]+) ]]; then
                percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
                ((BASH_REMATCH[2] > 2 && percent != shown)) || continue
                if [ -t 1 ]; then
                    printf '\rBuilding: %3d%%' $percent
                    ((percent < 100)) || echo
                elif ((percent / 10 != shown / 10)); then
                    echo "Building: $percent%"
                fi
                shown=$percent
            elif [[ ! $line =~ ^ninja:\ (Entering|no\ work)|\ 0\ faulty$ ]]; then
                echo "$line"
            fi
        done
    }
    exec 9<&-
}
