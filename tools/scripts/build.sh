# For ./play and the tools, in the project's folder: builds what they run.

# Shows how far it has come and what goes wrong, and nothing when there is nothing to do.
build() {
    mkdir -p build/play
    if [ ! -f build/play/build.ninja ]; then
        echo "The first build takes some minutes."
        flock build/play cmake -G Ninja -S . -B build/play -DCMAKE_BUILD_TYPE=Release -DBUILD_TESTS=OFF >/dev/null
    fi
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
