#include "Instruments.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <random>

namespace {

constexpr double turn = 2 * std::numbers::pi;

Wave silence(double seconds) { return Wave(static_cast<std::size_t>(seconds * rate)); }

// Returns the loudness at `t`. It rises within `attack` seconds and falls to silence within `release` seconds after the
// end, so that nothing clicks.
double envelope(double t, double end, double attack, double release) {
    const double rise = std::min(1.0, t / attack);
    const double fall = std::clamp((end + release - t) / release, 0.0, 1.0);
    return rise * fall * fall;
}

struct Partial {
    double ratio, level, decay;
};

// Something that is struck and rings: each partial dies away in its own time.
Wave struck(const Note& note, const std::vector<Partial>& partials, double attack, double warmth) {
    double longest = 0;
    for (const Partial& partial : partials) longest = std::max(longest, partial.decay);
    const double lowRingsLonger = std::pow(440 / note.frequency, 0.45);
    Wave wave = silence(longest * lowRingsLonger * 6);
    for (const Partial& partial : partials) {
        const double frequency = note.frequency * partial.ratio;
        if (frequency > 12000) continue;
        const double level = partial.level * std::pow(note.force, partial.ratio > 1 ? 1 + warmth : 1);
        const double decay = partial.decay * lowRingsLonger;
        for (std::size_t i = 0; i < wave.size(); ++i) {
            const double t = static_cast<double>(i) / rate;
            wave[i] += static_cast<float>(level * std::sin(turn * frequency * t) * std::exp(-t / decay) *
                                          envelope(t, decay * 5, attack, decay));
        }
    }
    return wave;
}

Wave marimba(const Note& note) {
    return struck(note, {{1, 1, 0.34}, {3.93, 0.22, 0.07}, {9.4, 0.05, 0.025}}, 0.003, 1);
}
Wave musicbox(const Note& note) {
    return struck(note, {{1, 0.9, 0.75}, {2.005, 0.22, 0.4}, {4.2, 0.09, 0.16}, {6.9, 0.03, 0.06}}, 0.002, 0.8);
}
Wave bell(const Note& note) { return struck(note, {{1, 0.8, 0.9}, {2.76, 0.25, 0.45}, {5.4, 0.08, 0.2}}, 0.002, 0.8); }
Wave bass(const Note& note) {
    Wave wave = struck(note, {{1, 1, 0.42}, {2, 0.4, 0.2}, {3, 0.12, 0.1}}, 0.008, 0.5);
    for (std::size_t i = 0; i < wave.size(); ++i)
        wave[i] *= static_cast<float>(envelope(static_cast<double>(i) / rate, note.length, 0.001, 0.12));
    return wave;
}
Wave wood(const Note& note) { return struck(note, {{1, 1, 0.028}, {2.6, 0.35, 0.012}}, 0.001, 1); }

// A plucked string: a burst of noise runs round in a buffer as long as one wave, and gets smoother on the way.
Wave pluck(const Note& note, double bright, double ring) {
    std::mt19937 random(note.seed);
    std::uniform_real_distribution<float> noise(-1, 1);
    const double period = rate / note.frequency - 0.5;
    const auto size = static_cast<std::size_t>(period);
    const auto fraction = static_cast<float>(period - static_cast<double>(size));
    Wave string(size + 1);
    // The string begins in the shape that a finger near its end gives it, with a little noise. Noise alone would leave
    // some notes without their fundamental.
    const float spot = 0.18f + 0.03f * noise(random);
    for (std::size_t i = 0; i < string.size(); ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(string.size());
        string[i] = (share < spot ? 1 - spot : -spot) + 0.15f * noise(random);
    }
    for (int pass = 0; pass < 2; ++pass) {  // a soft fingertip, not a pick
        float before = string.back();
        for (float& sample : string) sample = before += static_cast<float>(bright) * (sample - before);
    }
    // Removes the constant part, which would thump, and makes every pluck equally strong, so that only the note's force
    // counts.
    const float middle = std::accumulate(string.begin(), string.end(), 0.0f) / static_cast<float>(string.size());
    float power = 0;
    for (float& sample : string) sample -= middle, power += sample * sample / static_cast<float>(string.size());
    for (float& sample : string) sample *= 0.2f / std::sqrt(power);
    const auto kept = static_cast<float>(std::pow(0.001, 1 / (note.frequency * ring)));
    Wave wave = silence(ring * 0.9);
    std::size_t at = 0;
    float last = 0;
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const std::size_t next = (at + 1) % string.size();
        const float now = string[next] + fraction * (string[at] - string[next]);
        wave[i] = now * static_cast<float>(2.2 * note.force *
                                           envelope(static_cast<double>(i) / rate, ring * 0.7, 0.001, ring * 0.2));
        string[at] = kept * 0.5f * (now + last);
        last = now;
        at = next;
    }
    return wave;
}
Wave ukulele(const Note& note) { return pluck(note, 0.35 + 0.2 * note.force, 1.3); }
Wave pizzicato(const Note& note) { return pluck(note, 0.3, 0.55); }

Wave whistle(const Note& note) {
    constexpr double attack = 0.045, release = 0.14;
    std::mt19937 random(note.seed);
    std::normal_distribution<double> noise;
    Wave wave = silence(note.length + release);
    double phase = 0, breath = 0;
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const double t = static_cast<double>(i) / rate;
        const double vibrato = 0.005 * std::clamp((t - 0.25) / 0.3, 0.0, 1.0) * std::sin(turn * 5.1 * t);
        const double slide = -0.02 * std::exp(-t / 0.02);
        phase += turn * note.frequency * (1 + vibrato + slide) / rate;
        breath += 0.12 * (noise(random) - breath);
        const double tone = std::sin(phase) + 0.1 * std::sin(2 * phase) + 0.05 * std::sin(3 * phase);
        wave[i] = static_cast<float>(0.6 * note.force * (tone + 0.05 * breath) *
                                     envelope(t, note.length - 0.03, attack, release));
    }
    return wave;
}

Wave pad(const Note& note) {
    constexpr double attack = 0.5, release = 0.9;
    Wave wave = silence(note.length + release);
    for (const double detune : {-0.0025, 0.0022}) {
        for (int n = 1; n <= 5; ++n) {
            const double step = turn * note.frequency * n * (1 + detune) / rate, level = 0.25 * note.force / (n * n);
            for (std::size_t i = 0; i < wave.size(); ++i)
                wave[i] += static_cast<float>(level * std::sin(step * static_cast<double>(i) + n) *
                                              envelope(static_cast<double>(i) / rate, note.length, attack, release));
        }
    }
    return wave;
}

// Noise between two frequencies.
Wave hiss(const Note& note, double low, double high, double attack, double decay) {
    std::mt19937 random(note.seed);
    std::normal_distribution<double> noise;
    Wave wave = silence(attack + decay * 6);
    const double a = 1 - std::exp(-turn * high / rate), b = 1 - std::exp(-turn * low / rate);
    double smooth = 0, rumble = 0;
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const double t = static_cast<double>(i) / rate;
        smooth += a * (noise(random) - smooth);
        rumble += b * (smooth - rumble);
        const double level = t < attack ? t / attack : std::exp(-(t - attack) / decay);
        wave[i] = static_cast<float>(0.5 * note.force * (smooth - rumble) * level);
    }
    return wave;
}
Wave shaker(const Note& note) { return hiss(note, 4500, 9000, 0.018, 0.022); }
Wave brush(const Note& note) { return hiss(note, 1200, 5000, 0.004, 0.05); }
Wave whoosh(const Note& note) { return hiss(note, 500, 2200, note.length * 0.6, note.length * 0.2); }

Wave drum(const Note& note) {
    Wave wave = silence(0.35);
    double phase = 0;
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const double t = static_cast<double>(i) / rate;
        phase += turn * note.frequency * (1 + 1.2 * std::exp(-t / 0.02)) / rate;
        wave[i] =
            static_cast<float>(note.force * std::sin(phase) * std::exp(-t / 0.08) * envelope(t, 0.25, 0.002, 0.1));
    }
    return wave;
}

// ---- animals: a voice of many harmonics, shaped by a mouth that opens and closes ----

struct Mouth {
    double at;  // share of the sound
    double pitch, first, second, level;
};

Wave voice(const Note& note, const std::vector<Mouth>& shape, double rough) {
    std::mt19937 random(note.seed);
    std::normal_distribution<double> noise;
    Wave wave = silence(note.length);
    double phase = 0, jitter = 0;
    for (std::size_t i = 0; i < wave.size(); ++i) {
        const double share = std::pow(static_cast<double>(i) / static_cast<double>(wave.size()), note.throat.peak);
        std::size_t k = 1;
        while (k + 1 < shape.size() && shape[k].at < share) ++k;
        const Mouth &a = shape[k - 1], &b = shape[k];
        const double way = std::clamp((share - a.at) / (b.at - a.at), 0.0, 1.0), s = way * way * (3 - 2 * way);
        const auto between = [s](double from, double to) { return from + (to - from) * s; };
        jitter += 0.003 * (noise(random) - jitter);
        const double frequency = note.frequency * std::pow(between(a.pitch, b.pitch), note.throat.bend) *
                                 std::max(0.5, 1 + rough * note.throat.rough * jitter);
        const double first = note.throat.size * between(a.first, b.first),
                     second = note.throat.size * between(a.second, b.second);
        phase += turn * frequency / rate;
        double sum = 0;
        for (int n = 1; n * frequency < 6000; ++n) {
            const auto near = [f = n * frequency](double formant, double width) {
                return std::exp(-std::pow((f - formant) / width, 2));
            };
            sum += std::sin(n * phase) * (near(first, 260) + 0.45 * near(second, 420) + 0.1 / n) / std::sqrt(n);
        }
        wave[i] = static_cast<float>(0.5 * note.force * sum * between(a.level, b.level));
    }
    return wave;
}

Wave meow(const Note& note) {
    return voice(note,
                 {{0, 0.8, 350, 1500, 0},
                  {0.12, 0.95, 420, 2300, 0.5},
                  {0.4, 1.25, 950, 1800, 1},
                  {0.7, 1.1, 800, 1200, 0.7},
                  {1, 0.75, 400, 900, 0}},
                 0.4);
}
Wave bark(const Note& note) {
    return voice(
        note, {{0, 0.9, 400, 900, 0}, {0.12, 1.35, 800, 1500, 1}, {0.45, 1.1, 650, 1150, 0.6}, {1, 0.7, 350, 800, 0}},
        2.5);
}

}  // namespace

const std::map<std::string, Instrument>& instruments() {
    static const std::map<std::string, Instrument> all{
        {"marimba", marimba}, {"musicbox", musicbox},   {"bell", bell},       {"bass", bass}, {"wood", wood},
        {"ukulele", ukulele}, {"pizzicato", pizzicato}, {"whistle", whistle}, {"pad", pad},   {"shaker", shaker},
        {"brush", brush},     {"whoosh", whoosh},       {"drum", drum},       {"meow", meow}, {"bark", bark}};
    return all;
}
