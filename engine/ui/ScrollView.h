#pragma once

#include "engine/ui/Panel.h"

namespace engine {

enum class ScrollEvent { scrolling, bouncing, top, bottom, left, right };

// A window onto a larger inner area. Children stand in the inner area, y up from its lower left corner. Lookups skip
// the inner area, as if the children were the view's own.
class ScrollView : public Panel {
public:
    enum class Direction { vertical, horizontal, both };

    ScrollView();

    void setDirection(Direction direction) { this->direction = direction; }
    Direction getDirection() const { return direction; }
    void setBounce(bool on) { bounce = on; }
    // The content fades out at an edge beyond which there is more, and a slim bar shows how much. Either can be turned
    // off.
    void setFading(bool on) { fading = on; }
    void setIndicator(bool on) { indicator = on; }

    void setSize(Size size) override;
    // The inner area is never smaller than the view. The top left corner of the content keeps its place, as far as the
    // new size allows.
    void setInnerSize(Size size);
    Size innerSize() const { return inner->size(); }
    // Moves the inner area to exactly this position, even beyond the ends.
    void setInnerPosition(Vec2 position);
    Vec2 innerPosition() const { return inner->position(); }

    enum class End { top, bottom, left, right };
    void jumpTo(End end);
    // Scrolls to an end at an even speed. If rows are added meanwhile, the view goes to the new end.
    void scrollTo(End end, double seconds);
    // Jumps to a place between the ends: 0 is the top or left end, 100 the opposite one.
    void jumpToPercent(double percent);

    // Sets the one handler for all events. The events of a jump come before the jump returns.
    void onScroll(std::function<void(ScrollEvent)> callback) { whenScrolled = std::move(callback); }

    bool takesDrag(Vec2 way) const override;
    void scrollBy(Vec2 steps) override;
    void touchedInside() override;
    void animate(double dt) override;
    void visit(Renderer& renderer, const Affine& parent, double opacity) override;

protected:
    Node& content() override { return *inner; }
    void dragged(const Touch& touch) override;
    void released(const Touch& touch, bool on, const std::function<void()>& tell) override;
    // Starts the motion that follows a drag or a turn of the wheel, and decides where it ends.
    virtual void letGo(Vec2 speed);
    virtual void arrived() {}
    void glideTo(Vec2 target, double seconds);
    // The place nearest to `position` at which the view shows nothing beyond its content.
    Vec2 limited(Vec2 position) const;

    Vec2 speed;

private:
    Vec2 at(End end) const;
    Vec2 along(Vec2 way) const;
    void moveTo(Vec2 position);
    void report(ScrollEvent event);
    void reportEdges(Vec2 before);
    bool fits() const;
    std::pair<double, double> beyondEdges() const;
    void drawIndicator(Renderer& renderer, const Affine& world, double opacity) const;

    Ref<Node> inner = make<Node>();
    std::function<void(ScrollEvent)> whenScrolled;
    Direction direction = Direction::vertical;
    bool bounce = true, dragging = false, fading = true, indicator = true;
    Vec2 grip;  // where the inner area would stand without the pull of the edges

    enum class Motion { none, gliding, travelling } motion = Motion::none;
    Vec2 from, target;
    End end = End::top;
    bool toEnd = false;
    double travelled = 0, duration = 0;
};

// Pages side by side, one shown at a time.
class PageView : public ScrollView {
public:
    PageView();
    void addPage(const Ref<Widget>& page);
    void removeAllPages();
    std::size_t pageCount() const { return children().size(); }
    // Right after turnTo(), this is already the new page.
    int currentPage() const { return current; }
    void turnTo(int page);    // a page outside the range, or the one already shown, changes nothing
    void showPage(int page);  // at once, without an event
    void onTurned(std::function<void()> callback) { whenTurned = std::move(callback); }
    void setSize(Size size) override;

protected:
    void letGo(Vec2 speed) override;
    void arrived() override;

private:
    void arrange();
    Vec2 placeOf(int page) const { return {-page * size().width, 0}; }

    std::function<void()> whenTurned;
    int current = 0;
    bool turning = false;
};

}  // namespace engine
