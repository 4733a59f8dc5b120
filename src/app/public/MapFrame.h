#pragma once

#include <optional>
#include <vector>

#include "app/Shared.h"
#include "engine/scene/Node.h"

// The groups of controls that frame the restaurant, and the rings of buttons that open in it.
//
// A ring opens around its target, a piece or a worker. If something would cover one of its buttons, the ring moves
// inwards, as long as the target stays within its disc. If that isn't enough, the controls in its way disappear or move
// aside until the ring closes.
class MapFrameModule {
public:
    // Adds a group of controls that makes way for a ring: it is hidden then, or moves to `aside` if that is given. A
    // group inside another one makes way separately.
    void add(engine::Node& group, std::optional<engine::Vec2> aside = {});

    // Returns how far the ring must be from `middle`, the middle of its target. The result and `middle` are in the
    // map's coordinates. `layout` contains the ring's disc and buttons.
    engine::Vec2 inward(const engine::Node& ring, engine::Node& layout, engine::Vec2 middle);
    // Brings back the controls that have made way for a ring.
    void comeBack();
    // Call this when a tap at `point`, beside the ring, has closed the ring. The next tap at that point then counts
    // however soon it follows, since it is meant for the map. But if a control has just come back there, it ignores
    // such a quick tap.
    void closedByTapAt(engine::Vec2 point);
    // Returns where something of this size can be fully seen beside the ring, above it if possible; in the screen's
    // coordinates.
    std::optional<engine::Rect> besideRing(engine::Size size);

private:
    struct Group {
        engine::Weak<engine::Node> node;
        std::optional<engine::Vec2> aside;  // where the group moves next: aside, or back to its usual place
        bool isAway = false;
    };
    void lookAtControls();
    void addControls(const engine::Node& node);
    bool isFree(const engine::Rect& place) const;
    bool isCovered(const engine::Rect& place) const;
    std::optional<engine::Vec2> nearestFree(double furthest) const;
    engine::Vec2 intoPicture() const;
    void makeWay(engine::Vec2 ringMoved);
    static void put(Group& group, bool away);

    std::vector<Group> groups;
    std::vector<engine::Rect> controls, buttons;  // screen coordinates; kept, so that a still ring allocates nothing
};
inline Shared<MapFrameModule> MapFrame;
