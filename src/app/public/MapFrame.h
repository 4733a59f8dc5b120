#pragma once

#include <optional>
#include <vector>

#include "app/Shared.h"
#include "engine/scene/Node.h"

// The groups of controls that frame the restaurant, and the rings of buttons that open in it.
//
// A ring stands round its piece or its worker. Where something would cover one of its buttons, it moves inward, as long
// as that one still lies within its disc. Where that is not enough, the controls in its way are gone until it closes.
class MapFrameModule {
public:
    // Within another group it goes by itself. `aside`: where it goes instead.
    void add(engine::Node& group, std::optional<engine::Vec2> aside = {});

    // How far from the middle of its thing the ring stands, both on the map. `layout` holds its disc and its buttons.
    engine::Vec2 inward(const engine::Node& ring, engine::Node& layout, engine::Vec2 middle);
    // The ring has closed.
    void comeBack();
    // By a tap beside it: the next one is for what stands there on the map, however soon it follows. It isn't for a
    // control that has only now come back.
    void closedByTapAt(engine::Vec2 point);
    // Where beside that ring something of this size is seen whole, over it if possible; on the screen.
    std::optional<engine::Rect> besideRing(engine::Size size);

private:
    struct Group {
        engine::Weak<engine::Node> node;
        std::optional<engine::Vec2> aside;  // its other place: the usual one while it is away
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
    std::vector<engine::Rect> controls, buttons;  // on the screen; kept, so that a still ring allocates nothing
};
inline Shared<MapFrameModule> MapFrame;
