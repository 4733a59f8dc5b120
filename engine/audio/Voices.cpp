#include "engine/audio/Voices.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
constexpr float gainPerFrame = 1.0f / 256;
constexpr float fadePerFrame = 1.0f / (0.06f * framesPerSecond);
constexpr std::size_t hardlyBegun = framesPerSecond * 9 / 100;

constexpr float loudest = 32767;
constexpr std::size_t framesAtOnce = 64;
constexpr float recovery = static_cast<float>(framesAtOnce) / framesPerSecond / 0.3f;  // full volume within 0.3 s

float asVolume(double volume) { return static_cast<float>(std::clamp(volume, 0.0, 1.0)); }
}  // namespace

void Fade::apply(std::int16_t* frames, std::size_t count) {
    const float target = away ? 0 : 1;
    for (std::size_t i = 0; i < count && (gain != 1 || target != 1); ++i) {
        gain += std::clamp(target - gain, -fadePerFrame, fadePerFrame);
        for (std::size_t side = 0; side < 2; ++side)
            frames[i * 2 + side] = static_cast<std::int16_t>(gain * static_cast<float>(frames[i * 2 + side]));
    }
    silent = away && gain == 0;
}

SoundId Voices::play(std::shared_ptr<const Sound> sound, SoundKind kind, bool loop, double volume) {
    const std::lock_guard lock(mutex);
    const auto repeats = [&](const Voice& voice) {
        return voice.sound == sound && voice.kind == SoundKind::effect && !voice.stopped && !voice.finished &&
               voice.at < hardlyBegun;
    };
    if (kind == SoundKind::effect && !loop && std::any_of(voices.begin(), voices.end(), repeats)) return noSound;
    const float own = asVolume(volume);
    voices.push_back({++last, std::move(sound), kind, loop, own, own * volumes[static_cast<int>(kind)]});
    return last;
}

Voices::Voice* Voices::find(SoundId sound) {
    const auto found = std::find_if(voices.begin(), voices.end(),
                                    [&](const Voice& voice) { return voice.id == sound && !voice.stopped; });
    return found == voices.end() ? nullptr : &*found;
}

void Voices::stop(SoundId sound) {
    const std::lock_guard lock(mutex);
    if (Voice* voice = find(sound)) voice->stopped = true;
}

void Voices::stopAll(SoundKind kind) {
    const std::lock_guard lock(mutex);
    for (Voice& voice : voices)
        if (voice.kind == kind) voice.stopped = true;
}

void Voices::pause(SoundId sound, bool paused) {
    const std::lock_guard lock(mutex);
    if (Voice* voice = find(sound)) voice->paused = paused;
}

void Voices::setVolume(SoundId sound, double volume) {
    const std::lock_guard lock(mutex);
    if (Voice* voice = find(sound)) voice->volume = asVolume(volume);
}

void Voices::setVolume(SoundKind kind, double volume) {
    const std::lock_guard lock(mutex);
    volumes[static_cast<int>(kind)] = asVolume(volume);
}

void Voices::seek(SoundId sound, double seconds) {
    const std::lock_guard lock(mutex);
    Voice* voice = find(sound);
    if (!voice || !std::isfinite(seconds)) return;
    voice->at = static_cast<std::size_t>(std::clamp(seconds * framesPerSecond, 0.0, 1e12));
}

std::optional<double> Voices::volume(SoundId sound) const {
    const std::lock_guard lock(mutex);
    const Voice* voice = const_cast<Voices*>(this)->find(sound);
    return voice ? std::optional<double>(voice->volume * volumes[static_cast<int>(voice->kind)]) : std::nullopt;
}

std::optional<double> Voices::position(SoundId sound) const {
    const std::lock_guard lock(mutex);
    const Voice* voice = const_cast<Voices*>(this)->find(sound);
    return voice ? std::optional(static_cast<double>(voice->at) / framesPerSecond) : std::nullopt;
}

std::optional<double> Voices::duration(SoundId sound) const {
    const std::lock_guard lock(mutex);
    const Voice* voice = const_cast<Voices*>(this)->find(sound);
    if (!voice || !voice->sound->ready) return std::nullopt;
    return static_cast<double>(voice->sound->frames()) / framesPerSecond;
}

void Voices::mix(std::int16_t* frames, std::size_t count) {
    const std::lock_guard lock(mutex);
    sum.assign(frames, frames + count * 2);
    for (Voice& voice : voices) {
        if (!voice.sound->ready) continue;
        const std::size_t length = voice.sound->frames();
        const std::int16_t* samples = voice.sound->samples.data();
        const bool silent = voice.paused || voice.stopped;
        const float target = silent ? 0 : voice.volume * volumes[static_cast<int>(voice.kind)];
        for (std::size_t i = 0; i < count && !voice.finished; ++i) {
            voice.gain += std::clamp(target - voice.gain, -gainPerFrame, gainPerFrame);
            if (silent && voice.gain == 0) break;
            if (voice.at >= length) {
                voice.at = 0;
                voice.finished = !voice.loop || length == 0;
                if (voice.finished) break;
            }
            for (std::size_t side = 0; side < 2; ++side)
                sum[i * 2 + side] += voice.gain * static_cast<float>(samples[voice.at * 2 + side]);
            ++voice.at;
        }
    }
    limit(frames);
}

// Turns the mix down before a loud part begins, and up again slowly. Between two points the volume changes evenly, so
// if it is low enough at both, it is low enough in between.
void Voices::limit(std::int16_t* frames) {
    const auto bearable = [this](std::size_t from) {
        float peak = loudest;
        for (std::size_t i = from; i < std::min(from + framesAtOnce * 2, sum.size()); ++i)
            peak = std::max(peak, std::abs(sum[i]));
        return loudest / peak;
    };
    float here = bearable(0);
    limiter = std::min(limiter, here);
    for (std::size_t from = 0; from < sum.size(); from += framesAtOnce * 2) {
        const float next = bearable(from + framesAtOnce * 2);
        const float end = std::min({here, next, limiter + recovery});
        for (std::size_t i = 0; i < framesAtOnce * 2 && from + i < sum.size(); ++i) {
            const float way = static_cast<float>(i / 2 + 1) / framesAtOnce;
            frames[from + i] =
                static_cast<std::int16_t>(std::lround(sum[from + i] * (limiter + (end - limiter) * way)));
        }
        limiter = end;
        here = next;
    }
}

std::vector<SoundId> Voices::takeFinished() {
    const std::lock_guard lock(mutex);
    std::vector<SoundId> finished;
    std::erase_if(voices, [&](const Voice& voice) {
        if (voice.finished && !voice.stopped) finished.push_back(voice.id);
        return voice.finished || (voice.stopped && (voice.gain == 0 || !voice.sound->ready));
    });
    return finished;
}

}  // namespace engine
