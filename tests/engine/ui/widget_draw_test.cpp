#include "engine/DrawTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

// Checks how widgets draw their pictures, on a screen of 100 × 100.
struct WidgetDrawTest : DrawTest {
    Ref<Image> image(Color color, Vec2 corner, const Ref<Node>& parent) {
        auto made = make<Image>();
        made->load(plain(color));
        made->setOwnSize(false);
        made->setSize({10, 10});
        made->setAnchor({0, 0});
        made->setPosition(corner);
        parent->addChild(made);
        return made;
    }
    Picture shown() {
        return drawn([&] { scene->visit(renderer, Affine{}, 1); });
    }
    Loop loop{{100, 100}};
    Ref<Node> scene = make<Node>();
};

TEST_F(WidgetDrawTest, OpacityReachesTheChildrenAndTintDoesNot) {
    auto parent = image(white, {0, 0}, scene);
    image(white, {20, 0}, parent);
    parent->setOpacity(127.5);
    parent->setTint({255, 0, 0});

    auto shade = make<Panel>();
    shade->setSize({10, 10});
    shade->setPosition(40, 0);
    shade->setBackground({0, 255, 0}, 127.5);  // the background's own opacity, on top of the node's
    shade->setOpacity(127.5);
    image(white, {10, 0}, shade);
    scene->addChild(shade);

    const Picture picture = shown();
    EXPECT_THAT(picture.at(5, 95), Looks(Color{128, 0, 0}));
    EXPECT_THAT(picture.at(25, 95), Looks(Color{128, 128, 128}));
    EXPECT_THAT(picture.at(45, 95), Looks(Color{0, 64, 0}));
    EXPECT_THAT(picture.at(55, 95), Looks(Color{128, 128, 128}));
}

TEST_F(WidgetDrawTest, ChildrenBelowZeroDrawBehindTheirParent) {
    auto parent = image(red, {0, 0}, scene);
    image(white, {5, 0}, parent)->setZ(-1);
    const Picture picture = shown();
    EXPECT_THAT(picture.at(7, 95), Looks(red));
    EXPECT_THAT(picture.at(12, 95), Looks(white));
}

TEST_F(WidgetDrawTest, ADimButtonWithoutAPictureForItTurnsGreyAndPale) {
    const TemporaryFolder folder;
    ASSERT_TRUE(painted(4, 4, [](int, int) { return green; }).savePng(folder.path + "green.png"));
    auto button = make<Button>(folder.path + "green.png");
    button->setAnchor({0, 0});
    scene->addChild(button);
    EXPECT_THAT(shown().at(2, 98), Looks(green));
    button->setBright(false);
    EXPECT_THAT(shown().at(2, 98), Looks(Color{93, 89, 82})) << "a warm grey, and the black shows through";
}

TEST_F(WidgetDrawTest, ABarShowsItsShareFromEitherSide) {
    const TemporaryFolder folder;
    ASSERT_TRUE(painted(40, 10, [](int, int) { return white; }).savePng(folder.path + "bar.png"));
    auto bar = make<LoadingBar>();
    bar->load(folder.path + "bar.png");
    bar->setAnchor({0, 0});
    scene->addChild(bar);
    bar->setPercent(25);
    EXPECT_THAT(shown().at(8, 95), Looks(white));
    EXPECT_THAT(shown().at(12, 95), Looks(black));
    bar->setFromRight(true);
    EXPECT_THAT(shown().at(28, 95), Looks(black));
    EXPECT_THAT(shown().at(32, 95), Looks(white));
    bar->setPercent(-5);
    EXPECT_THAT(shown().at(39, 95), Looks(black));
}

TEST_F(WidgetDrawTest, WhatIsTypedBelowTheLastLineThatFitsIsSeen) {
    auto field = make<TextField>();
    field->setSize({100, 50});
    field->setAnchor({0, 0});
    field->setLines(true);
    scene->addChild(field);
    field->setText("\n\n\n\n");
    const Picture before = shown();
    field->setText("\n\n\n\nab");
    EXPECT_NE(shown().pixels, before.pixels);
}

TEST_F(WidgetDrawTest, TheKnobOfASliderTakesItsBarAlong) {
    const TemporaryFolder folder;
    const auto picture = [&](const char* name, int wide, Color color) {
        EXPECT_TRUE(painted(wide, 10, [&](int, int) { return color; }).savePng(folder.path + name));
        return folder.path + name;
    };
    auto slider = make<Slider>();
    slider->load(picture("bar.png", 100, blue), picture("fill.png", 100, green), picture("knob.png", 10, red));
    slider->setAnchor({0, 0});
    slider->setPercent(64);
    double reported = 0;
    slider->onSlide([&](Slider::Event) { reported = slider->percent(); });
    scene->addChild(slider);
    loop.enterScene(scene);

    loop.dispatcher.fingerDown(0, {67, 5});  // a little beside its middle
    loop.dispatcher.fingerMoved(0, {35, 5});
    loop.dispatcher.fingerUp(0);
    EXPECT_DOUBLE_EQ(reported, 32);
    EXPECT_THAT(shown().at(20, 95), Looks(green));
    EXPECT_THAT(shown().at(32, 95), Looks(red));
    EXPECT_THAT(shown().at(45, 95), Looks(blue));
}

}  // namespace
