#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Guard.h"

namespace engine {
namespace {

// While there is no sound device, the game checks for one again and again. These are the shortest and the longest pause
// between checks, in milliseconds. Each check may cost a few frames, so the pause doubles every time.
constexpr std::uint64_t firstPause = 1000, longestPause = 128000;

// Opens the device. The mixer starts the sound system if it isn't running.
bool openDevice() { return Mix_OpenAudioDevice(framesPerSecond, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0; }

// SDL counts starts and stops of the sound system. After one start too many, it keeps a driver whose devices are gone;
// one stop too many would end the window's events as well.
void stopSoundSystem() {
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Stands in for a missing device: sounds run for their normal length and report their end.
bool openSilence() {
    stopSoundSystem();  // a driver without a device would be kept
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    const bool opened = openDevice();
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    return opened;
}

}  // namespace

// Opens the sound device when the first sound needs it.
bool Audio::open() {
    if (device != Device::closed) return device == Device::open;
    if (!openDevice()) {
        log("no sound device ({}): playing in silence", Mix_GetError());
        playsInSilence = true;
        lookLater(firstPause);
        if (!openSilence()) {
            device = Device::none;
            return false;
        }
    }
    device = Device::open;
    Mix_Init(MIX_INIT_MP3);
    startMixing();
    return true;
}

void Audio::startMixing() {
    setMusicVolume(musicVolume);
    Mix_SetPostMix(
        [](void* self, Uint8* stream, int bytes) {
            Audio& audio = *static_cast<Audio*>(self);
            if (audio.suspended) return;
            auto* frames = reinterpret_cast<std::int16_t*>(stream);
            const auto count = static_cast<std::size_t>(bytes) / 4;
            audio.musicFade.apply(frames, count);
            audio.voices.mix(frames, count);
        },
        this);
}

void Audio::close() {
    if (device == Device::open) {
        reset();
        Mix_SetPostMix(nullptr, nullptr);
        Mix_CloseAudio();
        Mix_Quit();
        stopSoundSystem();
    }
    device = Device::closed;
    playsInSilence = false;
}

std::string Audio::find(std::string_view name) {
    std::string path = files.fullPath(name);
    if (path.empty() && missing.emplace(name).second) log("no sound file {}", name);
    return path;
}

std::shared_ptr<Sound> Audio::load(std::string_view name, bool keep) {
    if (const auto known = effects.find(name); known != effects.end()) return known->second;
    const std::string path = find(name);
    if (path.empty() || !open()) return nullptr;
    auto sound = std::make_shared<Sound>();
    worker.add(sound.get(), [sound, path] {
        // The file is closed here: the mixer would leak a file that it can't read.
        SDL_RWops* file = SDL_RWFromFile(path.c_str(), "rb");
        Mix_Chunk* chunk = file ? Mix_LoadWAV_RW(file, 0) : nullptr;
        if (chunk) {
            sound->samples.resize(chunk->alen / 4 * 2);
            std::memcpy(sound->samples.data(), chunk->abuf, sound->samples.size() * sizeof(std::int16_t));
            Mix_FreeChunk(chunk);
        } else {
            sound->error = Mix_GetError();
        }
        if (file) SDL_RWclose(file);
        sound->ready = true;
    });
    loading.insert_or_assign(path, sound);
    if (keep) effects.emplace(name, sound);
    return sound;
}

// Loads a sound that is to be heard now, ahead of those that are only preloaded.
std::shared_ptr<Sound> Audio::loadFirst(std::string_view name, bool keep) {
    auto sound = load(name, keep);
    if (sound && !sound->ready) worker.hurry(sound.get());
    return sound;
}

// A piece of music, streamed from an open file.
struct Audio::Track {
    explicit Track(std::string path) : path(std::move(path)) {}
    Track(const Track&) = delete;
    ~Track() { close(); }
    void close() {
        if (music) Mix_FreeMusic(std::exchange(music, nullptr));
        if (file) SDL_RWclose(std::exchange(file, nullptr));
        ready = false;
    }

    std::string path;
    SDL_RWops* file = nullptr;
    Mix_Music* music = nullptr;
    std::string error;
    std::atomic<bool> ready = false;
    bool loop = true;
    From from = From::start;
    double place = 0;  // in seconds, where it was left
};

std::shared_ptr<Audio::Track> Audio::openTrack(std::string_view name) {
    const std::string path = find(name);
    if (path.empty() || !open()) return nullptr;
    auto& track = tracks[path];
    if (track) return track;
    track = std::make_shared<Track>(path);
    read(track);
    return track;
}

void Audio::read(const std::shared_ptr<Track>& track) {
    worker.add(track.get(), [track] {
        track->file = SDL_RWFromFile(track->path.c_str(), "rb");
        if (track->file) track->music = Mix_LoadMUS_RW(track->file, 0);
        if (!track->music) track->error = Mix_GetError();
        track->ready = true;
    });
}

void Audio::playMusic(std::string_view name, bool loop, From from) {
    const auto track = openTrack(name);
    if (track) {
        worker.hurry(track.get());
        track->loop = loop;
        track->from = from;
    }
    changeMusic(track);
}

void Audio::changeMusic(std::shared_ptr<Track> track) {
    wanted = std::move(track);
    musicFade.out();
}

// Begins the next track once the last one has faded out.
void Audio::followMusic() {
    if (!musicFade.isOut() || (playing && !suspended && !musicFade.isSilent())) return;
    haltMusic();
    if (!wanted || !wanted->ready) return;
    playing = wanted;
    musicFade.in();
    const double place = wanted->from == From::start ? 0 : wanted->place;
    if (!wanted->music || Mix_FadeInMusicPos(wanted->music, wanted->loop ? -1 : 0, 0, place) != 0)
        log("cannot play {}: {}", wanted->path, wanted->music ? Mix_GetError() : wanted->error);
    if (suspended) Mix_PauseMusic();
}

void Audio::haltMusic() {
    if (!playing) return;
    if (playing->music) playing->place = std::max(0.0, Mix_GetMusicPosition(playing->music));
    Mix_HaltMusic();
    playing = nullptr;
}

std::string Audio::playingMusic() const { return wanted ? wanted->path : ""; }

void Audio::setMusicVolume(double volume) {
    musicVolume = std::clamp(volume, 0.0, 1.0);
    if (device == Device::open) Mix_VolumeMusic(static_cast<int>(std::lround(musicVolume * MIX_MAX_VOLUME)));
}

SoundId Audio::playEffect(std::string_view name, bool loop) {
    const auto sound = loadFirst(name, true);
    return sound ? voices.play(sound, SoundKind::effect, loop, 1) : noSound;
}

void Audio::preloadEffect(std::string_view name) { load(name, true); }

void Audio::unloadEffect(std::string_view name) {
    if (const auto known = effects.find(name); known != effects.end()) effects.erase(known);
}

SoundId Audio::playLine(std::string_view name, bool loop, double volume, Finished finished) {
    const auto decoded = loadFirst(name, false);
    if (!decoded) return noSound;
    const SoundId sound = voices.play(decoded, SoundKind::line, loop, volume);
    onFinished(sound, std::move(finished));
    return sound;
}

void Audio::onFinished(SoundId sound, Finished finished) {
    if (finished && voices.position(sound))
        finishedCalls[sound] = std::move(finished);
    else
        finishedCalls.erase(sound);
}

void Audio::stop(SoundId sound) {
    voices.stop(sound);
    finishedCalls.erase(sound);
}

void Audio::stopAllLines() {
    voices.stopAll(SoundKind::line);
    finishedCalls.clear();
}

void Audio::setSuspended(bool suspend) {
    suspended = suspend;
    if (device != Device::open) return;
    if (suspend) return Mix_PauseMusic();
    Mix_ResumeMusic();
    if (playsInSilence) lookLater(0);  // a device may have been plugged in meanwhile
}

// ---- a device that goes and comes ----

void Audio::deviceGone() {
    if (device != Device::open) return;
    if (!std::exchange(playsInSilence, true)) log("the sound device is gone: playing on in silence");
    if (SDL_GetTicks64() >= nextLook) lookLater(0);  // a device that is lost as soon as it is opened has to wait
}

void Audio::lookLater(std::uint64_t wait) {
    lookPause = wait;
    nextLook = SDL_GetTicks64() + wait;
}

// Opens a sound device if there is one again. Whatever plays goes on from where it was, with a device or without.
void Audio::lookForDevice() {
    const auto isReady = [](const auto& entry) { return entry.second->ready.load(); };
    if (!playsInSilence || suspended || device != Device::open || SDL_GetTicks64() < nextLook) return;
    if (!loading.empty() || !std::ranges::all_of(tracks, isReady)) return;  // files being read need the device's format
    haltMusic();
    for (const auto& [path, track] : tracks) track->close();
    Mix_CloseAudio();
    stopSoundSystem();

    // Devices are counted before one is opened: some systems write pages of errors about a missing one.
    playsInSilence = SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || SDL_GetNumAudioDevices(0) == 0 || !openDevice();
    lookLater(std::clamp(2 * lookPause, firstPause, longestPause));
    if (playsInSilence) {
        if (!openSilence()) device = Device::none;
    } else {
        log("a sound device is there");
    }
    startMixing();
    for (const auto& [path, track] : tracks) read(track);
    if (wanted) {
        worker.hurry(wanted.get());
        wanted->from = From::whereItWas;
    }
    musicFade.out();
}

void Audio::reset() {
    stopMusic();
    haltMusic();
    stopAllEffects();
    stopAllLines();
    effects.clear();
    loading.clear();
    worker.stop();
    tracks.clear();
    missing.clear();
}

void Audio::poll() {
    lookForDevice();
    followMusic();
    for (const SoundId sound : voices.takeFinished()) {
        const auto call = finishedCalls.extract(sound);
        if (call) guarded("a sound's end", call.mapped());
    }
    std::erase_if(loading, [this](const auto& entry) {
        const auto& [path, sound] = entry;
        if (!sound->ready) return false;
        if (!sound->error.empty() && missing.insert(path).second) log("cannot play {}: {}", path, sound->error);
        return true;
    });
}

}  // namespace engine
