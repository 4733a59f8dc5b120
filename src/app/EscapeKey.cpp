#include "app/EscapeKey.h"

#include <algorithm>
#include <ranges>

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvExitTip.h"
#include "app/ScreenLayer.h"
#include "app/public/WayOut.h"
#include "engine/Platform.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr int escapeFinger = 1;
constexpr Vec2 besidePopups{1, 1};

Vec2 middleOf(const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); }

// Collects the nodes that take touches, from front to back, up to the first that covers the whole screen. Returns the
// covering node.
Node* collectInFront(Node& node, std::vector<Node*>& found) {
    if (!node.isVisible()) return nullptr;
    for (const auto& child : node.inDrawingOrder() | std::views::reverse)
        if (Node* cover = collectInFront(*child, found)) return cover;
    const Size screen = Loop::current()->screenSize();
    if (node.swallowsAt({1, 1}) && node.swallowsAt({screen.width - 1, screen.height - 1})) return &node;
    if (node.swallowsAt(middleOf(node))) found.push_back(&node);
    return nullptr;
}

// The ring on the map that has this button, if any.
MapRing* ringOf(Node* node) {
    while (node && node != CTTileData->CircleNode.get() && node != CTTileData->CirclePerson.get())
        node = node->parent();
    return dynamic_cast<MapRing*>(node);
}

// Taps the point with a simulated finger, so that whatever blocks touches blocks the key too.
void tapAt(Vec2 point) {
    Dispatcher& dispatcher = Loop::current()->dispatcher;
    dispatcher.clicks.forget();  // each press counts
    dispatcher.fingerDown(escapeFinger, point);
    dispatcher.fingerUp(escapeFinger);
}

}  // namespace

void pressEscape() {
    Loop& loop = *Loop::current();
    if (!loop.scene() || loop.dispatcher.isTouched()) return;
    std::vector<Node*> inFront;
    Node* cover = collectInFront(*loop.scene(), inFront);
    // Escape first closes the ring of buttons around what is selected on the map. Only then does it use the controls at
    // the edges of the screen, which end a visit or close the arrange screen.
    std::ranges::stable_partition(inFront, ringOf);
    if (const auto closer = std::ranges::find_if(inFront, [](Node* node) { return isWayOut(*node); });
        closer != inFront.end()) {
        MapRing* ring = ringOf(*closer);
        // The ring's button may be hidden under the controls around the map, where a tap wouldn't reach it.
        return ring && loop.dispatcher.isEnabled() ? ring->Clean() : tapAt(middleOf(**closer));
    }
    const bool covered = cover && (isWayOut(*cover) || (dynamic_cast<ScreenLayer*>(cover) && RoleData->has_login));
    if (covered && !QvExitTip::isShown()) return tapAt(besidePopups);
    platform.call("android_back");
}
