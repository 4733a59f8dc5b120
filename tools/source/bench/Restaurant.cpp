// Measures the largest restaurant in full business, with all the controls of the main screen over it.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>

#include "../shot/Business.h"
#include "../shot/Sample.h"
#include "Felt.h"
#include "Painted.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/MyApp.h"
#include "app/Ways.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"
#include "rules/Ids.h"
#include "rules/formulas/Player.h"

using namespace engine;

namespace {

constexpr int room = player::roomAt(Max_CT_Level), guests = 60, highestLevel = 15;
constexpr int tableForEight = 1010204, tableForFour = 1010203, plant = 1010703;

// Rows of tables with plants between them, the kitchen at the back wall, a fountain in the corner.
std::vector<SamplePlace> furniture() {
    std::vector<SamplePlace> places{{1010801, room + 1, room - 3, 4}, {1010301, 17, 1}, {1010712, 1, 15}};
    for (int m : {1, 5, 9, 13}) places.push_back({1010403, m, 1});
    for (int m : {4, 8, 12, 16, 19, 20}) places.insert(places.end(), {{plant, m, 1}, {plant, m, 2}, {plant, m, 3}});
    for (int m : {1, 6, 11, 16}) {
        places.insert(places.end(), {{tableForEight, m, 5}, {tableForEight, m, 10}});
        for (int i = m; i < m + 4; ++i) places.insert(places.end(), {{plant, i, 9}, {plant, i, 14}});
        if (m > 1) places.insert(places.end(), {{tableForFour, m, 15}, {tableForFour, m + 2, 15}});
    }
    for (int i = 1; i <= room; ++i)
        places.insert(places.end(), {{plant, i, room}, {1010601, i, 0, 2}, {1010601, 0, i}});
    return places;
}

struct Restaurant {
    Restaurant() {
        setLogSink([](std::string_view) {});  // there is no server to report to
        game.loadModules();
        seedRandom(1);
        Sample::load(Sample::usual);
        RoleData->player_info.ct_level = Max_CT_Level;
        furnish(1010101, 1010501, furniture());
        for (auto& [id, piece] : CTAdornData->OnMap_Adorn_Data) piece.level = highestLevel;
        employSampleStaff(4, 5);
        MyApp->enterScene("MainScene");
        runSampleBusiness({8, 4, 8, 3, 7}, guests);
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

// Measures three minutes of full business, frame by frame.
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
    state.counters["screens painted"] = paintedBy([&] { restaurant.frame(); }).screens;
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

// Arranging the restaurant, with a table selected and in the spotlight.
void arrangingTheRestaurant(benchmark::State& state) {
    Restaurant restaurant;
    Ways::arranging();
    const auto table =
        std::ranges::find(CTTileData->Prop_info, tableForEight, [](const auto& item) { return item->node->prop_id; });
    (*table)->node->addCircleNode();
    for (int i = 0; i < 60; ++i) restaurant.frame();
    for (auto _ : state) restaurant.frame();
    state.counters["draw calls"] = graphics().renderer.drawCalls();
    state.counters["screens painted"] = paintedBy([&] { restaurant.frame(); }).screens;
}
BENCHMARK(arrangingTheRestaurant)->Unit(benchmark::kMillisecond)->Iterations(600);

// Finds the path from the door to the far corner, anew each time.
void pathAcrossTheRoom(benchmark::State& state) {
    const Restaurant restaurant;
    std::size_t cells = 0;
    for (auto _ : state) cells = A_star->findPath({room, room - 3}, {1, 4})->size();
    state.counters["cells"] = static_cast<double>(cells);
}
BENCHMARK(pathAcrossTheRoom)->Unit(benchmark::kMicrosecond);

}  // namespace
