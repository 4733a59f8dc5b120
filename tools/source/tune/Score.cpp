#include "Score.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

namespace {

using Words = std::vector<std::string>;
using Options = std::map<std::string, std::string>;

Words split(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

double number(const std::string& text) {
    std::size_t end = 0;
    const double value = std::stod(text, &end);
    if (end != text.size()) throw std::invalid_argument(text);
    return value;
}

double option(const Options& options, const std::string& name, double otherwise) {
    const auto found = options.find(name);
    return found == options.end() ? otherwise : number(found->second);
}

Options optionsOf(const Words& words, std::size_t first) {
    Options options;
    for (std::size_t i = first; i < words.size(); ++i) {
        const auto sign = words[i].find('=');
        options[words[i].substr(0, sign)] = sign == std::string::npos ? "1" : words[i].substr(sign + 1);
    }
    return options;
}

// Reads a note such as "c#5" and removes it from the text. Returns its number in half steps; a4 is 69.
int pitch(std::string& text) {
    constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // from a to g
    if (text.empty() || text[0] < 'a' || text[0] > 'g') throw std::runtime_error("no note: " + text);
    int step = steps[text[0] - 'a'];
    std::size_t used = 1;
    if (text[used] == '#') ++step, ++used;
    if (text[used] == 'b') --step, ++used;
    if (text[used] < '0' || text[used] > '9') throw std::runtime_error("no octave: " + text);
    step += 12 * (text[used] - '0' + 1);
    text.erase(0, used + 1);
    return step;
}

// Returns the notes of a chord such as "Am7" or "C/G", from the bass up. All chords lie close together, so that hands
// need not jump.
std::vector<int> chord(std::string name) {
    const auto root = [](std::string& text) {
        if (text.empty()) throw std::runtime_error("no chord");
        std::string note{static_cast<char>(std::tolower(text[0]))};
        text.erase(0, 1);
        if (!text.empty() && (text[0] == '#' || text[0] == 'b')) note += text[0], text.erase(0, 1);
        note += '3';
        constexpr int lowest = 52;
        const int step = pitch(note);
        return step < lowest ? step + 12 : step;
    };
    const int ground = root(name);
    const auto slash = name.find('/');
    std::string below = slash == std::string::npos ? "" : name.substr(slash + 1);
    name = name.substr(0, slash);
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7, 12}},     {"m", {0, 3, 7, 12}},   {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}}, {"sus", {0, 5, 7, 12}}, {"add9", {0, 4, 7, 14}}, {"6", {0, 4, 7, 9}}};
    const auto kind = kinds.find(name);
    if (kind == kinds.end()) throw std::runtime_error("no chord of the kind " + name);
    std::vector<int> notes;
    for (const int step : kind->second) notes.push_back(ground + step);
    if (!below.empty()) notes[0] = root(below);
    return notes;
}

double frequencyOf(double steps) { return 440 * std::exp2((steps - 69) / 12); }

class Player {
public:
    static constexpr double bar = 8;

    Player(Part& part, const Options& tune, const Options& own)
        : part(part),
          unit(30 / option(tune, "tempo", 120)),
          swing(option(tune, "swing", 0.5)),
          octave(12 * option(own, "octave", 0)),
          force(option(own, "force", 0.8)),
          throat{option(own, "throat", 1), option(own, "bend", 1), option(own, "peak", 1), option(own, "rough", 1)},
          random(static_cast<unsigned>(part.notes.size() + 7)) {}

    void melody(const Words& words) {
        for (std::string word : words) {
            if (word == "|") {
                checkBar();
                continue;
            }
            const auto colon = word.find(':');
            const double length = colon == std::string::npos ? 1 : number(word.substr(colon + 1));
            word = word.substr(0, colon);
            if (word == "x") play(60, length);
            if (word != "x" && word != "-") {
                for (std::string rest = word; !rest.empty();) {
                    play(pitch(rest), length);
                    if (!rest.empty() && rest[0] == '+') rest.erase(0, 1);
                }
            }
            now += length;
        }
    }

    // Plays chords, each a bar long unless it says otherwise, by a pattern with one sign per unit: the number of a note
    // in the chord, "s" for a strum, "a" for all notes at once, or "." to hold what came before.
    void chords(const Words& words, const std::string& pattern) {
        for (std::string word : words) {
            if (word == "|") continue;
            const auto colon = word.find(':');
            const double length = colon == std::string::npos ? bar : number(word.substr(colon + 1));
            if (word[0] == '-') {
                now += length;
                continue;
            }
            const std::vector<int> notes = chord(word.substr(0, colon));
            for (const double end = now + length; now < end; ++now) {
                const auto sign = [&](double at) { return pattern[static_cast<std::size_t>(at) % pattern.size()]; };
                if (sign(now) == '.') continue;
                double held = 1;
                while (now + held < end && sign(now + held) == '.') ++held;
                if (sign(now) == 's') {
                    for (std::size_t i = 0; i < notes.size(); ++i) play(notes[i], held, 0.016 * static_cast<double>(i));
                } else if (sign(now) == 'a') {
                    for (const int note : notes) play(note, held);
                } else {
                    const auto which = static_cast<std::size_t>(sign(now) - '1');
                    play(notes.at(which % notes.size()) + 12 * static_cast<int>(which / notes.size()), held);
                }
            }
        }
    }

    // Throws unless a bar ends here, so that a slip of the pen shows at the next bar line.
    void checkBar() const {
        if (std::fmod(now, bar) == 0) return;
        throw std::runtime_error("bar " + std::to_string(static_cast<int>(now / bar) + 1) +
                                 " does not end at its line");
    }
    double seconds() const { return time(now); }

private:
    // Returns the time in seconds. With swing, every second unit comes a little late.
    double time(double units) const {
        const double pairs = std::floor(units / 2), rest = units - 2 * pairs;
        return unit * 2 * (pairs + (rest < 1 ? rest * swing : swing + (rest - 1) * (1 - swing)));
    }
    // Plays a note. Time and force vary a little, as nobody plays like a machine.
    void play(double steps, double length, double late = 0) {
        std::uniform_real_distribution<double> human(-1, 1);
        const double at = std::max(0.0, time(now) + late + 0.004 * human(random));
        const double accent = std::fmod(now, 4) < 0.5 ? 1 : 0.88;
        part.notes.push_back({at,
                              {frequencyOf(steps + octave), time(now + length) - time(now),
                               force * accent * (1 + 0.08 * human(random)), static_cast<unsigned>(random()), throat}});
    }

    Part& part;
    double unit, swing, octave, force, now = 0;
    Throat throat;
    std::mt19937 random;
};

}  // namespace

std::vector<Tune> readScore(std::istream& in) {
    std::vector<Tune> tunes;
    Options tuneOptions;
    std::map<std::string, std::string> phrases;
    int lineNumber = 0;

    // "$A" stands for the phrase that was written down as "A = ...".
    const auto expand = [&](const std::string& text) {
        Words words;
        for (const std::string& word : split(text)) {
            if (word[0] != '$') {
                words.push_back(word);
                continue;
            }
            const auto phrase = phrases.find(word.substr(1));
            if (phrase == phrases.end()) throw std::runtime_error("no phrase " + word);
            for (const std::string& inner : split(phrase->second)) words.push_back(inner);
        }
        return words;
    };
    const auto read = [&](const std::string& line) {
        const Words words = split(line);
        if (words.empty() || words[0][0] == '#') return;
        if (line[0] != ' ') {
            tuneOptions = optionsOf(words, 1);
            phrases.clear();
            tunes.push_back(
                {.file = words[0], .loud = option(tuneOptions, "loud", -22), .loop = tuneOptions.contains("loop")});
            return;
        }
        if (tunes.empty()) throw std::runtime_error("no tune has begun");
        if (words.size() > 1 && words[1] == "=") {
            std::string& phrase = phrases[words[0]];
            for (const std::string& word : expand(line.substr(line.find('=') + 1))) phrase += word + ' ';
            return;
        }
        const auto colon = line.find(" : ");
        if (colon == std::string::npos) throw std::runtime_error("no \" : \" before the notes");
        const Words head = split(line.substr(0, colon));
        const auto instrument = instruments().find(head[0]);
        if (instrument == instruments().end()) throw std::runtime_error("no instrument " + head[0]);
        const Options own = optionsOf(head, 1);
        Tune& tune = tunes.back();
        Part& part = tune.parts.emplace_back(Part{.instrument = instrument->second,
                                                  .volume = std::pow(10, option(own, "volume", 0) / 20),
                                                  .side = option(own, "side", 0),
                                                  .room = option(own, "room", option(tuneOptions, "room", 0.2))});
        Player player(part, tuneOptions, own);
        const Words notes = expand(line.substr(colon + 3));
        if (const auto pattern = own.find("pick"); pattern != own.end())
            player.chords(notes, pattern->second);
        else
            player.melody(notes);
        if (tune.loop) player.checkBar();
        tune.seconds = std::max(tune.seconds, player.seconds());
    };

    for (std::string line; std::getline(in, line);) {
        ++lineNumber;
        try {
            read(line);
        } catch (const std::exception& error) {
            throw std::runtime_error(std::to_string(lineNumber) + ": " + error.what());
        }
    }
    return tunes;
}
