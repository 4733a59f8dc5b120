# For ./play, ./test and the tools, which begin with it: builds what they run, in the project's folder.
[ "$BASH_VERSION" ] || exec bash "$0" "$@" # as of "sh play"
set -euo pipefail
project=${BASH_SOURCE%/tools/*}

if [ "${SUDO_UID:-0}" != 0 ] && [ ! -O "$project" ]; then
    echo "Please start this without sudo, or $SUDO_USER can't build here any more." >&2
    exit 1
fi

# configure FOLDER CMAKE-OPTIONS…, unless that is done. It begins anew where a checkout was moved or copied to, and when
# the last configuration fails, as after an upgrade of the system.
configure() {
    mkdir -p "$1"
    (
        trap exit INT # or Ctrl-C would pass for a failure
        flock 9
        grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt" &&
            ninja -C "$1" build.ninja >/dev/null 2>&1 && exit
        echo "A whole build takes some minutes."
        cmake --fresh -G Ninja -S . -B "$@" >/dev/null
    ) 9<"$1"
}

# Shows how far it has come and what goes wrong, and nothing when there is nothing to do.
build() {
    configure build/play -DCMAKE_BUILD_TYPE=Release -DBUILD_TESTS=OFF
    NINJA_STATUS='step %f %t ' flock build/play ninja -C build/play "$@" 2>&1 | {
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
}
