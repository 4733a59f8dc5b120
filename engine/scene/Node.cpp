#include "engine/scene/Node.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/draw/Renderer.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {

// The search for a node that covers the screen skips small and deep ones: backdrops are large and near the root.
constexpr int coverLevels = 6;
constexpr double smallestCover = 300;

bool fills(const Affine& world, const Rect& area, Size screen) {
    constexpr double slack = 0.01;
    if (world.b != 0 || world.c != 0) return false;
    const Rect seen = world.apply(area);
    return seen.x <= slack && seen.y <= slack && seen.right() >= screen.width - slack &&
           seen.top() >= screen.height - slack;
}

}  // namespace

Node::~Node() {
    for (const Ref<Node>& child : below) {
        child->above = nullptr;
        child->attached = false;
    }
    if (Loop* loop = Loop::current()) loop->forget(*this);
}

// ---- values ----

void Node::setPosition(Vec2 position) {
    moved |= !(place == position);
    place = position;
}

void Node::setScale(double x, double y) {
    scaling = {x, y};
    moved = true;
}

void Node::setRotation(double degrees) {
    turn = degrees;
    moved = true;
}

void Node::setSkew(Vec2 degrees) {
    skewing = degrees;
    moved = true;
}

void Node::setAnchor(Vec2 share) {
    anchoring = share;
    moved = true;
}

void Node::setMirror(bool x, bool y) {
    mirror = {x ? -1.0 : 1.0, y ? -1.0 : 1.0};
    moved = true;
}

void Node::setSize(Size size) {
    extent = size;
    moved = true;
}

void Node::setZ(std::int64_t z) {
    if (std::exchange(depth, z) != z && above) above->unsorted = true;
}

// ---- the tree ----

void Node::addChild(const Ref<Node>& child) { content().addOwnChild(child); }

void Node::addChild(const Ref<Node>& child, std::int64_t z) {
    child->setZ(z);
    addChild(child);
}

void Node::addOwnChild(const Ref<Node>& child) {
    if (!child || child == this) return;
    if (child->attached) return child->changeParent(*this);
    unsorted |= !drawingOrder.empty() && drawingOrder.back()->depth > child->depth;
    below.push_back(child);
    drawingOrder.push_back(child.get());
    child->above = this;
    child->attached = true;
    if (!running) return;
    child->enter();
    if (child->running && !Loop::current()->inTransition()) child->transitionFinished();
}

const std::vector<Ref<Node>>& Node::children() const { return content().below; }

Node* Node::child(std::string_view name) const {
    const auto& list = children();
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& node) { return node->answersTo(name); });
    return found == list.end() ? nullptr : found->get();
}

Node* Node::child(int tag) const {
    const auto& list = children();
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& node) { return node->nodeTag == tag; });
    return found == list.end() ? nullptr : found->get();
}

Node* Node::descendant(std::string_view name) const {
    std::vector<const Node*> level{this}, next;
    while (!level.empty()) {
        for (const Node* node : level) {
            if (Node* found = node->child(name)) return found;
        }
        next.clear();
        for (const Node* node : level) {
            for (const auto& child : node->children()) next.push_back(child.get());
        }
        level.swap(next);
    }
    return nullptr;
}

void Node::removeAllChildren() {
    for (Node* child : content().childList()) child->removeFromParent();
}

void Node::detach() {
    Node* parent = above;
    attached = false;
    std::erase(parent->drawingOrder, this);
    // The parent lets go of the node last, as nothing else may hold it. The node's memory lives to the end of the
    // frame.
    const auto self = std::find(parent->below.begin(), parent->below.end(), this);
    if (self != parent->below.end()) parent->below.erase(self);
}

void Node::removeFromParent() {
    if (!attached) return;
    detach();
    leave();               // its callbacks can still ask for the parent
    if (attached) return;  // a callback has added the node elsewhere
    endAll();
    above = nullptr;
}

void Node::removeSelf() {
    if (attached) return removeFromParent();
    removeOnEnter = true;
}

void Node::changeParent(Node& parent) {
    const Ref<Node> held(this);
    if (attached) {
        detach();
        leave();
        if (attached) return;  // a callback has added the node elsewhere
        above = nullptr;
    }
    parent.addChild(held);
}

bool Node::exists() const {
    const int others = references - (attached ? 1 : 0);
    return others > 0 || (attached && above->exists());
}

bool Node::isShown() const {
    if (!running) return false;
    for (const Node* node = this; node; node = node->above) {
        if (!node->visible) return false;
    }
    return true;
}

std::vector<Node*> Node::childList() const {
    std::vector<Node*> list;
    list.reserve(below.size());
    for (const auto& child : below) list.push_back(child.get());
    return list;
}

// ---- notices ----

Node::Notices& Node::notices() {
    if (!told) told = std::make_unique<Notices>();
    return *told;
}

void Node::tell(const std::vector<std::function<void()>> Notices::* which, const Node& node) {
    if (!node.told) return;
    const auto callbacks = node.told.get()->*which;
    for (const auto& callback : callbacks) guarded("a notice", callback);
}

void Node::enter() {
    if (running) return;
    running = true;
    if (!runs.list.empty()) Loop::current()->actions.nodeEntered(*this);
    if (ownsTimers) Loop::current()->scheduler.ownerEntered(*this);
    guarded("an enter handler", [this] { onEnter(); });
    tell(&Notices::entered, *this);
    if (std::exchange(removeOnEnter, false)) removeFromParent();
    for (Node* child : childList()) {
        if (running && child->above == this) child->enter();
    }
}

void Node::transitionFinished() {
    tell(&Notices::transitionDone, *this);
    for (Node* child : childList()) {
        if (running && child->above == this && child->running) child->transitionFinished();
    }
}

void Node::leave() {
    if (!running) return;
    running = false;
    Loop::current()->dispatcher.nodeLeft(*this);
    guarded("a leave handler", [this] { onLeave(); });
    tell(&Notices::left, *this);
    for (Node* child : childList()) {
        if (child->above == this) child->leave();
    }
}

void Node::endAll() {
    Loop* loop = Loop::current();
    if (!runs.list.empty()) loop->actions.stopAll(*this);
    if (ownsTimers) loop->scheduler.cancelAllOf(*this);
    for (Node* child : childList()) child->endAll();
}

void Node::silence() {
    running = false;
    Loop::current()->actions.drop(*this);
    told.reset();
    for (const auto& child : below) child->silence();
}

// ---- time ----

Node::ActionHandle Node::run(Action action, std::function<void()> whenCutShort) {
    return Loop::current()->actions.run(*this, std::move(action), std::move(whenCutShort));
}
void Node::stop(ActionHandle handle) { Loop::current()->actions.stop(*this, handle); }
void Node::stopAllActions() {
    if (!runs.list.empty()) Loop::current()->actions.stopAll(*this);
}
Scheduler::Handle Node::every(double period, std::function<void()> callback) {
    return Loop::current()->scheduler.every(*this, period, std::move(callback));
}
Scheduler::Handle Node::after(double delay, std::function<void()> callback) {
    return Loop::current()->scheduler.after(*this, delay, std::move(callback));
}
Scheduler::Handle Node::eachFrame(std::function<void(double)> callback) {
    return Loop::current()->scheduler.eachFrame(*this, std::move(callback));
}
void Node::stopAllTimers() { Loop::current()->scheduler.cancelAllOf(*this); }

// ---- spaces ----

const Affine& Node::toParent() const {
    if (!moved) return local;
    moved = false;
    const double across = (turn + skewing.y) * radians(1), up = (turn + skewing.x) * radians(1);
    const double x = scaling.x * mirror.x, y = scaling.y * mirror.y;
    if (across == 0 && up == 0)
        local = {x, 0, 0, y, place.x, place.y};
    else
        local = {std::cos(across) * x, -std::sin(across) * x, std::sin(up) * y, std::cos(up) * y, place.x, place.y};
    const Vec2 pivot{anchoring.x * extent.width, anchoring.y * extent.height};
    local.tx -= local.a * pivot.x + local.c * pivot.y;
    local.ty -= local.b * pivot.x + local.d * pivot.y;
    return local;
}

Affine Node::toWorld() const { return above ? above->toWorld() * toParent() : toParent(); }

// ---- drawing ----

void Node::sortChildren() {
    unsorted = false;
    for (std::uint32_t i = 0; i < below.size(); ++i) below[i]->added = i;
    std::ranges::sort(drawingOrder, {}, [](const Node* child) { return std::pair(child->depth, child->added); });
}

const std::vector<Node*>& Node::inDrawingOrder() {
    if (unsorted) sortChildren();
    return drawingOrder;
}

struct Node::Search {
    const Renderer& renderer;
    Size screen;
    bool shaded = false;
    const Node* frosted = nullptr;
};

void Node::drawScreen(Renderer& renderer, Size screen) {
    Search search{renderer, screen};
    findCover({}, coverLevels, search);
    if (search.frosted && search.frosted->glass == Glass::anew) renderer.beginFrost();
    visit(renderer, {}, 1);
}

// Searches from front to back for a node that hides everything behind it, and returns whether there is one. Each node
// on the way notes what it need not draw.
bool Node::findCover(const Affine& parent, int levels, Search& search) {
    leftOut = search.shaded && !throughShades;
    if (leftOut || !visible || opaque < 255) return false;
    const Affine world = parent * toParent();
    const auto& order = inDrawingOrder();
    const bool looksDeeper = levels > 0 && !isClipping();
    auto i = std::uint32_t(order.size());
    const auto isAmongChildren = [&](std::int64_t lowest) {
        for (; i > 0 && order[i - 1]->depth >= lowest; --i) {
            Node& child = *order[i - 1];
            if (!looksDeeper || (child.below.empty() && child.extent.width < smallestCover)) continue;
            if (!child.findCover(world, levels - 1, search)) continue;
            coveredChildren = i - 1;
            coveredItself = child.depth >= 0;
            return true;
        }
        return false;
    };
    if (isAmongChildren(0)) return true;
    if (fills(world, area(), search.screen)) {
        search.shaded |= isShade();
        if (!isSolid() && isFrosted() && !search.frosted) {
            search.frosted = this;
            glass = search.renderer.keepsFrost(frostTicket) ? Glass::kept : Glass::anew;
        }
        if (isSolid() || glass == Glass::kept) {
            coveredChildren = i;
            return true;
        }
    }
    return isAmongChildren(std::numeric_limits<std::int64_t>::min());
}

bool Node::isBehindShade() const {
    const Size screen = Loop::current()->screenSize();
    for (const Node* node = this; node->above; node = node->above) {
        const auto& siblings = node->above->inDrawingOrder();
        const Affine world = node->above->toWorld();
        const auto shades = [&](const Node* sibling) { return sibling->holdsShade(world, coverLevels, screen); };
        if (std::any_of(std::ranges::find(siblings, node) + 1, siblings.end(), shades)) return true;
    }
    return false;
}

// Goes by the same rule as findCover(), which can't be asked between frames.
bool Node::holdsShade(const Affine& parent, int levels, Size screen) const {
    if (!visible || opaque < 255) return false;
    const Affine world = parent * toParent();
    if ((isShade() || isSolid()) && fills(world, area(), screen)) return true;
    return levels > 0 && !isClipping() && std::ranges::any_of(below, [&](const Ref<Node>& child) {
               return child->holdsShade(world, levels - 1, screen);
           });
}

void Node::drawOwn(Renderer& renderer, const Affine& world, double opacity) {
    if (glass == Glass::clear) return draw(renderer, world, opacity);
    if (std::exchange(glass, Glass::clear) == Glass::anew) {
        draw(renderer, world, opacity);
        frostTicket = renderer.endFrost();
    }
    renderer.frost();
}

void Node::visit(Renderer& renderer, const Affine& parent, double opacity) {
    if (leftOut) return void(leftOut = false);
    if (!visible || opaque == 0) return;
    const Affine world = parent * toParent();
    if (opaque < 255) opacity *= opaque / 255;
    if (below.empty()) return drawOwn(renderer, world, opacity);

    // Children with a z below 0 draw behind their parent's own picture.
    const auto& order = inDrawingOrder();
    std::size_t next = std::exchange(coveredChildren, 0);
    for (; next < order.size() && order[next]->depth < 0; ++next) order[next]->visit(renderer, world, opacity);
    if (!std::exchange(coveredItself, false)) drawOwn(renderer, world, opacity);
    for (; next < order.size(); ++next) order[next]->visit(renderer, world, opacity);
}

}  // namespace engine
