#include "app/CTGuide/HandLayer.h"

#include <algorithm>
#include <cmath>

#include "app/QVutil.h"
#include "app/net/NetEngine.h"

using namespace engine;

namespace {

constexpr Color dark{0x24, 0x12, 0x1C};
constexpr double peephole = 160, glow = 0.1;  // the size of the frame's picture; the share of it outside the hole
constexpr double largestRound = 170, roundMargin = 1.42, boxCorner = 90, boxMargin = 8;
constexpr double smallest = 60;     // what a finger can hit
constexpr double longestSlide = 1;  // seconds that it waits for the thing to come to rest
constexpr double patience = 3;      // seconds that it waits for the thing to appear

Rect grown(Rect rect, double x, double y) { return {rect.x - x, rect.y - y, rect.width + 2 * x, rect.height + 2 * y}; }

// Rounds to whole units, so that the parts of the shade meet without a seam.
Rect whole(Rect rect) {
    return {std::round(rect.x), std::round(rect.y), std::round(rect.width), std::round(rect.height)};
}

std::optional<Rect> onScreen(std::optional<Rect> thing, Size screen) {
    if (!thing) return {};
    const double x = std::max(thing->x, 0.0), y = std::max(thing->y, 0.0);
    const Rect seen{x, y, std::min(thing->right(), screen.width) - x, std::min(thing->top(), screen.height) - y};
    if (seen.width <= 0 || seen.height <= 0) return {};
    return grown(seen, std::max(0.0, smallest - seen.width) / 2, std::max(0.0, smallest - seen.height) / 2);
}

}  // namespace

HandLayer::HandLayer(GuideTarget target, std::function<void()> whenTapped, double delay)
    : ScreenLayer(shade), target(std::move(target)), tapped(std::move(whenTapped)), delay(delay) {
    setName("HandLayer");
    for (auto& part : shades) {
        marks->addChild(part = make<Panel>());
        part->setBackground(dark, shade);
    }
    uimap = QVutil->createCellNode("GonggongUI/Node_guidebox");
    marks->addChild(uimap.root);
    if (tapped) marks->addChild(hand = makeHand());
    marks->setVisible(false);
    addChild(marks);
    onTouch([this](const TouchEvent& event) { touched(event); });
    eachFrame([this](double dt) { follow(dt); });
}

void HandLayer::follow(double dt) {
    const auto thing = onScreen(target(), size());
    const bool moves = std::exchange(lastSeen, thing) != thing;
    delay -= dt;
    if (delay > 0 || (!spot && moves && delay > -longestSlide)) return;
    marks->setVisible(thing.has_value());
    setBackgroundOpacity(thing ? 0 : shade);
    if (thing && thing != spot) frame(*thing);
    spot = thing;
    missed = thing || !NetEngine->checkWaitingCount() ? 0 : missed + dt;
    if (missed > patience && whenLost) std::exchange(whenLost, nullptr)();
}

void HandLayer::frame(Rect thing) {
    const double longer = std::max(thing.width, thing.height), shorter = std::min(thing.width, thing.height);
    const bool round = longer <= largestRound && longer < 1.4 * shorter;
    const double corner = round ? longer * roundMargin / (1 - 2 * glow) : boxCorner;  // the width of two corners
    const double margin = boxMargin + corner * glow;
    const Rect hole = whole(round ? grown(thing, (corner - thing.width) / 2, (corner - thing.height) / 2)
                                  : grown(thing, margin, margin));
    const Rect around[] = {{0, 0, size().width, hole.y},
                           {0, hole.top(), size().width, size().height - hole.top()},
                           {0, hole.y, hole.x, hole.height},
                           {hole.right(), hole.y, size().width - hole.right(), hole.height}};
    for (std::size_t i = 0; i < shades.size(); ++i) {
        shades[i]->setPosition(around[i].x, around[i].y);
        shades[i]->setSize({std::max(around[i].width, 0.0), std::max(around[i].height, 0.0)});
    }
    const double scale = std::min(corner, std::min(hole.width, hole.height)) / peephole;
    uimap.root->setPosition(hole.x + hole.width / 2, hole.y + hole.height / 2);
    uimap.root->setScale(scale);
    uimap["Image_kuang"].setSize({hole.width / scale, hole.height / scale});

    Rect taken = grown(hole, -corner * glow, -corner * glow);
    if (hand) {
        pointAt(*hand, thing);
        taken = grown(taken, std::max(0.0, handReach - taken.width / 2), std::max(0.0, handReach - taken.height / 2));
    }
    if (whenMoved) whenMoved(taken);
}

void HandLayer::touched(const TouchEvent& event) {
    if (event.name != TouchEvent::ended || !spot || !tapped || !target()) return;
    if (!tapsAnywhere && !(spot->contains(event.touch.start) && spot->contains(event.touch.position))) return;
    const auto action = std::exchange(tapped, nullptr);
    removeFromParent();
    action();
}
