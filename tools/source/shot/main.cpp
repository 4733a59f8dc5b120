// Takes a picture of any screen, popup or layout, without a display, or opens it in a window.

#include <fnmatch.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <ranges>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "Complaints.h"
#include "Screens.h"
#include "Stage.h"
#include "engine/Log.h"
#include "engine/Shell.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr const char* usage =
    "shot OUT.png WHAT [--edition Japan] [--size 1560x720] [--after SECONDS] [--tap X,Y@SECONDS ...] "
    "[--sample extreme] [--live yes]\n"
    "shot FOLDER WHAT… [the same]\n"
    "shot --window WHAT [--edition …] [--size …]\n"
    "\n"
    "WHAT is a screen (see below), a scene such as MainScene, or a layout such as GonggongUI/Node_popup; 'Menu*' "
    "stands for all screens that begin so.\n"
    "Seconds count from the end of the loading screen. The extreme sample player has the longest name and the largest "
    "numbers.\n"
    "Taps are given in pixels of the picture, from its upper left corner. --hold instead of --tap keeps the finger "
    "down; --drag X,Y,X2,Y2@SECONDS draws it over the screen; --type TEXT@SECONDS fills the field tapped last.\n"
    "With --live the seconds are real ones, for screens that talk to a server (see GAME_SERVICES).\nScreens:\n";

struct Mistake : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Tap {
    Vec2 pixel, end;
    double second = 0;
    bool lifted = true;
    std::string typed{};  // in place of a touch
};

struct Wish {
    std::string out;
    std::vector<std::string> screens;
    Sample::Kind sample = Sample::usual;
    int width = 1200, height = 800;
    double after = 1;
    bool inWindow = false, live = false;
    std::vector<Tap> taps;
};

// Returns the screens that a word stands for. A word with a "*" stands for all screens whose names fit.
std::vector<std::string> screensFor(const std::string& word) {
    if (word.find('*') == word.npos) return {word};
    std::vector<std::string> names;
    for (const auto& [name, open] : Screens::all()) {
        if (::fnmatch(word.c_str(), name.c_str(), 0) == 0) names.push_back(name);
    }
    if (names.empty()) throw Mistake("no screen fits " + word);
    return names;
}

Wish wishFrom(const std::vector<std::string>& words) {
    Wish wish;
    std::vector<std::string> plain;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (!word.starts_with("--")) {
            plain.push_back(word);
            continue;
        }
        if (word == "--window") {
            wish.inWindow = true;
            continue;
        }
        if (++i == words.size()) throw Mistake(word + " needs a value");
        const std::string& value = words[i];
        char rest = 0;
        bool understood = false;
        if (word == "--edition") {
            if (!editionNamed(value)) throw Mistake("there is no edition " + value + ", only " + namesOfEditions());
            understood = true;
            ::setenv("QV_COUNTRY", value.c_str(), 1);
        } else if (word == "--size") {
            understood = std::sscanf(value.c_str(), "%dx%d%c", &wish.width, &wish.height, &rest) == 2 &&
                         std::min(wish.width, wish.height) > 0 && std::max(wish.width, wish.height) <= 4096;
        } else if (word == "--after") {
            understood = std::sscanf(value.c_str(), "%lf%c", &wish.after, &rest) == 1;
        } else if (word == "--sample") {
            understood = value == "usual" || value == "extreme";
            if (value == "extreme") wish.sample = Sample::extreme;
        } else if (word == "--live") {
            understood = wish.live = value == "yes";
        } else if (word == "--tap" || word == "--hold") {
            Tap tap{.lifted = word == "--tap"};
            understood =
                std::sscanf(value.c_str(), "%lf,%lf@%lf%c", &tap.pixel.x, &tap.pixel.y, &tap.second, &rest) == 3;
            tap.end = tap.pixel;
            wish.taps.push_back(tap);
        } else if (word == "--type") {
            Tap text{.typed = value.substr(0, value.rfind('@'))};
            understood = std::sscanf(value.c_str() + text.typed.size(), "@%lf%c", &text.second, &rest) == 1;
            wish.taps.push_back(text);
        } else if (word == "--drag") {
            Tap tap;
            understood = std::sscanf(value.c_str(), "%lf,%lf,%lf,%lf@%lf%c", &tap.pixel.x, &tap.pixel.y, &tap.end.x,
                                     &tap.end.y, &tap.second, &rest) == 5;
            wish.taps.push_back(tap);
        } else {
            throw Mistake("there is no option " + word);
        }
        if (!understood) throw Mistake(word + " does not take " + value);
    }
    if (plain.size() < (wish.inWindow ? 1 : 2)) throw Mistake("");
    wish.out = plain.front();
    for (const std::string& word : plain | std::views::drop(wish.inWindow ? 0 : 1))
        std::ranges::copy(screensFor(word), std::back_inserter(wish.screens));
    if (wish.screens.size() > 1 && wish.out.ends_with(".png")) throw Mistake("several pictures need a folder");
    std::ranges::stable_sort(wish.taps, {}, &Tap::second);
    return wish;
}

// Prints what the client logs, and counts the lines that tell of missing or broken resources.
class Complaints {
public:
    Complaints() {
        setLogSink([this](std::string_view line) {
            std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
            count += isComplaint(line);
        });
    }
    ~Complaints() { setLogSink(nullptr); }
    int count = 0;
};

void pass(Loop& loop, double seconds, bool live) {
    if (!live) return loop.advance(seconds);
    constexpr double frame = 1.0 / 60;
    for (const double end = loop.time() + seconds; loop.time() < end;) {
        std::this_thread::sleep_for(std::chrono::duration<double>(frame));
        loop.step(frame);
    }
}

std::string fileFor(const Wish& wish, std::string what) {
    if (wish.out.ends_with(".png")) return wish.out;
    std::filesystem::create_directories(wish.out);
    std::ranges::replace(what, '/', '_');
    return std::filesystem::path(wish.out) / (what + ".png");
}

void take(const Wish& wish, const std::string& what, Graphics& graphics) {
    Stage stage({.screen = graphics.window.size(), .sample = wish.sample, .live = wish.live || wish.inWindow});
    if (!stage.show(what)) throw Mistake("there is neither such a screen nor such a layout");
    Loop& loop = stage.loop;
    if (wish.inWindow) return Shell(graphics, loop).run();

    const double start = loop.time();
    for (const Tap& tap : wish.taps) {
        pass(loop, start + tap.second - loop.time(), wish.live);
        if (!tap.typed.empty()) {
            if (auto* field = loop.keyboard.receiver()) field->typed(tap.typed);
            continue;
        }
        const auto at = [&](double share) {
            return graphics.window.screen().toDesign(tap.pixel + (tap.end - tap.pixel) * share);
        };
        loop.dispatcher.fingerDown(0, at(0));
        pass(loop, 0.05, wish.live);
        for (double share = 0.1; !(tap.end == tap.pixel) && share <= 1; share += 0.1) {
            loop.dispatcher.fingerMoved(0, at(share));
            loop.advance(0.02);
        }
        if (tap.lifted) loop.dispatcher.fingerUp(0);
    }
    pass(loop, start + wish.after - loop.time(), wish.live);
    graphics.renderer.begin(graphics.window.screen());
    loop.draw(graphics.renderer);
    graphics.renderer.end();
    log("{} drawn in {} calls", what, graphics.renderer.drawCalls());
    const std::string file = fileFor(wish, what);
    if (!graphics.window.read().savePng(file)) throw Mistake("cannot write " + file);
}

// Takes all pictures, even if some screens fail. Returns whether all succeeded.
bool takeAll(const Wish& wish) {
    Complaints complaints;
    if (!wish.inWindow) ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    Graphics graphics({.kind = wish.inWindow ? Window::Kind::Shown : Window::Kind::OffScreen,
                       .title = wish.screens.front(),
                       .width = wish.width,
                       .height = wish.height});
    bool sound = true;
    for (const std::string& what : wish.screens) {
        try {
            complaints.count = 0;
            take(wish, what, graphics);
            if (complaints.count) throw Mistake("the picture was taken, but see the lines above: something is missing");
        } catch (const Screens::NotInThisEdition& none) {
            log("{}: {}", what, none.what());
        } catch (const std::exception& error) {
            std::fprintf(stderr, "shot: %s: %s\n", what.c_str(), error.what());
            sound = false;
        }
    }
    return sound;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return takeAll(wishFrom({arguments + 1, arguments + count})) ? 0 : 1;
    } catch (const Mistake& mistake) {
        if (*mistake.what()) {
            std::fprintf(stderr, "shot: %s\n", mistake.what());
            return 1;
        }
        std::fputs(usage, stderr);
        for (const auto& [name, open] : Screens::all()) std::fprintf(stderr, "  %s\n", name.c_str());
        return 2;
    }
}
