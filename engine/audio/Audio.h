#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/Worker.h"
#include "engine/audio/Voices.h"

namespace engine {

// Music and sounds, by file name along the search paths. Volumes go from 0 to 1 and apply at once, even to sounds that
// are playing. Files are opened and decoded on a thread of their own: a new sound is heard a moment later, and no frame
// waits for it. A missing file costs one line in the log and nothing else. Without a sound device everything runs on in
// silence, until there is one.
class Audio {
public:
    Audio() = default;
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;
    ~Audio() { close(); }

    // Music plays one track at a time, streamed from its file. The last track fades out first, within a few hundredths
    // of a second.
    enum class From { start, whereItWas };
    void playMusic(std::string_view name, bool loop = true, From from = From::start);
    void stopMusic() { changeMusic(nullptr); }
    void preloadMusic(std::string_view name) { openTrack(name); }
    void setMusicVolume(double volume);
    double getMusicVolume() const { return musicVolume; }
    std::string playingMusic() const;  // its path, as soon as it has been asked for; empty if there is none

    // All effects share one volume. They stay decoded until they are unloaded.
    SoundId playEffect(std::string_view name, bool loop = false);
    void setEffectsVolume(double volume) { voices.setVolume(SoundKind::effect, volume); }
    void stopAllEffects() { voices.stopAll(SoundKind::effect); }
    void preloadEffect(std::string_view name);
    void unloadEffect(std::string_view name);  // if it is playing, it plays on

    // Lines are for voices and the like: each has a volume of its own. `finished` is called when a line has played to
    // its end, not when it is stopped.
    using Finished = std::function<void()>;
    SoundId playLine(std::string_view name, bool loop = false, double volume = 1, Finished finished = nullptr);
    void onFinished(SoundId sound, Finished finished);
    void stopAllLines();

    // For effects and lines. A sound that no longer plays, and `noSound`, are ignored.
    void stop(SoundId sound);
    void pause(SoundId sound) { voices.pause(sound, true); }
    void resume(SoundId sound) { voices.pause(sound, false); }
    void setVolume(SoundId sound, double volume) { voices.setVolume(sound, volume); }
    std::optional<double> volume(SoundId sound) const { return voices.volume(sound); }
    void seek(SoundId sound, double seconds) { voices.seek(sound, seconds); }
    std::optional<double> position(SoundId sound) const { return voices.position(sound); }
    std::optional<double> duration(SoundId sound) const { return voices.duration(sound); }

    // Pauses everything while the game is in the background.
    void setSuspended(bool suspended);
    // Call when the system reports that the device in use has been unplugged.
    void deviceGone();
    // Ends all that plays and forgets what was decoded, for a restart of the game.
    void reset();
    void close();

    // Call once a frame.
    void poll();

private:
    bool open();
    void startMixing();
    void lookLater(std::uint64_t wait);
    void lookForDevice();
    std::string find(std::string_view name);
    std::shared_ptr<Sound> load(std::string_view name, bool keep);
    std::shared_ptr<Sound> loadFirst(std::string_view name, bool keep);

    struct Track;
    std::shared_ptr<Track> openTrack(std::string_view name);
    void read(const std::shared_ptr<Track>& track);
    void changeMusic(std::shared_ptr<Track> track);
    void followMusic();
    void haltMusic();

    enum class Device { closed, open, none } device = Device::closed;
    bool playsInSilence = false;                                        // because there is no device
    std::uint64_t lookPause = 0, nextLook = 0;                          // in milliseconds
    std::map<std::string, std::shared_ptr<Track>, std::less<>> tracks;  // by path
    std::shared_ptr<Track> wanted, playing;                             // `playing` stays until it has faded out
    Fade musicFade;
    double musicVolume = 1;
    Voices voices;
    std::map<SoundId, Finished> finishedCalls;
    std::map<std::string, std::shared_ptr<Sound>, std::less<>> effects;
    std::map<std::string, std::shared_ptr<Sound>> loading;  // by path
    std::set<std::string, std::less<>> missing;             // each is logged once
    std::atomic<bool> suspended = false;
    Worker worker;
};

// The sound of the running game.
inline Audio audio;

}  // namespace engine
