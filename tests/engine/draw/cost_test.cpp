// Drawing skips work that isn't needed. That must not change the picture.
#include "engine/DrawTest.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/animation/Particles.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"

#include <zlib.h>

using namespace engine;

namespace {

struct CostTest : DrawTest {
    std::string file(const std::string& name, Color color, int side = 20) const {
        painted(side, side, [&](int, int) { return color; }).savePng(folder.path + name);
        return folder.path + name;
    }
    Picture screen() {
        return drawn([&] { loop.draw(renderer); });
    }

    TemporaryFolder folder;
    Loop loop{{width, height}};
};

struct Counted : Node {
    void draw(Renderer&, const Affine&, double) override { ++draws; }
    int draws = 0;
};

TEST_F(CostTest, OnlyWhatIsWhollyHiddenIsLeftOut) {
    struct Case {
        const char* what;
        std::function<void(Panel& layer, Image& backdrop)> change;
        bool hides;
    };
    for (const Case& test : std::vector<Case>{
             {"a backdrop", [](Panel&, Image&) {}, true},
             {"a plain fill", [](Panel& layer, Image& image) { layer.setBackground(red), image.setVisible(false); },
              true},
             {"hidden", [](Panel&, Image& image) { image.setVisible(false); }, false},
             {"fading in", [](Panel& layer, Image&) { layer.setOpacity(254); }, false},
             {"sliding in", [](Panel& layer, Image&) { layer.setPosition(0, 151); }, false},
             {"turned", [](Panel&, Image& image) { image.setRotation(45); }, false},
             {"clipped", [](Panel& layer, Image&) { layer.setSize({50, 50}), layer.setClipping(true); }, false},
             {"see-through", [](Panel&, Image& image) { image.load(plain({255, 0, 0, 254}, 400, 400)); }, false},
             {"a light", [](Panel&, Image& image) { image.setAdditive(true); }, false},
         }) {
        const auto scene = make<Counted>(), behind = make<Counted>(), before = make<Counted>();
        const auto layer = make<Panel>();
        const auto backdrop = make<Image>();
        layer->setSize({400, 400});
        backdrop->load(plain(red, 400, 400));
        backdrop->setPosition(width / 2, height / 2);
        layer->addChild(backdrop);
        scene->addChild(before, 1);
        scene->addChild(behind);
        scene->addChild(layer);
        loop.enterScene(scene);
        test.change(*layer, *backdrop);
        const Picture picture = screen();
        EXPECT_EQ(scene->draws + behind->draws, test.hides ? 0 : 2) << test.what;
        EXPECT_EQ(before->draws, 1) << test.what;
        if (test.hides) {
            EXPECT_THAT(picture.at(1, 1), Looks(red)) << test.what;
        }

        behind->draws = 0;
        layer->removeFromParent();
        screen();
        EXPECT_EQ(behind->draws, 1) << "after " << test.what;
    }
}

TEST_F(CostTest, FrostedGlassBlursWhatLiesBehindItAndLooksThereOnlyNowAndThen) {
    const auto panel = [](Color color, double opacity, Rect area) {
        const auto made = make<Panel>();
        made->setBackground(color, opacity);
        made->setPosition(area.x, area.y);
        made->setSize({area.width, area.height});
        return made;
    };
    const Rect whole{0, 0, 400, 400};
    const auto scene = make<Node>(), controls = make<Node>();
    const auto behind = make<Counted>();
    const auto left = panel(red, 255, {0, 0, 100, height});
    const auto glass = panel(black, 1, whole), upper = panel(blue, 128, whole);
    controls->addChild(panel(green, 255, {150, 0, 50, height}));
    controls->hideBehindShades();
    glass->addChild(panel(white, 255, {0, 0, 10, height}));
    for (const Ref<Node>& child : std::vector<Ref<Node>>{left, behind, controls, glass, upper}) scene->addChild(child);
    glass->setFrosted(true), upper->setFrosted(true);
    loop.enterScene(scene);

    EXPECT_GT(screen().at(180, 50).b, 20);
    upper->removeFromParent();
    for (int frame = 0; frame < 3; ++frame) {
        const Picture picture = screen();
        EXPECT_LT(picture.at(180, 50).g, 60) << "neither the controls";
        EXPECT_LT(picture.at(180, 50).b, 60) << "nor the glass that has gone";
        EXPECT_THAT(picture.at(9, 50), Looks(white));
        EXPECT_LT(picture.at(10, 50).b, 60) << "what lies on the glass is sharp, and throws no white beside it";
        EXPECT_THAT(picture.at(105, 50).r, testing::AllOf(testing::Gt(40), testing::Lt(200)));
    }
    EXPECT_EQ(behind->draws, 2);

    left->setVisible(false);
    for (int frame = 0; frame < 4; ++frame) screen();
    EXPECT_LT(screen().at(50, 50).r, 100);
    left->setVisible(true);
    glass->setFrosted(false);
    EXPECT_LT(screen().at(180, 50).g, 60) << "controls are gone behind a clear shade as well";
    EXPECT_GT(screen().at(99, 50).r, 240);
    glass->removeFromParent();
    EXPECT_THAT(screen().at(180, 50), Looks(green));
}

TEST_F(CostTest, RepaintingOnlyChangesGivesTheSamePicture) {
    const Frame ground =
        graphics->textures.frame(painted(50, 50, [](int x, int y) { return (x + y) % 3 ? green : blue; }));
    Frame figure = plain({255, 0, 0, 128}, 30, 30);
    Vec2 at{10, 10};
    bool shown = true, inFront = true;
    const auto draw = [&] {
        renderer.sprite(ground, {}, {0, 0, 150, height});
        if (!inFront) renderer.sprite(figure, {}, {at.x, at.y, 30, 30});
        renderer.rectangle({}, {60, 0, 40, height}, white);
        if (shown && inFront) renderer.sprite(figure, {}, {at.x, at.y, 30, 30});
    };
    for (const auto& [what, change] : std::vector<std::pair<const char*, std::function<void()>>>{
             {"the first", [] {}},
             {"moved", [&] { at = {50.5, 33}; }},
             {"the order", [&] { inFront = false; }},
             {"the order again", [&] { inFront = true; }},
             {"another picture in the same place", [&] { figure = {}, figure = plain({0, 0, 255, 200}, 30, 30); }},
             {"over nothing", [&] { at = {165, 65}; }},
             {"gone", [&] { shown = false; }}}) {
        change();
        EXPECT_TRUE(renderer.repaint(graphics->window.screen(), draw)) << what;
        const Picture repainted = graphics->window.read();
        EXPECT_TRUE(repainted.pixels == drawn(draw).pixels) << what;
    }
    EXPECT_FALSE(renderer.repaint(graphics->window.screen(), draw));
}

TEST_F(CostTest, PicturesDecodedAheadHaveTheirSizeAtOnceAndShowWhenTheyArrive) {
    const LogCapture log;
    Textures textures;
    textures.decodeAhead();
    const std::string cut = file("cut.png", blue);
    files.write(cut, files.read(cut).substr(0, 50));
    const Frame small = textures.frame(file("small.png", red)), large = textures.frame(file("large.png", green, 900)),
                broken = textures.frame(cut);
    EXPECT_EQ(large.size(), (Size{900, 900}));
    const auto all = [&] {
        return drawn(
            [&] {
                double x = -20;
                for (const Frame& frame : {small, large, broken}) renderer.sprite(frame, {}, {x += 20, 0, 20, height});
            },
            white);
    };
    EXPECT_THAT(all().at(30, 5), Looks(white)) << "not what lay in its place before";
    ASSERT_TRUE(textures.receive(60));
    const Picture picture = all();
    EXPECT_THAT(picture.at(10, 5), Looks(red));
    EXPECT_THAT(picture.at(30, 5), Looks(green));
    EXPECT_THAT(picture.at(50, 5), Looks(white));
    EXPECT_THAT(log.lines, testing::ElementsAre(testing::HasSubstr("Picture broken")));
}

TEST_F(CostTest, NoScreenBeginsWithoutItsGround) {
    Textures textures;
    textures.decodeAhead();
    Renderer own(textures);
    const Frame ground = textures.frame(file("ground.png", green, 900));
    own.begin(graphics->window.screen());
    own.sprite(ground, {}, {0, 0, width, height});
    own.end();
    EXPECT_THAT(graphics->window.read().at(100, 50), Looks(green));
}

TEST_F(CostTest, TheBudgetCostsTheOldestPicturesThatNobodyHolds) {
    Textures textures;
    const std::string bytes = files.read(file("backdrop.png", red, 900));
    std::string reads;
    textures.read = [&](const std::string& path) { return reads += path, bytes; };
    textures.budget = 3 * 900 * 900 * 4;
    const Frame held = textures.frame("h");
    for (const char* path : {"a", "b", "a", "c", "a", "h", "b"}) textures.frame(path);
    EXPECT_EQ(reads, "habcb");
    EXPECT_EQ(textures.bytes(), textures.budget);
}

TEST_F(CostTest, DenseArtHasItsSizeInUnitsOnEveryScreen) {
    painted(40, 40, [](int x, int) { return x < 20 ? red : blue; }).savePng(folder.path + "dense.png");
    std::string chunk("pHYs\0\0\0\2\0\0\0\2\0", 13);
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), 13);
    for (const int shift : {24, 16, 8, 0}) chunk += char(sum >> shift);
    const std::string bytes = files.read(folder.path + "dense.png").insert(33, std::string("\0\0\0\x09", 4) + chunk);
    Textures textures;
    textures.read = [&](const std::string&) { return bytes; };
    const Frame frame = textures.frame("dense");
    EXPECT_EQ(frame.size(), (Size{20, 20}));
    EXPECT_TRUE(textures.areTooCoarse(2));
    for (const double pixelsPerUnit : {1, 2}) {
        textures.renew(pixelsPerUnit);  // as when the window moves to another screen
        const Picture kept = renderer.read(frame.cut({10, 0, 10, 20}));
        EXPECT_EQ(kept.width, 10 * pixelsPerUnit);
        EXPECT_THAT(kept.at(0, 0), Looks(blue));
    }
}

TEST_F(CostTest, ParticlesOfALayoutFlyBrightenAndEnd) {
    const Value::Map sparks{{"picture", file("spark.png", red)},
                            {"rate", 10},
                            {"duration", 1.05},
                            {"life", 2},
                            {"angle", 90},
                            {"speed", 40},
                            {"size", 10}};
    files.write(folder.path + "sparks.plist", toPropertyList(sparks));
    files.write(folder.path + "sparks.xml", "<Particles at='20 50' scale='2' src='" + folder.path + "sparks.plist'/>");
    const Files before = std::exchange(files, Files(folder.path, ""));
    loop.enterScene(layouts.build("sparks").root);
    files = before;
    const auto& particles = dynamic_cast<Particles&>(*loop.scene());
    loop.advance(1.5);
    EXPECT_EQ(particles.count(), 10u);
    const Picture picture = drawn([&] { loop.draw(renderer); }, blue);
    EXPECT_THAT(picture.at(100, 50), Looks(Color{255, 0, 255}));
    EXPECT_THAT(picture.at(20, 50), Looks(blue));
    loop.advance(2);
    EXPECT_EQ(particles.count(), 0u);
}

}  // namespace
