#include "app/CTGuide/GuideTarget.h"

#include <algorithm>

#include "app/IconPath.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

void cover(const Node& node, std::optional<Rect>& covered) {
    if (!node.isVisible() || dynamic_cast<const Label*>(&node)) return;
    const bool isGroup = node.size().width <= 0 || node.size().height <= 0;
    const bool isButton = dynamic_cast<const Button*>(&node);
    for (const auto& child : node.children()) {
        if (isGroup || (isButton && dynamic_cast<const Image*>(child.get()))) cover(*child, covered);  // the caption
    }
    if (isGroup) return;
    const Rect box = node.toWorld().apply(node.area()), was = covered.value_or(box);
    const double x = std::min(was.x, box.x), y = std::min(was.y, box.y);
    covered = Rect{x, y, std::max(was.right(), box.right()) - x, std::max(was.top(), box.top()) - y};
}

}  // namespace

std::optional<Rect> placeOf(const Node* node) {
    std::optional<Rect> covered;
    if (node && node->isShown()) cover(*node, covered);
    return covered;
}

GuideTarget targetOf(std::function<const Node*()> find) {
    return [find = std::move(find)] { return placeOf(find()); };
}

void press(Node* node) {
    const Ref<Widget> widget(dynamic_cast<Widget*>(node));
    if (!widget) return;
    const Vec2 middle = widget->toWorld({widget->size().width / 2, widget->size().height / 2});
    const Touch touch{.position = middle, .previous = middle, .start = middle};
    if (widget->touchBegan(touch)) widget->touchEnded(touch);
}

Ref<Node> makeHand() {
    const auto hand = make<Node>();
    hand->setName("GuideHand");
    if (const auto figure = IconPath->otherSpineModle("Yindao")) {
        figure->set("paiji", true);
        hand->addChild(figure);
    }
    return hand;
}

void pointAt(Node& hand, Rect thing) {
    constexpr double furthestAside = 34;
    const Vec2 middle{thing.x + thing.width / 2, thing.y + thing.height / 2};
    hand.setPosition(middle);
    hand.setScale(middle.x + handReach > Loop::current()->screenSize().width ? -1 : 1, middle.y < handReach ? -1 : 1);
    // The fingertip rests near the rim, and leaves the thing in sight.
    const double aside = std::min({thing.width * 0.36, thing.height * 0.36, furthestAside});
    for (const auto& figure : hand.children()) figure->setPosition(aside, -aside);
}
