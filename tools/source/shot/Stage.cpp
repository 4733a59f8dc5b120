#include "Stage.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>

#include "Business.h"
#include "Screens.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "engine/Clock.h"
#include "engine/Platform.h"
#include "engine/Random.h"
#include "engine/animation/Figure.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/ui/Panel.h"

using namespace engine;

namespace {

constexpr std::int64_t noon = 1'715'742'000;  // of Wednesday, 15 May 2024, in Seoul
constexpr double longestLoading = 30;

// The area that a node and all below it cover, in its parent's space.
std::optional<Rect> covered(const Node& node) {
    if (!node.isVisible()) return {};
    if (node.isClipping() || dynamic_cast<const Figure*>(&node)) return node.boundingBox();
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

bool isLoading(const Node& scene) {
    const Node* bar = scene.descendant("Image_loadingbg");
    return bar && bar->isShown();
}

}  // namespace

Stage::Device::Device() : folder(std::filesystem::temp_directory_path() / "stage-XXXXXX") { ::mkdtemp(folder.data()); }

Stage::Device::~Device() {
    standInClock = nullptr;
    http.standIn = nullptr;
    settings = Settings();
    platform = Platform();
    std::filesystem::remove_all(folder);
}

Stage::Stage(const Options& options)
    : loop(options.screen), game(loop, {.package = PROJECT_ROOT, .pictures = PICTURES, .writable = device.folder}) {
    if (!options.live) {
        standInClock = [this] { return noon + static_cast<std::int64_t>(loop.time()); };
        http.standIn = [](const auto&, const auto&) { return std::nullopt; };  // nobody ever answers
    }
    game.loadModules();
    seedRandom(1);
    Sample::load(options.sample);
    employSampleStaff(1, 1);  // otherwise an alert would tell at each opening why nobody comes

    auto scene = make<Panel>();
    scene->setSize(loop.screenSize());
    scene->setBackground({122, 158, 126});
    loop.enterScene(scene);
}

Stage::~Stage() = default;

bool Stage::show(const std::string& what) {
    if (const auto screen = Screens::all().find(what); screen != Screens::all().end())
        screen->second();
    else if (what.ends_with("Scene"))
        MyApp->enterScene(what);
    else if (!files.exists(what + ".xml") || !showLayout(what, *loop.scene()))
        return false;
    if (!what.starts_with("LoadingLayer")) waitForLoading(loop);
    return true;
}

void waitForLoading(Loop& loop) {
    // The loading screen comes up in the scene's first frames.
    loop.advance(0.05);
    while (isLoading(*loop.scene()) && loop.time() < longestLoading) loop.step(0.05);
}

void holdTipped(std::size_t number) {
    Loop::current()->scene()->after(0.5, [number] {
        std::vector<const Node*> things;
        const std::function<void(const Node&)> look = [&](const Node& node) {
            if (node.child("item_tip_watcher")) things.push_back(&node);
            for (const auto& child : node.children()) look(*child);
        };
        look(*Loop::current()->scene());
        const Size size = things.at(number)->size();
        Loop::current()->dispatcher.fingerDown(0, things.at(number)->toWorld({size.width / 2, size.height / 2}));
    });
}
