// Reports what our own code costs, with every call to the graphics driver replaced by an empty one.
#include <benchmark/benchmark.h>

#include <fstream>

#include "Felt.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/MyApp.h"
#include "app/Ways.h"
#include "app/public/CTGuideManage.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "rules/Ids.h"
#include "rules/formulas/Player.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr double frameTime = 1.0 / 60;

void drawFrame(Loop& loop) {
    Renderer& renderer = graphics().renderer;
    loop.step(frameTime);
    renderer.begin(graphics().window.screen());
    loop.draw(renderer);
    renderer.end();
}

// 2,000 moving sprites of 200 pictures.
void movingSprites(benchmark::State& state) {
    Loop loop;
    auto scene = make<Node>();
    std::vector<Frame> pictures;
    for (int i = 0; i < 200; ++i) {
        Picture picture{64, 64, std::vector<std::uint8_t>(64 * 64 * 4, std::uint8_t(i))};
        pictures.push_back(graphics().textures.frame(picture));
    }
    for (int i = 0; i < 2000; ++i) {
        auto sprite = make<Image>();
        sprite->load(pictures[i % pictures.size()]);
        sprite->setPosition(randomBetween(0, 1200), randomBetween(0, 800));
        sprite->run(forever(sequence(moveBy(1, {50, 20}), moveBy(1, {-50, -20}))));
        scene->addChild(sprite);
    }
    loop.enterScene(scene);
    for (auto _ : state) drawFrame(loop);
    state.counters["draw calls"] = graphics().renderer.drawCalls();
}
BENCHMARK(movingSprites)->Unit(benchmark::kMillisecond);

// 1,000 widgets of a layout file, built and dropped again.
void layoutOfThousand(benchmark::State& state) {
    Loop loop;
    std::ofstream out(files.writablePath() + "bench.xml");
    out << "<Node size='1200 800'>";
    for (int i = 0; i < 250; ++i) {
        out << "<Panel name='row' at='0 " << i << "' size='400 60'><Image name='icon' at='30 30' size='50 50'/>"
            << "<Text name='Text_name_N' at='200 30' text='김치볶음밥 " << i << "' fontsize='22'/>"
            << "<Button name='Button_buy' at='350 30' size='90 40'/></Panel>";
    }
    out << "</Node>";
    out.close();
    files.addSearchPathInFront(files.writablePath());
    std::size_t rows = 0;
    for (auto _ : state) {
        rows = layouts.build("bench").root->children().size();
        Object::freeReleased();
    }
    state.counters["rows"] = static_cast<double>(rows);
}
BENCHMARK(layoutOfThousand)->Unit(benchmark::kMillisecond);

// A text as long as the longest terms of use.
void longText(benchmark::State& state) {
    std::string text;
    while (text.size() < 38 * 1024) text += "이 약관은 서비스 이용에 관한 조건과 절차, 권리와 의무를 정합니다. ";
    TextStyle style;
    style.area = {700, 0};
    for (auto _ : state) benchmark::DoNotOptimize(TextLayout(text, style).size());
}
BENCHMARK(longText)->Unit(benchmark::kMillisecond);

// Measures how long it takes to read and index all static tables, as at the start of the game.
void staticTables(benchmark::State& state) {
    const LogCapture quiet;
    for (auto _ : state) ConfigDataModule().init();
}
BENCHMARK(staticTables)->Unit(benchmark::kMillisecond);

// Measures the frame in which "fill all" lays the largest floor. It includes updating the totals on the arranging
// screen.
void fillingTheLargestFloor(benchmark::State& state) {
    constexpr int tile = 1010101;
    const LogCapture quiet;
    Loop loop;
    Game game(loop, gameFolders());
    game.loadModules();
    ConfigData->init();
    RoleData->player_info.guide = CTGuideManageModule::Finished;
    CTTileData->Tile_M = CTTileData->Tile_N = player::roomAt(Max_CT_Level);
    CTAdornData->OnMap_Adorn_Data[1] = {.id = 1, .config_id = tile, .m = 1, .n = 1};
    std::vector<wire::ShopGoodsData> offer(1);
    offer[0].set_goods_id(ConfigData->st_shop.find(Adorn_Type).front().goods_id);
    ShopData->addShopData(Adorn_Type, offer);
    MyApp->enterScene("MainScene");
    Ways::arranging();
    for (auto _ : state) {
        state.PauseTiming();
        CTAdornData->CancelPreviewData();
        loop.advance(4);
        CTTileData->floor_info.front()->addCircleNode();
        drawFrame(loop);
        state.ResumeTiming();
        CTChangeCircle::current()->TouchOneForAll();
        drawFrame(loop);
    }
    state.counters["tiles"] = static_cast<double>(CTTileData->floor_info.size());
}
BENCHMARK(fillingTheLargestFloor)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace

int main(int count, char** arguments) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    benchmark::Initialize(&count, arguments);
    const std::string filter = benchmark::GetBenchmarkFilter();
    if (filter.empty() || filter == "felt") reportWhatIsFelt();  // first, while nothing is cached
    if (filter == "felt") return 0;
    const auto folders = gameFolders();
    files = Files(folders.package, folders.writable);
    benchmark::RunSpecifiedBenchmarks();
}
