#include <SDL.h>

#include <cmath>
#include <fstream>

#include "engine/DrawTest.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/draw/Decoding.h"
#include "engine/draw/Program.h"
#include "engine/files/Files.h"
#include "engine/text/TextLayout.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST(Screen, IsWideEnoughForTheLayoutsAndGetsBarsBeyondPhonesAndTablets) {
    struct Case {
        int width, height;
        Size visible;
        Rect viewport;
    };
    const Case cases[] = {
        {1200, 800, {1200, 800}, {0, 0, 1200, 800}},      // as designed
        {2048, 1536, {1200, 900}, {0, 0, 2048, 1536}},    // a tablet
        {1000, 1000, {1200, 900}, {0, 125, 1000, 750}},   // bars above and below
        {1280, 768, {1200, 720}, {0, 0, 1280, 768}},      // 5:3
        {1920, 1080, {1280, 720}, {0, 0, 1920, 1080}},    // wider ones see more at the sides
        {2340, 1080, {1560, 720}, {0, 0, 2340, 1080}},    // a long phone
        {3000, 1080, {1560, 720}, {330, 0, 2340, 1080}},  // bars at the sides
        {0, 0, {1200, 900}, {0, 0, 1, 1}},                // a window being closed
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::to_string(c.width) + " x " + std::to_string(c.height));
        const Screen screen = screenFor(c.width, c.height);
        EXPECT_EQ(screen.visible, c.visible);
        EXPECT_EQ(screen.viewport, c.viewport);
    }
    const Screen barred = screenFor(3000, 1080);
    EXPECT_EQ(barred.toDesign({330, 1080}), (Vec2{0, 0}));
    EXPECT_EQ(barred.toDesign({2670, 0}), (Vec2{1560, 720}));
    EXPECT_LT(barred.toDesign({100, 500}).x, 0) << "in the bar";
    EXPECT_EQ(fitted({1200, 800}, 1600, 800).viewport, (Rect{200, 0, 1200, 800})) << "resized while the game runs";
}

TEST(Window, ShowsWholeWithItsFrameOnASmallDisplay) {
    constexpr int titleBar = 41, sides = 10;  // the largest window frame that we have met
    const Window large({.kind = Window::Kind::Shown, .width = 5000, .height = 5000});
    SDL_Rect display, place;
    SDL_GetDisplayBounds(0, &display);
    SDL_GetWindowPosition(large.handle(), &place.x, &place.y);
    SDL_GetWindowSize(large.handle(), &place.w, &place.h);
    EXPECT_GE(place.x, display.x);
    EXPECT_GE(place.y, display.y);
    EXPECT_LE(place.x + place.w + sides, display.x + display.w);
    EXPECT_LE(place.y + place.h + titleBar, display.y + display.h);
    const Window small({.kind = Window::Kind::Shown, .width = 900, .height = 600});
    EXPECT_EQ(small.windowPoints(), (Size{900, 600})) << "as it was left";
}

TEST_F(DrawTest, TintOpacityAndAlphaMixWithWhatLiesBehind) {
    const Frame half = plain({200, 100, 50, 128}), solid = plain(white);
    const Picture picture = drawn(
        [&] {
            renderer.sprite(half, {}, {0, 0, 10, 10});
            renderer.sprite(solid, {}, {10, 0, 10, 10}, {100, 200, 0}, 0.5);
            renderer.sprite(plain(red), {}, {20, 0, 10, 10}, {}, 1, {.additive = true});
            renderer.rectangle(Affine::translation({30, 0}), {0, 0, 10, 10}, {0, 0, 255, 128}, 0.5);
        },
        {0, 0, 100});
    EXPECT_THAT(picture.at(5, 95), Looks(Color{100, 50, 75}));
    EXPECT_THAT(picture.at(15, 95), Looks(Color{50, 100, 50}));
    EXPECT_THAT(picture.at(25, 95), Looks(Color{255, 0, 100}));
    EXPECT_THAT(picture.at(35, 95), Looks(Color{0, 0, 139}));
    EXPECT_THAT(picture.at(45, 95), Looks(Color{0, 0, 100}));
}

TEST_F(DrawTest, NineSliceKeepsItsCornersAndStretchesTheRest) {
    // Corners of 10 × 10 in four colours, a white middle.
    const Frame frame = graphics->textures.frame(painted(30, 30, [](int x, int y) {
        const bool corner = (x < 10 || x >= 20) && (y < 10 || y >= 20);
        return !corner ? white : y < 10 ? (x < 10 ? red : green) : x < 10 ? blue : Color{255, 255, 0};
    }));
    const Rect middle{10, 10, 10, 10};
    Picture picture = drawn([&] { renderer.nineSlice(frame, middle, {}, {0, 0, 100, 60}); });
    EXPECT_THAT(picture.at(9, 49), Looks(red));
    EXPECT_THAT(picture.at(90, 40), Looks(green));
    EXPECT_THAT(picture.at(0, 99), Looks(blue));
    EXPECT_THAT(picture.at(20, 45), Looks(white));
    EXPECT_THAT(picture.at(80, 95), Looks(white));
    EXPECT_THAT(picture.at(100, 70), Looks(black));

    picture = drawn([&] {
        renderer.nineSlice(frame, middle, {}, {0, 0, 100, 60}, {}, 1, {.flipX = true});
        renderer.nineSlice(frame, middle, {}, {110, 0, 10, 60});  // narrower than two corners
    });
    EXPECT_THAT(picture.at(5, 45), Looks(green));
    EXPECT_THAT(picture.at(112, 45), Looks(red));
    EXPECT_THAT(picture.at(117, 45), Looks(green));
}

TEST_F(DrawTest, CentredPicturesOfOddSizeStaySharp) {
    const Frame checks =
        graphics->textures.frame(painted(5, 5, [](int x, int y) { return (x + y) % 2 ? white : red; }));
    const Picture picture = drawn([&] {
        renderer.sprite(checks, Affine::translation({20, 20}), {-2.5, -2.5, 5, 5});
        renderer.nineSlice(checks, {2, 2, 1, 1}, {-1, 0, 0, 1, 50, 20}, {-2.5, -2.5, 5, 5});
    });
    for (const int x : {18, 48})
        for (int i = 0; i < 5; ++i) EXPECT_THAT(picture.at(x + i, 79), Looks(i % 2 ? white : red)) << x + i;
}

TEST_F(DrawTest, ClipsNestUnderScaleAndTurn) {
    const double diagonal = std::sqrt(0.5);
    const Affine turned{diagonal, diagonal, -diagonal, diagonal, 150, 20};  // a square standing on its corner
    const Picture picture = drawn([&] {
        renderer.pushClip(Affine::scaling(2, 2), {10, 10, 20, 20});  // 20 to 60
        renderer.pushClip({}, {0, 0, 40, 200});
        renderer.sprite(plain(red), {}, {0, 0, 200, 100});
        EXPECT_TRUE(renderer.shows({}, {30, 30, 5, 5}));
        EXPECT_FALSE(renderer.shows({}, {45, 30, 5, 5}));
        renderer.popClip();
        renderer.rectangle({}, {50, 0, 100, 100}, green);
        renderer.popClip();
        renderer.pushClip(turned, {0, 0, 40, 40});
        renderer.rectangle({}, {100, 0, 100, 100}, blue);
        renderer.popClip();
        renderer.rectangle({}, {0, 0, 5, 5}, white);
    });
    const auto at = [&](int x, int y) { return picture.at(x, height - 1 - y); };
    EXPECT_THAT(at(19, 30), Looks(black));
    EXPECT_THAT(at(20, 20), Looks(red));
    EXPECT_THAT(at(39, 59), Looks(red));
    EXPECT_THAT(at(40, 30), Looks(black));
    EXPECT_THAT(at(30, 60), Looks(black));
    EXPECT_THAT(at(59, 30), Looks(green));
    EXPECT_THAT(at(60, 30), Looks(black));
    EXPECT_THAT(at(150, 22), Looks(blue));
    EXPECT_THAT(at(130, 48), Looks(blue));
    EXPECT_THAT(at(130, 25), Looks(black)) << "inside the square's bounds, outside the square";
    EXPECT_THAT(at(2, 2), Looks(white));
    EXPECT_EQ(renderer.drawCalls(), 1) << "clips must not break up the drawing";
}

TEST_F(DrawTest, AClipFadesTowardsItsEndsAndOnlyThere) {
    const Affine twice = Affine::scaling(2, 2);
    const Picture picture = drawn([&] {
        renderer.pushClip(twice, {0, 0, 20, 50});
        renderer.fadeClip(twice, {0, 10}, {0, 45}, 10, 5);
        renderer.rectangle({}, {0, 0, 20, 100}, white);  // one piece through both fades
        renderer.pushClip({}, {20, 0, 20, 100});
        renderer.rectangle({}, {0, 0, 200, 100}, red);
        renderer.popClip();
        renderer.popClip();
        renderer.rectangle({}, {60, 0, 20, 100}, white);
    });
    const auto at = [&](int x, int y) { return picture.at(x, height - 1 - y); };
    for (const auto& [y, shade] : {std::pair{0, 6}, {10, 134}, {20, 255}, {89, 255}, {95, 115}})
        for (const int x : {10, 30}) EXPECT_NEAR(at(x, y).r, shade, 2) << x << " " << y;
    EXPECT_THAT(at(70, 0), Looks(white));
}

TEST_F(DrawTest, ProgramsOfASpriteIgnoreTintAndOpacity) {
    LogCapture log;
    const char* vertex = R"(attribute vec4 position; attribute vec2 texCoord; attribute vec4 color;
        uniform mat4 projection; varying vec2 uv;
        void main() { gl_Position = projection * position; uv = texCoord; })";
    const Effect grey{std::make_shared<Program>(Program::Kind::Grey), {}};
    const Effect swapped{
        renderer.program("swap", vertex, R"(varying vec2 uv; uniform sampler2D picture; uniform float add;
        void main() { gl_FragColor = texture2D(picture, uv).bgra + vec4(0.0, add, 0.0, 0.0); })"),
        {{"add", {0.2f}}}};
    const Effect faulty{renderer.program("faulty", vertex, "void main() { nonsense }"), {}};
    const Frame half = plain({255, 0, 0, 128});
    const Picture picture = drawn([&] {
        renderer.sprite(half, {}, {0, 0, 10, 10}, green, 0.1, {.effect = &grey});
        renderer.sprite(plain(red), {}, {10, 0, 10, 10}, green, 0.1, {.effect = &swapped});
        renderer.sprite(plain(red), {}, {20, 0, 10, 10}, white, 0.5, {.grey = true});
        renderer.sprite(plain(red), {}, {30, 0, 10, 10}, green, 0.1, {.effect = &faulty});
    });
    EXPECT_THAT(picture.at(5, 95), Looks(Color{38, 38, 38}));
    EXPECT_THAT(picture.at(15, 95), Looks(Color{0, 51, 255}));
    EXPECT_THAT(picture.at(25, 95), Looks(Color{38, 38, 38}));
    EXPECT_THAT(picture.at(35, 95), Looks(red));
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("program faulty")));
}

TEST_F(DrawTest, PicturesOnOnePageStayApartAndWhole) {
    const TemporaryFolder folder;
    const auto file = [&](const char* name, Color color) {
        const std::string path = folder.path + name;
        painted(20, 20, [&](int, int) { return color; }).savePng(path);
        return path;
    };
    Textures& textures = graphics->textures;
    const std::string redFile = file("red.png", red), blueFile = file("blue.png", blue);
    const Frame kept = textures.frame(redFile);
    EXPECT_EQ(kept, textures.frame(redFile));
    textures.frame(blueFile);
    textures.dropUnused();
    const Frame green1 = plain(green, 20, 20), green2 = plain(green, 20, 20);  // where the blue one was
    EXPECT_EQ(kept, textures.frame(redFile));
    const Picture picture = drawn([&] {
        renderer.sprite(kept, {}, {0.5, 0.5, 70, 70});
        renderer.sprite(textures.frame(blueFile), {}, {100, 0, 70, 70});
    });
    for (int i = 1; i < 70; ++i) ASSERT_THAT(picture.at(i, 99 - i), Looks(red)) << "mixed with a neighbour at " << i;
    EXPECT_THAT(picture.at(101, 98), Looks(blue));
}

TEST_F(DrawTest, MissingAndBrokenPicturesAreLoggedOnceAndDrawNothing) {
    const TemporaryFolder folder;
    const std::string broken = folder.path + "broken.png", late = folder.path + "late.png";
    std::ofstream(broken) << "no picture";
    LogCapture log;
    Textures& textures = graphics->textures;
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(textures.frame(broken));
        EXPECT_FALSE(textures.frame(late));
        EXPECT_FALSE(textures.frame(""));
    }
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr(broken), HasSubstr(late)));
    painted(3, 2, [](int, int) { return red; }).savePng(late);
    EXPECT_EQ(textures.frame(late).size(), (Size{3, 2})) << "downloaded meanwhile";
    drawn([&] { renderer.nineSlice({}, {}, {}, {0, 0, 10, 10}); });
}

TEST_F(DrawTest, SomebodysOwnPictureIsAsLargeAsThePaintedOne) {
    const TemporaryFolder art, own;
    paintedPictures = art.path;
    files.setSearchPaths({own.path, art.path});
    painted(20, 10, [](int, int) { return red; }).savePng(art.path + "button.png");
    painted(80, 40, [](int, int) { return blue; }).savePng(own.path + "button.png");
    const Frame button = graphics->textures.frame("button.png");
    EXPECT_EQ(button.size(), (Size{20, 10}));
    EXPECT_THAT(drawn([&] { renderer.sprite(button, {}, {0, 0, 20, 10}); }).at(5, 95), Looks(blue));
    paintedPictures.clear();
    files = Files();
}

TEST_F(DrawTest, CapturesStayUprightAndTransparentAndCanBeBlurred) {
    Frame captured;
    const Picture picture = drawn([&] {
        renderer.rectangle({}, {0, 0, 200, 100}, blue);
        renderer.pushClip({}, {0, 0, 100, 100});
        captured = renderer.capture({40, 20}, 2, [&] {
            renderer.rectangle({}, {0, 10, 20, 10}, red);
            renderer.rectangle({}, {0, 0, 20, 10}, green, 0.5);
        });
        renderer.sprite(captured, {}, {80, 0, 40, 20});
        renderer.popClip();
        renderer.sprite(captured, {}, {150, 0, 40, 20});
    });
    EXPECT_THAT(picture.at(85, 82), Looks(red));
    EXPECT_THAT(picture.at(85, 95), Looks(Color{0, 128, 127}));
    EXPECT_THAT(picture.at(105, 95), Looks(blue)) << "cut by the clip that was open before";
    EXPECT_THAT(picture.at(175, 95), Looks(blue)) << "nothing was drawn there";

    const Picture read = renderer.read(captured);
    ASSERT_EQ(read.width, 80);
    EXPECT_THAT(read.at(5, 5), Looks(red));
    EXPECT_THAT(read.at(5, 35), Looks(Color{0, 255, 0, 128}));
    EXPECT_THAT(read.at(75, 5), Looks(Color{0, 0, 0, 0}));

    const Frame dot = graphics->textures.frame(
        painted(41, 41, [](int x, int y) { return std::abs(x - 20) < 5 && std::abs(y - 20) < 5 ? white : black; }));
    const Picture soft = renderer.read(renderer.blurred(dot, 3));
    EXPECT_LT(soft.at(20, 20).r, 250);
    EXPECT_GT(soft.at(20, 20).r, soft.at(20, 25).r);
    EXPECT_EQ(soft.at(20, 27), soft.at(27, 20));
    EXPECT_EQ(soft.at(20, 13), soft.at(20, 27));
    EXPECT_GT(soft.at(20, 27).r, 10);
    EXPECT_THAT(soft.at(1, 1), Looks(black));
}

TEST_F(DrawTest, AllIsThereAgainAfterTheDriverHasLostIt) {
    const TemporaryFolder folder;
    const std::string file = folder.path + "red.png";
    painted(20, 20, [](int, int) { return red; }).savePng(file);
    const Frame read = graphics->textures.frame(file), made = plain(green, 20, 20);
    const TextLayout text("Ag", {.size = 20});
    const Effect bright{renderer.program("bright", R"(attribute vec4 position; uniform mat4 projection;
        void main() { gl_Position = projection * position; })",
                                         "void main() { gl_FragColor = vec4(1.0); }"),
                        {}};
    const auto draw = [&] {
        renderer.sprite(read, {}, {0, 0, 20, 20});
        renderer.sprite(made.cut({0, 0, 10, 20}), {}, {20, 0, 20, 20});
        renderer.sprite(made, {}, {40, 0, 20, 20}, {}, 1, {.effect = &bright});
        renderer.text(text, Affine::translation({80, 40}));
    };
    const Picture before = drawn(draw);
    EXPECT_THAT(before.at(30, 90), Looks(green));
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    SDL_GL_CreateContext(graphics->window.handle());
    graphics->renew();
    gl.software = false;
    EXPECT_EQ(drawn(draw).pixels, before.pixels);
}

TEST(Graphics, CountsTheSameFewCallsWithoutAnyWindow) {
    Graphics windowless{Window::Options{}};
    EXPECT_EQ(&graphics(), &windowless);
    std::vector<Frame> frames;
    for (int i = 0; i < 200; ++i)
        frames.push_back(windowless.textures.frame(Picture{64, 64, std::vector<std::uint8_t>(64 * 64 * 4, 255)}));
    Renderer& renderer = windowless.renderer;
    renderer.begin(windowless.window.screen());
    for (int i = 0; i < 2000; ++i)
        renderer.sprite(frames[i % 200], Affine::translation({double(i % 1100), double(i % 700)}), {0, 0, 64, 64});
    renderer.end();
    EXPECT_LE(renderer.drawCalls(), 2);
    EXPECT_TRUE(renderer.capture({10, 10}, 1, [] {}));

    const TemporaryFolder folder;
    const std::string file = folder.path + "a.png", broken = folder.path + "b.png";
    Picture{30, 20, std::vector<std::uint8_t>(30 * 20 * 4)}.savePng(file);
    std::ofstream(broken) << "no picture";
    LogCapture log;
    EXPECT_EQ(windowless.textures.frame(file).size(), (Size{30, 20}));
    EXPECT_FALSE(windowless.textures.frame(broken));
}

}  // namespace
