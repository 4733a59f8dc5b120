// Plays scores: each tune becomes a WAV file below the given folder, ready to be packed.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

#include "Score.h"

namespace fs = std::filesystem;

namespace {

struct Stereo {
    Wave left, right;
    explicit Stereo(std::size_t size) : left(size), right(size) {}
    std::size_t size() const { return left.size(); }
};

// A small room with wooden walls: four echoes that feed each other and lose their high frequencies.
void addRoom(Stereo& out, const Wave& sent, bool loop) {
    constexpr std::array<std::size_t, 4> lengths{1557, 1999, 2503, 3067};
    std::array<Wave, 4> walls;
    std::array<float, 4> dull{};
    std::array<std::size_t, 4> at{};
    for (std::size_t i = 0; i < 4; ++i) walls[i].resize(lengths[i]);
    // A loop begins with the echoes of its own end, which a first pass collects.
    for (int pass = loop ? 0 : 1; pass < 2; ++pass) {
        for (std::size_t i = 0; i < out.size(); ++i) {
            std::array<float, 4> back;
            for (std::size_t k = 0; k < 4; ++k) back[k] = dull[k] += 0.45f * (walls[k][at[k]] - dull[k]);
            const float all = 0.5f * (back[0] + back[1] + back[2] + back[3]);
            for (std::size_t k = 0; k < 4; ++k) {
                walls[k][at[k]] = sent[i] + 0.62f * (back[k] - all);
                at[k] = (at[k] + 1) % lengths[k];
            }
            if (pass == 0) continue;
            out.left[i] += back[0] - back[2];
            out.right[i] += back[1] - back[3];
        }
    }
}

Stereo mix(const Tune& tune) {
    constexpr double tail = 2.5;
    Stereo out(static_cast<std::size_t>(std::lround((tune.seconds + (tune.loop ? 0 : tail)) * rate)));
    Wave room(out.size());
    for (const Part& part : tune.parts) {
        const auto left = static_cast<float>(part.volume * std::sqrt((1 - part.side) / 2));
        const auto right = static_cast<float>(part.volume * std::sqrt((1 + part.side) / 2));
        for (const auto& [when, note] : part.notes) {
            const Wave wave = part.instrument(note);
            const auto start = static_cast<std::size_t>(when * rate);
            for (std::size_t i = 0; i < wave.size(); ++i) {
                std::size_t at = start + i;
                if (at >= out.size() && !tune.loop) break;
                at %= out.size();  // what rings past the end of a loop is heard at its beginning
                out.left[at] += left * wave[i];
                out.right[at] += right * wave[i];
                room[at] += static_cast<float>(part.volume * part.room) * wave[i];
            }
        }
    }
    addRoom(out, room, tune.loop);
    return out;
}

// Returns how loud a sound seems: low tones count little, and quiet moments not at all.
double loudness(const Stereo& sound) {
    constexpr std::size_t window = 4410;
    constexpr double quiet = 0.03;  // 15 decibels below the loudest moment
    std::vector<double> powers(sound.size() / window + 1);
    double low = 0;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const double middle = (sound.left[i] + sound.right[i]) / 2;
        low += 0.025 * (middle - low);
        powers[i / window] += (middle - low) * (middle - low) / window;
    }
    const double limit = quiet * *std::max_element(powers.begin(), powers.end());
    double sum = 0, count = 0;
    for (const double power : powers) {
        if (power >= limit) sum += power, ++count;
    }
    return std::sqrt(sum / count);
}

void setLevel(Stereo& sound, double decibels) {
    constexpr double highest = 0.8;
    const double gain = std::pow(10, decibels / 20) / loudness(sound);
    for (Wave* side : {&sound.left, &sound.right}) {
        for (float& sample : *side) sample = static_cast<float>(highest * std::tanh(gain * sample / highest));
    }
}

void trim(Stereo& sound) {
    constexpr float inaudible = 0.002f;
    std::size_t end = sound.size();
    while (end > 1 && std::abs(sound.left[end - 1]) + std::abs(sound.right[end - 1]) < inaudible) --end;
    const std::size_t fade = std::min<std::size_t>(end, 2205);
    for (Wave* side : {&sound.left, &sound.right}) {
        side->resize(end);
        for (std::size_t i = 0; i < fade; ++i) (*side)[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

// Writes a WAV file. `small` is for files that stay WAV: short voices, which need only one channel and a third of the
// rate.
void write(const fs::path& path, const Stereo& sound, bool small) {
    fs::create_directories(path.parent_path());
    std::string data;
    const auto add = [&](std::int64_t value, int bytes) {
        for (; bytes > 0; --bytes, value >>= 8) data += static_cast<char>(value);
    };
    const auto sample = [&](double value) { add(std::lround(32767 * std::clamp(value, -1.0, 1.0)), 2); };
    const int channels = small ? 1 : 2, step = small ? 3 : 1, frequency = static_cast<int>(rate) / step;
    const std::size_t frames = sound.size() / step;
    const auto bytes = static_cast<std::int64_t>(frames * 2) * channels;
    data += "RIFF";
    add(36 + bytes, 4);
    data += "WAVEfmt ";
    add(16, 4), add(1, 2), add(channels, 2), add(frequency, 4), add(frequency * 2 * channels, 4);
    add(2 * channels, 2), add(16, 2);
    data += "data";
    add(bytes, 4);
    for (std::size_t i = 0; i < frames; ++i) {
        if (!small) {
            sample(sound.left[i]), sample(sound.right[i]);
            continue;
        }
        double sum = 0;
        for (std::size_t k = 3 * i; k < 3 * i + 3; ++k) sum += sound.left[k] + sound.right[k];
        sample(sum / 6);
    }
    std::ofstream(path, std::ios::binary) << data;
}

void play(const std::string& score, const fs::path& folder) {
    std::ifstream in(score);
    if (!in) throw std::runtime_error("cannot be read");
    for (const Tune& tune : readScore(in)) {
        Stereo sound = mix(tune);
        setLevel(sound, tune.loud);
        if (!tune.loop) trim(sound);
        const bool stays = tune.file.ends_with(".wav");
        write(folder / (stays ? tune.file : tune.file + ".wav"), sound, stays);
        float peak = 0;
        for (std::size_t i = 0; i < sound.size(); ++i)
            peak = std::max({peak, std::abs(sound.left[i]), std::abs(sound.right[i])});
        std::printf("%-32s %6.2f s  peak %5.1f dB\n", tune.file.c_str(), static_cast<double>(sound.size()) / rate,
                    20 * std::log10(peak));
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("tune FOLDER SCORE...\n", stderr);
        return 2;
    }
    for (int i = 2; i < count; ++i) {
        try {
            play(arguments[i], arguments[1]);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s:%s\n", arguments[i], error.what());
            return 1;
        }
    }
}
