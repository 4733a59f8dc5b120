#include <gtest/gtest.h>

#include "Driver.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/QvWidget/ImageCheckBox.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"
#include "app/Spare/NewScrollView.h"
#include "app/public/QvSound.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

struct ToolkitTest : testing::Test, Driver {
    explicit ToolkitTest(Size screen = {1200, 900}) : loop(screen) {
        QV_COUNTRY = Country::Korea;
        QvEventCenter.load();
        QVutil.load();
        ImageCheckBox.load();
        QvSound.load();
        loop.enterScene(scene);
    }

    Ref<Widget> button(Vec2 at = {0, 0}) {
        auto widget = make<Widget>();
        widget->setPosition(at);
        widget->setSize({100, 100});
        scene->addChild(widget);
        return widget;
    }
    void down(Vec2 at = {50, 50}) { loop.dispatcher.clicks.forget(), loop.dispatcher.fingerDown(0, at); }
    void up() { loop.dispatcher.fingerUp(0); }

    Loop loop;
    Ref<Node> scene = make<Node>();
};

TEST_F(ToolkitTest, TheNearestWidgetOfANameAnswersAndRemovedOnesNever) {
    const auto add = [](Node& parent, const char* name) {
        auto node = make<Node>();
        node->setName(name);
        parent.addChild(node);
        return node;
    };
    auto root = make<Node>();
    auto group = add(*root, "group");
    auto deep = add(*group, "Text_word");
    const LayoutMap map(root);
    EXPECT_EQ(map.find("Text_word"), deep.get());
    auto near = add(*root, "Text_word");
    EXPECT_EQ(LayoutMap(root).find("Text_word"), deep.get());  // shared by every map over the root
    deep->removeFromParent();
    deep = nullptr;
    EXPECT_EQ(map.find("Text_word"), near.get());
    EXPECT_EQ(map.find("Text_none"), nullptr);
    EXPECT_THROW(map["Text_none"], std::runtime_error);
}

TEST_F(ToolkitTest, NamesAndEditionsDecideHowTextsLook) {
    auto root = make<Node>();
    auto text = make<Text>("12", TextStyle{.font = "youyuan.ttf"});
    text->setName("Text_num_M");
    auto outlined = make<Label>("12");
    outlined->setName("Label_N");
    root->addChild(text);
    root->addChild(outlined);
    QV_COUNTRY = Country::Japan;
    QVutil->setAllTextOutLine(*root);
    EXPECT_EQ(text->style().font, "youyuan.ttf");
    EXPECT_EQ(text->style().spacing, -4);
    EXPECT_EQ(text->style().outline, 0);
    EXPECT_EQ(outlined->style().outline, 2);
    QV_COUNTRY = Country::Korea;
    QVutil->setAllTextOutLine(*root);
    EXPECT_EQ(text->style().font, "SIMHEI.TTF");
}

TEST_F(ToolkitTest, MarginsAndTallScreensMoveNodes) {
    auto parent = make<Node>(), node = make<Node>();
    parent->setSize({1200, 800});
    parent->addChild(node);
    node->setSize({10, 100});
    node->setAnchor({0.5, 0.5});
    QVutil->setUIMargin(*node, {.top = 42, .bottom = 7});
    EXPECT_EQ(node->position(), (Vec2{0, 708}));
    QVutil->displayAdaptation(*node);
    EXPECT_EQ(node->position().y, 708 + 160);  // the Korean screens are designed for 740
    QVutil->displayAdaptation(*node, -1);
    EXPECT_EQ(node->position().y, 708);
}

TEST_F(ToolkitTest, InputWaitsForPopupsAndComesBackWhenTheyAreCutShort) {
    auto first = make<Node>(), second = make<Node>();
    scene->addChild(first);
    scene->addChild(second);
    QVutil->windowShowEff(*first);
    loop.advance(0.1);
    QVutil->windowShowEff(*second);
    loop.advance(0.25);
    EXPECT_EQ(first->scale().x, 1);
    EXPECT_FALSE(loop.dispatcher.isEnabled());
    second->removeFromParent();
    second = nullptr;
    loop.advance(0.1);
    EXPECT_TRUE(loop.dispatcher.isEnabled());

    bool closed = false;
    QVutil->windowEffCloseToRemove(*first, first.get(), [&] { closed = first->parent() == nullptr; });
    loop.advance(0.4);
    EXPECT_TRUE(closed);
    EXPECT_TRUE(loop.dispatcher.isEnabled());
}

TEST_F(ToolkitTest, HoldingRepeatsAndSpeedsUp) {
    auto plus = button();
    std::vector<int> counts;
    int taps = 0;
    QVutil->onTouchLongPressAdd(*plus, {.longPressCallback = [&](int count) { counts.push_back(count); },
                                        .callback = [&] { ++taps; },
                                        .accelerates = true});
    down();
    loop.advance(0.55);  // five ticks
    up();
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(counts.empty());

    down();
    loop.advance(1.65);
    EXPECT_EQ(counts, (std::vector{2, 3, 4, 5, 6, 7, 7, 9, 9, 10, 10}));
    up();
    EXPECT_EQ(taps, 1);

    down();
    loop.advance(0.7);
    counts.clear();
    plus->removeFromParent();  // the finger still rests on it
    loop.advance(1);
    scene->addChild(plus);  // as a list uses its rows again
    up();
    down();
    loop.advance(0.55);
    up();
    EXPECT_TRUE(counts.empty());
    EXPECT_EQ(taps, 2);

    down();
    for (int frame = 0; frame < 34; ++frame) loop.step(0.017);  // a little longer than a sixtieth
    up();
    EXPECT_TRUE(counts.empty());
    EXPECT_EQ(taps, 3);

    down();
    for (int frame = 0; frame < 4; ++frame) loop.step(0.2);
    up();
    EXPECT_FALSE(counts.empty()) << "on a slow device it takes no longer";
    EXPECT_EQ(taps, 3);
}

TEST_F(ToolkitTest, APressOfAnyLengthCounts) {
    auto plus = button();
    int sum = 0;
    QVutil->onTouchLongPressAdd(*plus, {.longPressCallback = [&](int count) { sum += count; },
                                        .callback = [&] { ++sum; },
                                        .interval = 0.01,
                                        .threshold = 0.1,
                                        .accelerates = true});
    for (const double seconds : {0.05, 0.15, 0.2, 0.3}) {
        sum = 0;
        down();
        loop.advance(seconds);
        up();
        EXPECT_EQ(sum, 1) << seconds;
    }
}

TEST_F(ToolkitTest, ALongPressThatAMoveEndedIsNoTap) {
    auto slot = button();
    std::string log;
    QVutil->onTouchLongPressAdd(*slot, {.longPressCallback = [&](int) { log += "L"; },
                                        .callback = [&] { log += "tap"; },
                                        .interval = 0.3,
                                        .moveEnds = true});
    down();
    loop.advance(0.65);
    for (const double at : {60, 70, 80}) loop.dispatcher.fingerMoved(0, {at, at});
    up();
    EXPECT_EQ(log, "L");
    tapAt({50, 50});
    EXPECT_EQ(log, "Ltap");
}

// ---- recycled lists ----

struct RecycledListTest : ToolkitTest {
    RecycledListTest() {
        scroll->setSize({400, 200});
        scene->addChild(scroll);
    }
    // Builds a list with entries of 100 × 100. Each cell is named after the entry that it shows.
    void build(int entries, int lines, int columns, NewScrollView::SCROLL_DIR direction = NewScrollView::UP) {
        const bool upright = direction == NewScrollView::UP;
        scroll->setDirection(upright ? ScrollView::Direction::vertical : ScrollView::Direction::horizontal);
        scroll->setInnerSize(upright ? Size{400, 100.0 * ((entries + columns - 1) / columns)}
                                     : Size{100.0 * entries, 200});
        list = NewScrollView::create(
            *scroll, 100,
            [=, this](LayoutMap cell, int index, const NewScrollView::CellParams&) -> LayoutMap {
                if (index > entries) return {};
                if (!cell) {
                    cell = LayoutMap(make<Node>());
                    scroll->addChild(cell.root);
                }
                cell.root->setName(std::to_string(index));
                ++fills;
                return cell;
            },
            direction, lines, columns);
    }
    std::string shown() const {
        std::string names;
        for (const LayoutMap& card : list->getSortCards())
            names += card.root->isVisible() ? card.root->name() + " " : "- ";
        return names;
    }
    void scrollTo(double way) {
        const Vec2 start = scroll->getDirection() == ScrollView::Direction::vertical
                               ? Vec2{0, scroll->size().height - scroll->innerSize().height + way}
                               : Vec2{-way, 0};
        scroll->setInnerPosition(start);
    }
    Ref<ScrollView> scroll = make<ScrollView>();
    Ref<NewScrollView> list;
    int fills = 0;
};

TEST_F(RecycledListTest, CellsFollowTheWindow) {
    build(10, 2, 4);
    EXPECT_EQ(shown(), "1 2 3 4 5 6 7 8 ");
    scrollTo(100);
    EXPECT_EQ(shown(), "9 10 - - 5 6 7 8 ");
    EXPECT_EQ(list->getCardOfIndex(10).root->name(), "10");
    EXPECT_FALSE(list->getCardOfIndex(4));
    scrollTo(0);
    EXPECT_EQ(shown(), "1 2 3 4 5 6 7 8 ");
    fills = 0;
    scrollTo(-80);  // pulled beyond the top
    EXPECT_EQ(fills, 0);
}

TEST_F(RecycledListTest, EveryEntryStaysReachableWithAPartFilledLastLine) {
    build(10, 3, 4);
    list->setMaxIndex(10);
    scroll->setInnerSize({400, 300});
    scrollTo(190);
    scrollTo(250);  // bouncing past the end
    scrollTo(0);
    EXPECT_EQ(shown(), "1 2 3 4 5 6 7 8 9 10 ");
    scrollTo(1000), scrollTo(0);
    EXPECT_EQ(shown(), "1 2 3 4 5 6 7 8 9 10 ");
}

TEST_F(RecycledListTest, AJumpToTheEndShowsEveryLineThere) {
    build(10, 3, 1);
    list->setMaxIndex(10);
    scrollTo(800);
    EXPECT_EQ(shown(), "10 8 9 ");
}

TEST_F(RecycledListTest, AcrossTheLastCardsStayWhileTheListBounces) {
    build(6, 1, 4, NewScrollView::LEFT);
    list->setMaxIndex(6);
    scrollTo(200);
    EXPECT_EQ(shown(), "5 6 3 4 ");
    fills = 0;
    scrollTo(320), scrollTo(200);
    EXPECT_EQ(shown(), "5 6 3 4 ");
    EXPECT_EQ(fills, 0);
}

// ---- tabs ----

TEST_F(ToolkitTest, OneTabIsAlwaysChosen) {
    std::vector<Ref<CheckBox>> boxes;
    QvCheckBoxGroup::Boxes list;
    for (int i = 0; i < 3; ++i) {
        auto box = make<CheckBox>();
        box->setPosition(200.0 * i + 50, 50);
        boxes.push_back(box);
        list.push_back(box.get());
        scene->addChild(box);
    }
    auto group = make<QvCheckBoxGroup>(list);
    for (const auto& box : boxes) box->setSize({100, 100});
    scene->addChild(group);
    std::vector<int> told;
    group->addSubChangeCallback([&](int position) { told.push_back(position); });
    EXPECT_EQ(group->getCurrentIndex(), 1);
    tapAt({250, 50}), tapAt({250, 50});
    EXPECT_EQ(told, (std::vector{2}));
    EXPECT_TRUE(boxes[1]->isSelected());
    group->setUnSelected(2);
    tapAt({250, 50});
    group->setSelect(7);  // matches no box
    EXPECT_EQ(told, (std::vector{2, 2}));
    EXPECT_EQ(group->getCurrentIndex(), 2);
}

TEST_F(ToolkitTest, ImageTabsCallOnceForAChange) {
    std::vector<ImageCheckBoxModule::Entry> entries;
    for (int i = 0; i < 2; ++i) {
        const auto normal = button({200.0 * i, 0}), select = button({200.0 * i, 0});
        entries.push_back({normal, select, {}, {}, nullptr});
    }
    std::vector<int> told;
    const auto group = ImageCheckBox->initGroup(entries, [&](int position) { told.push_back(position); });
    ImageCheckBox->setSelectIndex(group, 1);
    ImageCheckBox->setSelectIndex(group, 1);
    tapAt({250, 50}), tapAt({250, 50});
    EXPECT_EQ(told, (std::vector{1, 2}));
    EXPECT_FALSE(entries[1].normal->isVisible());
    EXPECT_TRUE(entries[0].normal->isVisible());
}

}  // namespace
