#include "engine/ui/ScrollView.h"

#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {
constexpr double friction = 2.4;  // how quickly a glide slows down: after a second, e^-friction of its speed is left
constexpr double slowest = 12;    // units per second; a slower glide stops
constexpr double pullBack = 14;   // how firmly an edge pulls the content back
constexpr double give = 0.55;     // how far a drag can pull beyond an edge
constexpr double memory = 0.05;   // seconds over which a finger's speed is measured
constexpr double shortestFrame = 1.0 / 240, shortestSwipe = 0.1;
constexpr double wheelSpeed = 420;
constexpr double fastestFling = 6000;
constexpr double turnTime = 0.28;
constexpr double flingThatTurns = 300;
constexpr double longestFade = 40;
constexpr double leastToTell = 12;  // if less than this lies beyond the edges, there is no fade and no bar
constexpr double barWidth = 5, barInset = 10, shortestBar = 36;
constexpr Color barColor{214, 132, 58}, trackColor{120, 72, 32, 44};

// Returns how far the content follows a finger that pulls it beyond an edge: less and less.
double resisted(double beyond, double length) {
    if (length <= 0) return 0;
    const double pull = std::abs(beyond);
    return std::copysign((1 - 1 / (pull * give / length + 1)) * length, beyond);
}

// The reverse of resisted(): how far a finger has pulled if the content is now this far beyond an edge.
double pullTo(double beyond, double length) {
    const double share = length > 0 ? std::abs(beyond) / length : 0;
    return share < 1 ? std::copysign(share / (1 - share) * length / give, beyond) : beyond;
}
}  // namespace

ScrollView::ScrollView() {
    addOwnChild(inner);
    setTouchEnabled(true);
    setClipping(true);
}

// ---- sizes and places ----

Vec2 ScrollView::limited(Vec2 position) const {
    const Size room = inner->size();
    return {std::clamp(position.x, std::min(0.0, size().width - room.width), 0.0),
            std::clamp(position.y, std::min(0.0, size().height - room.height), 0.0)};
}

void ScrollView::setSize(Size size) {
    const double top = inner->position().y + inner->size().height - this->size().height;
    Panel::setSize(size);
    const Size room{std::max(inner->size().width, size.width), std::max(inner->size().height, size.height)};
    inner->setSize(room);
    inner->setPosition(limited({inner->position().x, size.height - room.height + top}));
}

void ScrollView::setInnerSize(Size size) {
    const double top = inner->position().y + inner->size().height;
    const Size room{std::max(size.width, this->size().width), std::max(size.height, this->size().height)};
    inner->setSize(room);
    const Vec2 kept{inner->position().x, top - room.height};
    inner->setPosition(limited(kept));
    if (dragging) from += inner->position() - grip;  // the finger hasn't moved, so this must not count for its speed
    grip = inner->position();
}

void ScrollView::moveTo(Vec2 position) {
    if (position == inner->position()) return;
    inner->setPosition(position);
    report(ScrollEvent::scrolling);
}

void ScrollView::setInnerPosition(Vec2 position) {
    motion = Motion::none;
    if (dragging) from += position - grip;
    grip = position;
    moveTo(position);
}

Vec2 ScrollView::at(End end) const {
    const Size room = inner->size();
    Vec2 place = inner->position();
    if (end == End::top) place.y = size().height - room.height;
    if (end == End::bottom) place.y = 0;
    if (end == End::left) place.x = 0;
    if (end == End::right) place.x = size().width - room.width;
    return place;
}

void ScrollView::jumpTo(End end) {
    setInnerPosition(at(end));
    constexpr ScrollEvent events[] = {ScrollEvent::top, ScrollEvent::bottom, ScrollEvent::left, ScrollEvent::right};
    report(events[static_cast<int>(end)]);
}

void ScrollView::jumpToPercent(double percent) {
    const Vec2 start = direction == Direction::horizontal ? at(End::left) : at(End::top);
    const Vec2 finish = direction == Direction::horizontal ? at(End::right) : at(End::bottom);
    setInnerPosition(start + (finish - start) * (std::clamp(percent, 0.0, 100.0) / 100));
}

void ScrollView::scrollTo(End end, double seconds) {
    if (seconds <= 0) return jumpTo(end);
    glideTo(at(end), seconds);
    this->end = end;
    toEnd = true;
}

// ---- events ----

void ScrollView::report(ScrollEvent event) {
    const auto callback = whenScrolled;
    if (callback) guarded("a scroll handler", [&] { callback(event); });
}

void ScrollView::reportEdges(Vec2 before) {
    const Vec2 now = inner->position(), least = limited({-1e9, -1e9});
    if (direction != Direction::horizontal && now.y != before.y) {
        if (now.y <= least.y && before.y > least.y) report(ScrollEvent::top);
        if (now.y >= 0 && before.y < 0) report(ScrollEvent::bottom);
    }
    if (direction != Direction::vertical && now.x != before.x) {
        if (now.x >= 0 && before.x < 0) report(ScrollEvent::left);
        if (now.x <= least.x && before.x > least.x) report(ScrollEvent::right);
    }
}

// ---- fingers ----

bool ScrollView::fits() const {
    const Size room = inner->size();
    const bool wide = room.width > size().width + 0.5, high = room.height > size().height + 0.5;
    return !(direction == Direction::vertical ? high : direction == Direction::horizontal ? wide : high || wide);
}

bool ScrollView::takesDrag(Vec2 way) const {
    if (!isTouchEnabled() || !isEnabled() || (!bounce && fits())) return false;
    if (direction == Direction::both) return true;
    const bool upright = std::abs(way.y) >= std::abs(way.x);
    return upright == (direction == Direction::vertical);
}

Vec2 ScrollView::along(Vec2 way) const {
    if (direction == Direction::vertical) way.x = 0;
    if (direction == Direction::horizontal) way.y = 0;
    return way;
}

// Lets animate() measure the finger's speed, and stop a view that still moves.
void ScrollView::touchedInside() { Loop::current()->startAnimating(*this); }

void ScrollView::dragged(const Touch& touch) {
    if (!dragging) {
        if (!takesDrag(touch.position - touch.start)) return;
        dragging = true;
        const Vec2 inside = limited(inner->position()), beyond = inner->position() - inside;
        grip = from = inside + Vec2{pullTo(beyond.x, size().width), pullTo(beyond.y, size().height)};
        speed = {};
    }
    motion = Motion::none;
    const Vec2 way = along(fromWorld(touch.position) - fromWorld(touch.previous));
    const Vec2 before = inner->position();
    grip += way;
    const Vec2 inside = limited(grip), beyond = grip - inside;
    moveTo(bounce ? inside + Vec2{resisted(beyond.x, size().width), resisted(beyond.y, size().height)} : inside);
    if (!bounce) grip = inside;
    reportEdges(before);
}

void ScrollView::released(const Touch&, bool, const std::function<void()>& tell) {
    if (dragging) motion = Motion::gliding;  // from the end of the frame on, when its speed is known
    tell();
}

void ScrollView::scrollBy(Vec2 steps) {
    if (motion != Motion::gliding) speed = {};
    const Vec2 push = direction == Direction::horizontal ? Vec2{steps.x, 0} : Vec2{0, -steps.y};
    letGo(speed + push * wheelSpeed);
}

// ---- motion ----

void ScrollView::letGo(Vec2 speed) {
    this->speed = speed;
    motion = Motion::gliding;
    if (!(limited(inner->position()) == inner->position())) report(ScrollEvent::bouncing);
    Loop::current()->startAnimating(*this);
}

void ScrollView::glideTo(Vec2 target, double seconds) {
    motion = Motion::travelling;
    from = inner->position();
    this->target = target;
    toEnd = false;
    travelled = 0;
    duration = seconds;
    Loop::current()->startAnimating(*this);
}

void ScrollView::animate(double dt) {
    const Vec2 before = inner->position();
    if (dragging) {
        // All movements of a finger since the last frame arrive together; they took as long as the frame.
        const Vec2 way = grip - std::exchange(from, grip);
        const bool isLifted = motion == Motion::gliding, isWhole = isLifted && speed == Vec2{};
        const double time = std::max(dt, isWhole ? shortestSwipe : shortestFrame), kept = std::exp(-time / memory);
        if (!isLifted || !(way == Vec2{})) speed = speed * kept + way * ((1 - kept) / time);
        if (!isLifted) return;
        dragging = false;
        const auto limit = [](double v) { return std::clamp(v, -fastestFling, fastestFling); };
        return letGo({limit(speed.x), limit(speed.y)});
    }
    // A finger stops a view that moves by itself. A glide loses its speed, and afterwards only returns from beyond an
    // edge.
    if (Loop::current()->dispatcher.isTouched(*this)) return void(speed = {});
    if (motion == Motion::none) return Loop::current()->stopAnimating(*this);
    if (motion == Motion::travelling) {
        travelled += dt;
        if (toEnd) target = at(end);
        const bool done = travelled >= duration - 1e-6;
        if (done) motion = Motion::none;
        moveTo(done ? target : from + (target - from) * (travelled / duration));
        reportEdges(before);
        if (done) arrived();
        return;
    }
    const double kept = std::exp(-friction * dt);
    Vec2 next = before + speed * ((1 - kept) / friction);
    speed = speed * kept;
    const Vec2 inside = limited(next);
    if (!bounce) {
        if (next.x != inside.x) speed.x = 0;
        if (next.y != inside.y) speed.y = 0;
        next = inside;
    } else {
        // Beyond an edge the glide dies quickly and the content is pulled back.
        const double back = 1 - std::exp(-pullBack * dt);
        if (next.x != inside.x) speed.x *= 1 - back, next.x += (inside.x - next.x) * back;
        if (next.y != inside.y) speed.y *= 1 - back, next.y += (inside.y - next.y) * back;
    }
    if (speed.length() < slowest && (next - inside).length() < 0.5) {
        next = inside;
        motion = Motion::none;
    }
    moveTo(next);
    reportEdges(before);
}

// ---- drawing ----

// Returns how much content is hidden beyond the lower or left edge, and beyond the upper or right one.
std::pair<double, double> ScrollView::beyondEdges() const {
    const Rect content = inner->boundingBox();
    if (direction == Direction::horizontal) return {-content.x, content.right() - size().width};
    return {-content.y, content.top() - size().height};
}

void ScrollView::visit(Renderer& renderer, const Affine& parent, double opacity) {
    const auto [low, high] = beyondEdges();
    if (!isVisible() || !isClipping() || direction == Direction::both || low + high < leastToTell)
        return Panel::visit(renderer, parent, opacity);

    const Affine world = parent * toParent();
    renderer.pushClip(world, area());
    if (fading) {
        const Vec2 way = along({1, 1});
        const double length = direction == Direction::horizontal ? size().width : size().height;
        const double longest = std::min(longestFade, length / 4);
        const double before = std::clamp(low, 0.0, longest), after = std::clamp(high, 0.0, longest);
        renderer.fadeClip(world, way * before, way * (length - after), before, after);
    }
    Widget::visit(renderer, parent, opacity);
    renderer.popClip();
    if (indicator) drawIndicator(renderer, world, opacity * this->opacity() / 255);
}

// The bar lies on the right or lower edge, between the rows and their frame.
void ScrollView::drawIndicator(Renderer& renderer, const Affine& world, double opacity) const {
    const bool lying = direction == Direction::horizontal;
    const auto bar = [&](double start, double length, Color color) {
        const auto piece = [&](double from, double extent, double narrower) {
            const double side = narrower / 2, width = barWidth - narrower;
            const Rect rect = lying ? Rect{from, side - barWidth / 2, extent, width}
                                    : Rect{size().width - barWidth / 2 + side, from, width, extent};
            renderer.rectangle(world, rect, color, opacity);
        };
        piece(start, 1, 2);
        piece(start + 1, length - 2, 0);
        piece(start + length - 1, 1, 2);
    };
    const auto [low, high] = beyondEdges();
    const double view = lying ? size().width : size().height, track = view - 2 * barInset;
    if (track <= shortestBar) return;
    const double length = std::max(shortestBar, track * view / (view + low + high));
    bar(barInset, track, trackColor);
    bar(barInset + (track - length) * std::clamp(low / (low + high), 0.0, 1.0), length, barColor);
}

// ---- PageView ----

PageView::PageView() {
    setDirection(Direction::horizontal);
    setFading(false);
    setIndicator(false);
}

void PageView::arrange() {
    int index = 0;
    for (const auto& page : children()) page->setPosition(index++ * size().width, 0);
    setInnerSize({index * size().width, size().height});
}

void PageView::setSize(Size size) {
    ScrollView::setSize(size);
    arrange();
    showPage(current);
}

void PageView::addPage(const Ref<Widget>& page) {
    page->setSize(size());
    page->setAnchor({0, 0});
    addChild(page);
    arrange();
}

void PageView::removeAllPages() {
    removeAllChildren();
    arrange();
    showPage(0);
}

void PageView::showPage(int page) {
    current = std::clamp(page, 0, std::max(0, static_cast<int>(pageCount()) - 1));
    turning = false;
    setInnerPosition(placeOf(current));
}

void PageView::turnTo(int page) {
    if (page < 0 || page >= static_cast<int>(pageCount())) return;
    if (page == current && !turning && innerPosition() == placeOf(page)) return;
    current = page;
    turning = true;
    glideTo(placeOf(page), turnTime);
}

void PageView::letGo(Vec2 speed) {
    if (pageCount() == 0) return;
    double page = -innerPosition().x / size().width;
    if (std::abs(speed.x) >= flingThatTurns) page = speed.x < 0 ? std::ceil(page) : std::floor(page);
    turnTo(std::clamp(static_cast<int>(std::lround(page)), 0, static_cast<int>(pageCount()) - 1));
}

void PageView::arrived() {
    if (!std::exchange(turning, false)) return;
    const auto callback = whenTurned;
    if (callback) guarded("a page handler", callback);
}

}  // namespace engine
