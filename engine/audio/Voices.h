#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace engine {

constexpr int framesPerSecond = 44100;

// A decoded sound. If it is played before it has been decoded, it starts as soon as it is ready.
struct Sound {
    std::vector<std::int16_t> samples;  // a left and a right one for each frame
    std::string error;                  // why there are no samples
    std::atomic<bool> ready = false;    // nothing changes any more

    std::size_t frames() const { return ready ? samples.size() / 2 : 0; }
};

using SoundId = std::uint64_t;
constexpr SoundId noSound = 0;

enum class SoundKind { effect, line };

// Fades a stream in and out, so that it begins and ends without a click.
class Fade {
public:
    void in() { away = silent = false; }
    void out() { away = true; }
    bool isOut() const { return away; }
    bool isSilent() const { return silent; }
    // Called on the device's thread.
    void apply(std::int16_t* frames, std::size_t count);

private:
    std::atomic<bool> away = true, silent = true;
    float gain = 0;
};

// Mixes the sounds that play. The device's thread calls mix(); everything else is called by the game. Ids are never
// reused, and the id of a sound that no longer plays is ignored.
class Voices {
public:
    // Skips an effect that doesn't loop, and returns `noSound`, if the same effect has only just begun: many at once
    // would only be louder.
    SoundId play(std::shared_ptr<const Sound> sound, SoundKind kind, bool loop, double volume);
    void stop(SoundId sound);
    void stopAll(SoundKind kind);
    void pause(SoundId sound, bool paused);
    void setVolume(SoundId sound, double volume);
    void setVolume(SoundKind kind, double volume);  // of all sounds of a kind; multiplies their own

    // Returns the sound's own volume multiplied by that of its kind; nothing for a sound that no longer plays.
    std::optional<double> volume(SoundId sound) const;

    // Positions and durations are in seconds. A sound that no longer plays has neither, and one that isn't ready has no
    // duration yet.
    void seek(SoundId sound, double seconds);
    std::optional<double> position(SoundId sound) const;
    std::optional<double> duration(SoundId sound) const;

    // Adds the next frames of every sound to `frames`. If they are too loud together, the whole mix is turned down.
    void mix(std::int16_t* frames, std::size_t count);
    // Returns the sounds that have played to their end since the last call, not those that were stopped.
    std::vector<SoundId> takeFinished();

private:
    struct Voice {
        SoundId id;
        std::shared_ptr<const Sound> sound;
        SoundKind kind;
        bool loop;
        float volume;
        float gain;          // follows the volume within milliseconds: a jump would click
        std::size_t at = 0;  // frame
        bool paused = false, stopped = false, finished = false;
    };
    Voice* find(SoundId sound);
    void limit(std::int16_t* frames);

    mutable std::mutex mutex;
    std::vector<Voice> voices;
    float volumes[2] = {1, 1};
    SoundId last = noSound;
    std::vector<float> sum;
    float limiter = 1;  // what the mix is turned down to
};

}  // namespace engine
