// Takes a picture of any screen, popup or layout, without a display, or opens it in a window.

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "Sample.h"
#include "Screens.h"
#include "app/Game.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Shell.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Panel.h"

using namespace engine;

namespace {

constexpr const char* usage =
    "shot OUT.png WHAT [--edition Korea|Japan|China] [--size 1560x720] [--after SECONDS] [--tap X,Y@SECONDS ...] "
    "[--live yes]\n"
    "shot --window WHAT [--edition …] [--size …]\n"
    "\n"
    "WHAT is a screen (see below), a scene such as MainScene, or a layout such as GonggongUI/Node_popup.\n"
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
    std::string out, what;
    int width = 1200, height = 800;
    double after = 1;
    bool inWindow = false, live = false;
    std::vector<Tap> taps;
};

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
            understood = value == "Korea" || value == "Japan" || value == "China";
            ::setenv("QV_COUNTRY", value.c_str(), 1);
        } else if (word == "--size") {
            understood = std::sscanf(value.c_str(), "%dx%d%c", &wish.width, &wish.height, &rest) == 2 &&
                         std::min(wish.width, wish.height) > 0 && std::max(wish.width, wish.height) <= 4096;
        } else if (word == "--after") {
            understood = std::sscanf(value.c_str(), "%lf%c", &wish.after, &rest) == 1;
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
    if (plain.size() != (wish.inWindow ? 1 : 2)) throw Mistake("");
    wish.out = plain.front(), wish.what = plain.back();
    std::ranges::stable_sort(wish.taps, {}, &Tap::second);
    return wish;
}

// Prints what the client logs, and remembers what was wrong with resources.
class Complaints {
public:
    Complaints() {
        setLogSink([this](std::string_view line) {
            std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
            for (const char* sign :
                 {"Picture missing", "Picture broken", "there is no layout", "there is no scene",
                  ".xml:", "No figure from", "No armature", "has no movement", "has no animation", "error in"}) {
                if (line.find(sign) != line.npos) return void(++count);
            }
        });
    }
    ~Complaints() { setLogSink(nullptr); }
    int count = 0;
};

// What a node and those below it cover, in its parent's space.
std::optional<Rect> covered(const Node& node) {
    if (!node.isVisible()) return {};
    std::optional<Rect> all;
    const auto add = [&](const Rect& more) {
        if (!all) return void(all = more);
        const double x = std::min(all->x, more.x), y = std::min(all->y, more.y);
        all = Rect{x, y, std::max(all->right(), more.right()) - x, std::max(all->top(), more.top()) - y};
    };
    if (node.size().width > 0 && node.size().height > 0) add(node.area());
    for (const auto& child : node.children()) {
        if (const auto below = covered(*child)) add(*below);
    }
    if (all) all = node.toParent().apply(*all);
    return all;
}

bool showLayout(const std::string& name, Node& scene) {
    const Ref<Node> plain = layouts.build(name).root;
    if (!plain) return false;
    const bool isScreen = plain->size().width >= 1200 || plain->descendant("Node_center");
    const LayoutMap map = isScreen ? QVutil->createSceneNode(name) : QVutil->createCellNode(name);
    scene.addChild(map.root);
    if (isScreen) return true;
    if (const auto area = covered(*map.root)) {  // cells have their origin anywhere: show them in the middle
        const Size screen = scene.size();
        map.root->setPosition((screen.width - area->width) / 2 - area->x, (screen.height - area->height) / 2 - area->y);
    }
    return true;
}

void show(const std::string& what, Node& scene) {
    if (const auto screen = Screens::all().find(what); screen != Screens::all().end()) return screen->second();
    if (what.ends_with("Scene")) return void(MyApp->enterScene(what));
    if (files.exists(what + ".xml") && showLayout(what, scene)) return;
    throw Mistake("there is neither a screen nor a layout " + what);
}

void pass(Loop& loop, double seconds, bool live) {
    if (!live) return loop.advance(seconds);
    constexpr double frame = 1.0 / 60;
    for (const double end = loop.time() + seconds; loop.time() < end;) {
        std::this_thread::sleep_for(std::chrono::duration<double>(frame));
        loop.step(frame);
    }
}

void take(const Wish& wish) {
    Complaints complaints;
    const auto writable = std::filesystem::temp_directory_path() / ("shot" + std::to_string(::getpid()));
    std::filesystem::create_directories(writable);
    Graphics graphics({.kind = wish.inWindow ? Window::Kind::Shown : Window::Kind::OffScreen,
                       .title = wish.what,
                       .width = wish.width,
                       .height = wish.height});
    Loop loop(graphics.window.size());
    Game game(loop, {.package = PROJECT_ROOT, .pictures = PICTURES, .writable = writable.string()});
    game.loadModules();
    seedRandom(1);  // the same picture each time
    loadSamplePlayer();

    auto scene = make<Panel>();
    scene->setSize(loop.screenSize());
    scene->setBackground({122, 158, 126});
    loop.enterScene(scene);
    show(wish.what, *scene);
    if (wish.inWindow) {
        Shell(graphics, loop).run();
        std::filesystem::remove_all(writable);
        return;
    }

    for (const Tap& tap : wish.taps) {
        pass(loop, tap.second - loop.time(), wish.live);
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
    pass(loop, wish.after - loop.time(), wish.live);
    graphics.renderer.begin(graphics.window.screen());
    loop.draw(graphics.renderer);
    graphics.renderer.end();
    log("drawn in {} calls", graphics.renderer.drawCalls());
    const bool saved = graphics.window.read().savePng(wish.out);
    std::filesystem::remove_all(writable);
    if (!saved) throw Mistake("cannot write " + wish.out);
    if (complaints.count) throw Mistake("the picture was taken, but see the lines above: something is missing");
}

}  // namespace

int main(int count, char** arguments) {
    try {
        take(wishFrom({arguments + 1, arguments + count}));
        return 0;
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
