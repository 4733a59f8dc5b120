# For ./play, ./test and the tools, in the project's folder: builds what they run.

# configure FOLDER CMAKE-OPTIONS…, unless that is done. Where a checkout was moved or copied to, it is not.
configure() {
    mkdir -p "$1"
    (
        flock 9
        [ -f "$1/build.ninja" ] && home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt") &&
            [ "$home" -ef . ] && exit
        echo "The first build takes some minutes."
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
            elif [[ ! $line =~ ^ninja:\ (Entering|no\ work)|^--\ |\ 0\ faulty$ ]]; then
                echo "$line"
            fi
        done
    }
}
