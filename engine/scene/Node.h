#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/scene/Action.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scheduler.h"
#include "engine/ui/Pin.h"

namespace engine {

class Renderer;
class TouchTarget;

// Something with a place in the picture, and its children.
//
// A child's position counts from its parent's lower-left corner. Removal takes effect at once, but the memory lives to
// the end of the frame: a handler may remove its own screen and go on.
class Node : public Object {
public:
    Node() = default;
    ~Node() override;

    // ---- values ----
    const std::string& name() const { return nodeName; }
    void setName(std::string name) { nodeName = std::move(name); }
    // Whether a search for the name finds the node.
    virtual bool answersTo(std::string_view name) const { return nodeName == name; }
    int tag() const { return nodeTag; }
    void setTag(int tag) { nodeTag = tag; }

    Vec2 position() const { return place; }
    void setPosition(Vec2 position);
    void setPosition(double x, double y) { setPosition(Vec2{x, y}); }
    Vec2 scale() const { return scaling; }
    void setScale(double scale) { setScale(scale, scale); }
    void setScale(double x, double y);
    double rotation() const { return turn; }
    void setRotation(double degrees);
    Vec2 skew() const { return skewing; }
    void setSkew(Vec2 degrees);  // y = 180° mirrors it left to right
    Vec2 anchor() const { return anchoring; }
    void setAnchor(Vec2 share);
    Size size() const { return extent; }
    virtual void setSize(Size size);
    Rect area() const { return {0, 0, extent.width, extent.height}; }  // in its own space

    bool isVisible() const { return visible; }  // the node's own flag, whatever its parents show
    virtual void setVisible(bool visible) { this->visible = visible; }
    double opacity() const { return opaque; }  // 0 to 255; multiplies down to the children
    void setOpacity(double opacity) { opaque = std::clamp(opacity, 0.0, 255.0); }
    Color tint() const { return coloring; }  // colours the node's own picture only
    virtual void setTint(Color color) { coloring = color; }

    std::int64_t z() const { return depth; }
    void setZ(std::int64_t z);

    Fields fields;
    std::unique_ptr<const Pin> pin;  // set by layouts: how it keeps its place when its parent gets another size

    // ---- the tree ----
    // A scroll view keeps its children in an inner node. The functions down to removeAllChildren() skip that node, as
    // if the children were the view's own. But parent() of such a child returns the inner node.
    void addChild(const Ref<Node>& child);
    void addChild(const Ref<Node>& child, std::int64_t z);
    const std::vector<Ref<Node>>& children() const;  // in the order of adding
    Node* child(std::string_view name) const;        // the first direct child of the name
    Node* child(int tag) const;
    Node* descendant(std::string_view name) const;  // level by level: the one nearest to this node
    void removeAllChildren();

    Node* parent() const { return above; }
    void removeFromParent();
    // Like removeFromParent(), but a node without a parent is removed as soon as it has entered the scene: screens may
    // close themselves while they are being built.
    void removeSelf();
    // Moves the node to another parent. Its actions, timers and animations run on.
    void changeParent(Node& parent);

    bool exists() const override;
    bool isRunning() const { return running; }
    bool isShown() const;  // visible, with all parents, in the running scene
    // Whether something in front of the node dims or hides the whole screen. If so, a node that has called
    // hideBehindShades() isn't drawn.
    bool isBehindShade() const;

    // ---- notices ----
    void whenEntered(std::function<void()> callback) { notices().entered.push_back(std::move(callback)); }
    void whenShown(std::function<void()> callback) { notices().transitionDone.push_back(std::move(callback)); }
    void whenLeft(std::function<void()> callback) { notices().left.push_back(std::move(callback)); }

    // ---- time ----
    using ActionHandle = ActionRunner::Handle;
    ActionHandle run(Action action, std::function<void()> whenCutShort = nullptr);
    void stop(ActionHandle handle);
    void stopAllActions();  // this node's own; its children's go on
    Scheduler::Handle every(double period, std::function<void()> callback);
    Scheduler::Handle after(double delay, std::function<void()> callback);
    Scheduler::Handle eachFrame(std::function<void(double dt)> callback);
    void stopAllTimers();
    void pause() { paused = true; }  // stops this node's own actions, timers, animation and touches
    void resume() { paused = false; }
    bool isPaused() const { return paused; }

    // ---- spaces ----
    const Affine& toParent() const;
    Affine toWorld() const;
    Vec2 toWorld(Vec2 point) const { return toWorld().apply(point); }
    Vec2 fromWorld(Vec2 point) const { return toWorld().inverse().apply(point); }
    virtual Rect boundingBox() const { return toParent().apply(area()); }
    // The node's place on the screen.
    Vec2 worldPosition() const { return above ? above->toWorld(place) : place; }

    // ---- drawing ----
    virtual void visit(Renderer& renderer, const Affine& parent, double opacity);
    const std::vector<Node*>& inDrawingOrder();  // by z, then in the order of adding

    // Draws the node, with everything in it, as the whole screen. Leaves out what lies behind a solid node that fills
    // the screen.
    void drawScreen(Renderer& renderer, Size screen);
    // Whether the node's own picture fills its area and lets nothing through.
    virtual bool isSolid() const { return false; }
    // A shade dims what lies behind it when it fills the screen. A frosted shade also blurs what lies behind it.
    virtual bool isShade() const { return false; }
    virtual bool isFrosted() const { return false; }
    // Leaves the node out of the picture while it is behind a shade. For controls, which would only distract from the
    // window in front.
    void hideBehindShades() { throughShades = false; }
    // Whether it clips its children to its area.
    virtual bool isClipping() const { return false; }

    // ---- touch: see Dispatcher ----
    virtual TouchTarget* touchTarget() { return nullptr; }
    // Whether a drag that goes this way belongs to the node rather than to the widget below the finger.
    virtual bool takesDrag(Vec2 /*way*/) const { return false; }
    // Called when a finger has come down on something inside the node.
    virtual void touchedInside() {}
    virtual void scrollBy(Vec2 /*way*/) {}
    // Whether a touch at this point would go no further than this node.
    virtual bool swallowsAt(Vec2 /*point*/) const { return false; }
    // Whether the node hides its children at this point of the screen.
    virtual bool cutsOff(Vec2 /*point*/) const { return false; }

    // Called each frame once the loop has been told to startAnimating(node).
    virtual void animate(double /*dt*/) {}

    // For the action runner and the scheduler only.
    ActionRunner::Runs& actionRuns() { return runs; }
    bool ownsTimers = false;

protected:
    virtual void draw(Renderer&, const Affine& /*world*/, double /*opacity, 0 to 1*/) {}
    virtual void onEnter() {}
    virtual void onLeave() {}
    // Returns the node to which children are added, and in which lookups begin.
    virtual Node& content() { return *this; }
    const Node& content() const { return const_cast<Node*>(this)->content(); }
    void addOwnChild(const Ref<Node>& child);
    // Mirrors the node with its children, on top of its scale.
    void setMirror(bool x, bool y);

private:
    friend class Loop;
    struct Notices {
        std::vector<std::function<void()>> entered, transitionDone, left;
    };
    Notices& notices();
    static void tell(const std::vector<std::function<void()>> Notices::* which, const Node& node);

    void enter();
    void transitionFinished();
    void leave();
    void silence();  // leaves the scene without calling any handlers
    void endAll();   // actions and timers of the whole branch
    void detach();
    std::vector<Node*> childList() const;  // a copy, for walks that may change the tree
    void sortChildren();
    struct Search;
    bool findCover(const Affine& parent, int levels, Search& search);
    bool holdsShade(const Affine& parent, int levels, Size screen) const;
    void drawOwn(Renderer& renderer, const Affine& world, double opacity);

    std::string nodeName;
    int nodeTag = -1;
    Vec2 place, scaling{1, 1}, skewing, anchoring, mirror{1, 1};
    Size extent;
    double turn = 0, opaque = 255;
    Color coloring;
    std::int64_t depth = 0;
    bool visible = true, running = false, paused = false, removeOnEnter = false;
    bool attached = false;  // the parent holds the node
    bool unsorted = false;
    std::uint32_t added = 0;            // its place among the children, as of their last sorting
    std::uint32_t coveredChildren = 0;  // how many of the rearmost children the current picture leaves out
    bool coveredItself = false;
    bool throughShades = true, leftOut = false;
    // For the frontmost frosted node: the blurred picture behind it is kept from an earlier frame, or drawn anew.
    enum class Glass : std::uint8_t { clear, kept, anew } glass = Glass::clear;
    std::uint64_t frostTicket = 0;

    Node* above = nullptr;
    std::vector<Ref<Node>> below;     // in the order of adding
    std::vector<Node*> drawingOrder;  // by z, then in the order of adding

    mutable Affine local;
    mutable bool moved = true;
    std::unique_ptr<Notices> told;
    ActionRunner::Runs runs;
};

}  // namespace engine
