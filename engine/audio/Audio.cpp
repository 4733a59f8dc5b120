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

// The device opens with the first sound.
bool Audio::open() {
    if (device != Device::closed) return device == Device::open;
    const auto opened = [] {
        return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
               Mix_OpenAudioDevice(framesPerSecond, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    };
    if (!opened()) {
        log("no sound device ({}): playing in silence", Mix_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // a driver without a device would be kept
        SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
        if (!opened()) {
            device = Device::none;
            return false;
        }
    }
    device = Device::open;
    Mix_Init(MIX_INIT_MP3);
    setMusicVolume(musicVolume);
    Mix_SetPostMix(
        [](void* self, Uint8* stream, int bytes) {
            Audio& audio = *static_cast<Audio*>(self);
            if (audio.suspended) return;
            audio.voices.mix(reinterpret_cast<std::int16_t*>(stream), static_cast<std::size_t>(bytes) / 4);
        },
        this);
    return true;
}

void Audio::close() {
    if (device == Device::open) {
        reset();
        Mix_SetPostMix(nullptr, nullptr);
        Mix_CloseAudio();
        Mix_Quit();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    device = Device::closed;
}

std::string Audio::find(std::string_view name) {
    std::string path = files.fullPath(name);
    if (path.empty() && missing.emplace(name).second) log("no sound file {}", name);
    return path;
}

std::shared_ptr<const Samples> Audio::load(std::string_view name, bool keep) {
    if (const auto known = effects.find(name); known != effects.end()) return known->second;
    const std::string path = find(name);
    if (path.empty() || !open()) return nullptr;
    // Left to close a file by itself, the mixer forgets those that it cannot read.
    SDL_RWops* file = SDL_RWFromFile(path.c_str(), "rb");
    Mix_Chunk* chunk = file ? Mix_LoadWAV_RW(file, 0) : nullptr;
    if (file) SDL_RWclose(file);
    if (!chunk) {
        if (missing.emplace(name).second) log("cannot play {}: {}", path, Mix_GetError());
        return nullptr;
    }
    Samples samples(chunk->alen / 4 * 2);
    std::memcpy(samples.data(), chunk->abuf, samples.size() * sizeof(samples[0]));
    Mix_FreeChunk(chunk);
    auto loaded = std::make_shared<const Samples>(std::move(samples));
    if (keep) effects.emplace(name, loaded);
    return loaded;
}

void Audio::playMusic(std::string_view name, bool loop) {
    stopMusic();
    const std::string path = find(name);
    if (path.empty() || !open()) return;
    music = Mix_LoadMUS(path.c_str());
    if (!music || Mix_PlayMusic(music, loop ? -1 : 0) != 0) log("cannot play {}: {}", path, Mix_GetError());
}

void Audio::stopMusic() {
    if (music) Mix_FreeMusic(music);
    music = nullptr;
}

void Audio::setMusicVolume(double volume) {
    musicVolume = std::clamp(volume, 0.0, 1.0);
    if (device == Device::open) Mix_VolumeMusic(static_cast<int>(std::lround(musicVolume * MIX_MAX_VOLUME)));
}

SoundId Audio::playEffect(std::string_view name, bool loop) {
    const auto samples = load(name, true);
    return samples ? voices.play(samples, SoundKind::effect, loop, 1) : noSound;
}

void Audio::preloadEffect(std::string_view name) { preloads.emplace_back(name); }

void Audio::unloadEffect(std::string_view name) {
    std::erase(preloads, name);
    if (const auto known = effects.find(name); known != effects.end()) effects.erase(known);
}

SoundId Audio::playLine(std::string_view name, bool loop, double volume, Finished finished) {
    const auto samples = load(name, false);
    if (!samples) return noSound;
    const SoundId sound = voices.play(samples, SoundKind::line, loop, volume);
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
    if (suspend)
        Mix_PauseMusic();
    else
        Mix_ResumeMusic();
}

void Audio::reset() {
    stopMusic();
    stopAllEffects();
    stopAllLines();
    effects.clear();
    preloads.clear();
    missing.clear();
}

void Audio::poll() {
    // One a frame, so that a long list delays no picture.
    if (!preloads.empty()) {
        const std::string name = std::move(preloads.front());
        preloads.pop_front();
        load(name, true);
    }
    for (const SoundId sound : voices.takeFinished()) {
        const auto call = finishedCalls.extract(sound);
        if (call) guarded("a sound's end", call.mapped());
    }
}

}  // namespace engine
