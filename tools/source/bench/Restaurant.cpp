// The largest restaurant in full business, under the whole main screen.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>

#include "../shot/Business.h"
#include "../shot/Sample.h"
#include "Felt.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/MyApp.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr int room = 20, guests = 36;

std::vector<SamplePlace> furniture() {
    std::vector<SamplePlace> places{{1010801, room + 1, room - 3, 4}, {1010301, 18, 1}};
    for (int m = 1; m <= 13; m += 4) places.push_back({1010403, m, 1});
    for (int m = 2; m <= 17; m += 3) places.insert(places.end(), {{1010203, m, 5}, {1010203, m, 10}});
    for (int m = 2; m <= 16; m += 2) places.push_back({1010202, m, 15});
    for (int i = 1; i <= room; ++i)
        places.insert(places.end(), {{1010703, i, room}, {1010601, i, 0, 2}, {1010601, 0, i}});
    for (int n = 1; n <= 15; ++n) places.push_back({1010703, room, n});
    return places;
}

struct Restaurant {
    Restaurant() {
        setLogSink([](std::string_view) {});  // there is no server to report to
        game.loadModules();
        seedRandom(1);
        Sample::load(Sample::usual);
        furnish(room, 1010101, 1010501, furniture());
        employSampleStaff(4, 5);
        MyApp->enterScene("MainScene");
        runSampleBusiness({4, 2, 3, 2}, guests);
        pass(120);
    }
    ~Restaurant() { setLogSink(nullptr); }

    void pass(int seconds) {
        for (int step = 0; step < seconds * 10; ++step) loop.step(0.1);
    }
    void frame() {
        loop.step(1.0 / 60);
        graphics().renderer.begin(graphics().window.screen());
        loop.draw(graphics().renderer);
        graphics().renderer.end();
    }
    static double figures() {
        auto count = std::ssize(CTSearchPath->staffFigures());
        for (const auto& [group_id, team] : CTSearchCenter->teams())
            count += std::ranges::count_if(team.members, [](const auto& guest) { return guest.walker->isRunning(); });
        return static_cast<double>(count);
    }

    Loop loop{{1560, 720}};
    Game game{loop, gameFolders()};
};

// Three minutes, frame by frame.
void runningRestaurant(benchmark::State& state) {
    Restaurant restaurant;
    for (int i = 0; i < 600; ++i) restaurant.frame();
    double longest = 0, figures = 0;
    int calls = 0;
    for (auto _ : state) {
        const double begun = processorMs();
        restaurant.frame();
        longest = std::max(longest, processorMs() - begun);
        calls = std::max(calls, graphics().renderer.drawCalls());
        figures += Restaurant::figures();
    }
    state.counters["longest ms"] = longest;
    state.counters["draw calls"] = calls;
    state.counters["figures"] = {figures, benchmark::Counter::kAvgIterations};
    state.counters["decorations"] = static_cast<double>(CTAdornData->OnMap_Adorn_Data.size());
}
BENCHMARK(runningRestaurant)->Unit(benchmark::kMillisecond)->Iterations(3 * 60 * 60);

void eightHoursOfBusiness(benchmark::State& state) {
    Restaurant restaurant;
    const auto megabytes = [] { return static_cast<double>(mallinfo2().uordblks) / (1 << 20); };
    for (auto _ : state) {
        for (int hour = 1; hour <= 8; ++hour) {
            restaurant.pass(3600);
            if (hour == 1 || hour % 4 == 0) state.counters[formatted("MB after {} h", hour)] = megabytes();
        }
    }
    state.counters["figures"] = Restaurant::figures();
}
BENCHMARK(eightHoursOfBusiness)->Unit(benchmark::kSecond)->Iterations(1);

// From the door to the far corner, found anew each time.
void pathAcrossTheRoom(benchmark::State& state) {
    const Restaurant restaurant;
    std::size_t cells = 0;
    for (auto _ : state) cells = A_star->findPath({room, room - 3}, {1, 4})->size();
    state.counters["cells"] = static_cast<double>(cells);
}
BENCHMARK(pathAcrossTheRoom)->Unit(benchmark::kMicrosecond);

}  // namespace
