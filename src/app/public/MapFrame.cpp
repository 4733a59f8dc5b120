#include "app/public/MapFrame.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <utility>

#include "app/public/ScreenShape.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Widget.h"

using namespace engine;

namespace {

constexpr const char* discName = "Image_1";
// How far the ring's target may be from the middle of the disc, as a share of the radius. Nobody would see the target
// nearer to the rim.
constexpr double withinDisc = 0.8;
constexpr double stride = 6;
constexpr int directions = 16;
constexpr double fingertip = 60;
constexpr double grip = 16;  // around the target's middle, where a finger drags it: no button may cover that

Rect grown(const Rect& rect, double by) {
    return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by};
}
Rect moved(const Rect& rect, Vec2 way) { return {rect.x + way.x, rect.y + way.y, rect.width, rect.height}; }

Rect around(const Rect& a, const Rect& b) {
    const double x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.right(), b.right()) - x, std::max(a.top(), b.top()) - y};
}

Rect aroundAll(const std::vector<Rect>& rects) {
    return std::accumulate(rects.begin(), rects.end(), rects.front(), around);
}

// Returns a button's place on the screen, with its caption.
Rect placeOf(const Node& button) {
    Rect place = button.area();
    for (const auto& part : button.children()) {
        if (part->isVisible()) place = around(place, part->boundingBox());
    }
    return button.toWorld().apply(place);
}

bool takesTouches(const Node& node, Vec2 point) {
    return node.isVisible() && (node.swallowsAt(point) || std::ranges::any_of(node.children(), [=](const auto& child) {
                                    return takesTouches(*child, point);
                                }));
}

// The screen without the strips beside a long phone's camera.
Rect picture() {
    const Size screen = Loop::current()->screenSize();
    const double camera = cameraRoom(screen);
    return {camera, 0, screen.width - 2 * camera, screen.height};
}

}  // namespace

void MapFrameModule::add(Node& group, std::optional<Vec2> aside) {
    std::erase_if(groups, [](const Group& known) { return !known.node; });
    groups.push_back({&group, aside});
}

Vec2 MapFrameModule::inward(const Node& ring, Node& layout, Vec2 middle) {
    const Node& map = *ring.parent();
    const Vec2 home = map.toWorld(middle), fromRing = home - ring.worldPosition();
    const Node& disc = *layout.child(discName);
    const double scale = disc.toWorld().a;
    buttons.clear();
    for (const auto& part : layout.children()) {
        auto* button = dynamic_cast<Widget*>(part.get());
        if (button == &disc || !button || !button->isVisible() || !button->isTouchEnabled()) continue;
        // The ring shrinks with the map. A button that gets too small for a finger also takes touches beside it.
        button->fields.set("reach", std::max(0.0, (fingertip / scale - button->size().width) / 2));
        buttons.push_back(moved(placeOf(*button), fromRing));
    }
    const auto nearest = [&] {
        lookAtControls();
        controls.push_back(grown({home.x, home.y, 0, 0}, grip));
        return nearestFree(disc.size().width / 2 * scale * withinDisc);
    };
    std::optional<Vec2> way = nearest();
    if (!way) {
        makeWay(intoPicture());
        way = nearest().value_or(intoPicture());
    }
    for (Rect& button : buttons) button = moved(button, *way);
    return *way * (1 / map.toWorld().a);
}

void MapFrameModule::lookAtControls() {
    controls.clear();
    for (const Group& group : groups) {
        if (group.node && group.node->isShown()) addControls(*group.node);
    }
}

// Collects the areas where a group shows something or takes touches. Translucent pictures don't count: they only shade
// the map.
void MapFrameModule::addControls(const Node& node) {
    if (node.size().width > 0 && node.size().height > 0) {
        if (node.opacity() < 255) return;
        return controls.push_back(node.toWorld().apply(grown(node.area(), node.fields.get("reach", 0.0))));
    }
    for (const auto& child : node.children()) {
        const bool goesByItself =
            std::ranges::any_of(groups, [&](const Group& group) { return group.node.get() == child.get(); });
        if (child->isVisible() && !goesByItself) addControls(*child);
    }
}

std::optional<Rect> MapFrameModule::besideRing(Size size) {
    const Rect ring = aroundAll(buttons);
    const double x = ring.x + (ring.width - size.width) / 2, y = ring.y + (ring.height - size.height) / 2;
    const Vec2 places[] = {{x, ring.top()}, {x, ring.y - size.height}, {ring.right(), y}, {ring.x - size.width, y}};
    lookAtControls();
    for (const Vec2 place : places) {
        const Rect beside{place.x, place.y, size.width, size.height};
        if (isFree(beside)) return beside;
    }
    return {};
}

bool MapFrameModule::isFree(const Rect& place) const {
    const Rect whole = picture();
    return place.x >= whole.x && place.y >= whole.y && place.right() <= whole.right() && place.top() <= whole.top() &&
           !isCovered(place);
}

bool MapFrameModule::isCovered(const Rect& place) const {
    return std::ranges::any_of(controls, [&](const Rect& control) { return control.intersects(place); });
}

std::optional<Vec2> MapFrameModule::nearestFree(double furthest) const {
    for (double far = 0; far <= furthest; far += stride) {
        for (int i = 0; i < directions; ++i) {
            const double angle = 2 * std::numbers::pi * i / directions;
            const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * far;
            if (std::ranges::all_of(buttons, [&](const Rect& button) { return isFree(moved(button, way)); }))
                return way;
        }
    }
    return {};
}

Vec2 MapFrameModule::intoPicture() const {
    const Rect whole = picture();
    const Rect all = aroundAll(buttons);
    return {std::max(0.0, whole.x - all.x) - std::max(0.0, all.right() - whole.right()),
            std::max(0.0, whole.y - all.y) - std::max(0.0, all.top() - whole.top())};
}

// ---- the controls ----

// Hides or moves the groups that cover a button of the ring. A group that has moved aside may be in the way there too,
// and then goes back to its usual place.
void MapFrameModule::makeWay(Vec2 ringMoved) {
    for (Group& group : groups) {
        if (!group.node || !group.node->isShown()) continue;
        controls.clear();
        addControls(*group.node);
        const auto isHidden = [&](const Rect& button) { return isCovered(moved(button, ringMoved)); };
        if (std::ranges::any_of(buttons, isHidden)) put(group, !group.aside || !group.isAway);
    }
}

void MapFrameModule::comeBack() {
    for (Group& group : groups) {
        if (group.node && group.isAway) put(group, false);
    }
}

void MapFrameModule::closedByTapAt(Vec2 point) {
    const auto isThere = [&](const Group& group) {
        return group.node && group.node->isShown() && takesTouches(*group.node, point);
    };
    if (std::ranges::none_of(groups, isThere)) Loop::current()->dispatcher.clicks.forget();
}

// Moves or hides a group without an animation, so that no tap misses a control that is sliding away.
void MapFrameModule::put(Group& group, bool away) {
    group.isAway = away;
    if (!group.aside) return group.node->setVisible(!away);
    const Vec2 before = group.node->position();
    group.node->setPosition(*std::exchange(group.aside, before));
}
