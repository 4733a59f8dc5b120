#include "Felt.h"

#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "Sample.h"
#include "Screens.h"
#include "Stage.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/MyApp.h"
#include "engine/Log.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
thread_local std::size_t allocations = 0;
}

void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

constexpr double frameTime = 1.0 / 60;
const Window::Options phoneScreen{.width = 2340, .height = 1080};
using Open = std::function<void()>;

struct Cost {
    double ms = 0;
    std::size_t allocations = 0;
};

Cost frame(const Open& input = nullptr) {
    const Cost before{processorMs(), allocations};
    Loop& loop = *Loop::current();
    loop.step(frameTime, frameTime, input);
    graphics().renderer.begin(graphics().window.screen());
    loop.draw(graphics().renderer);
    graphics().renderer.end();
    return {processorMs() - before.ms, allocations - before.allocations};
}

// Returns the longest frame. Runs at the pace of a display, so that the decoding of pictures gets as much time as in a
// game.
double longestOf(int frames, const Open& first = nullptr) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) {
        const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(frameTime);
        longest = std::max(longest, frame(i == 0 ? first : nullptr).ms);
        std::this_thread::sleep_until(next);
    }
    return longest;
}

// The median of many frames, as some cost more: now and then a clock ticks or a figure sets out.
Cost stillFrame() {
    std::vector<Cost> frames(301);
    for (Cost& cost : frames) cost = frame();
    const auto middle = [&](auto member) {
        std::ranges::sort(frames, {}, member);
        return frames[frames.size() / 2].*member;
    };
    return {middle(&Cost::ms), middle(&Cost::allocations)};
}

void report(const std::string& name, const Open& open, int seconds = 2) {
    const double longest = longestOf(seconds * 60, open);
    const Cost still = stillFrame();
    std::printf("%-24s %11.1f ms %11.3f ms %12zu %11d %8zu MB\n", name.c_str(), longest, still.ms, still.allocations,
                graphics().renderer.drawCalls(), graphics().textures.bytes() >> 20);
}

void reportOverTheRestaurant(const std::string& name) {
    for (const char* time : {"", ", again"}) {
        const std::size_t before = Loop::current()->scene()->children().size();
        report(name + time, Screens::all().at(name));
        while (Loop::current()->scene()->children().size() > before)
            Loop::current()->scene()->children().back()->removeFromParent();
        frame();
    }
}

void reportMemory() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with("VmRSS")) std::printf("  memory after start: %s\n", line.c_str() + 6);
    }
}

Game::Folders unusedFolders() {
    Game::Folders folders = gameFolders();
    folders.writable = std::filesystem::temp_directory_path() / ("bench" + std::to_string(::getpid()));
    return folders;
}

// Measures the start in a process of its own, which has opened no font and read no file yet.
void reportStartOf(const Edition& edition) {
    std::fflush(stdout);
    if (const pid_t child = ::fork()) return void(::waitpid(child, nullptr, 0));
    ::setenv("QV_COUNTRY", edition.name.data(), 1);
    Graphics phone(phoneScreen);
    phone.textures.decodeAhead();
    Loop loop(phone.window.size());
    const Game::Folders folders = unusedFolders();
    Game game(loop, folders);
    std::printf("start of the %s edition, to its first frame: %.1f ms\n", edition.name.data(),
                frame([&] { game.start(); }).ms);
    std::fflush(stdout);
    std::filesystem::remove_all(folders.writable);
    ::_exit(0);
}

void openEveryScreen() {
    std::size_t most = 0, opened = 0;
    for (const auto& [name, open] : Screens::all()) {
        Stage stage({.screen = graphics().window.size()});
        try {
            stage.show(name);
        } catch (const Screens::NotInThisEdition&) {
            continue;
        }
        ++opened;
        Loop::current()->advance(1);
        frame();
        while (!graphics().textures.receive(1)) {
        }
        most = std::max(most, graphics().textures.bytes());
    }
    std::printf("textures while all %zu screens are opened in turn: %zu MB at most\n", opened, most >> 20);
}

}  // namespace

double processorMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void reportWhatIsFelt() {
    const LogCapture quiet;
    for (const Edition& edition : editions) reportStartOf(edition);
    const Game::Folders folders = unusedFolders();
    {
        Graphics phone(phoneScreen);
        phone.textures.decodeAhead();
        Loop loop(phone.window.size());
        Game game(loop, folders);
        std::printf("%-24s %14s %14s %12s %11s %11s\n", "", "longest frame", "still frame", "allocations", "draw calls",
                    "textures");
        report("start", [&] { game.start(); });
        reportMemory();
        Sample::load(Sample::usual);
        report("MainScene", [] { MyApp->enterScene("MainScene"); }, 6);  // long enough to get past its loading screen
        for (const char* screen : {"MenuSceneLayer", "PetSceneLayer"}) reportOverTheRestaurant(screen);
    }
    std::filesystem::remove_all(folders.writable);
    const Graphics phone(phoneScreen);  // without decodeAhead(): screens wait for their pictures
    openEveryScreen();
}
