#pragma once

#include <optional>

#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"
#include "app/Shared.h"
#include "engine/scene/Dispatcher.h"

// Touches on the restaurant map: which cell lies under a finger, which decoration is selected, and where it is dragged.
class TileMapListenerModule {
public:
    ~TileMapListenerModule() { removeEventListen(); }
    // The map's container, then the map on it.
    void initOnHomeScene(const LayoutMap& container);
    void initOnTileLayer(engine::Node& layer);

    // ---- cells and points ----
    // The middle of a cell, on the map.
    engine::Vec2 TileMapPointChangeForTouch(TilePoint cell) const;
    // The cell under a point of the screen, also outside the room.
    AdornMove TouchPointChangeForTileMap(engine::Vec2 point) const;
    // The piece of wall there, if any. The front walls count only while they show.
    AdornMove TouchPointChangeForWallPos(engine::Vec2 point) const;

    // ---- selection ----
    // A tap on a decoration. Ignored while another one is selected, and after a drag of the map.
    void addNodeTouch(AdornNode& node);
    void CleanTouchNode() { selected = {}; }
    AdornNode* selection() const { return selected.get(); }
    // This finger has hold of it, whatever others do.
    void drag(const engine::Touch& touch);

    // ---- switches ----
    bool Touch_Key = false;  // decorations can be selected and dragged
    void setTouchListener(bool on) { Touch_Key = on; }
    // The player arranges the restaurant.
    void setTouchListenerOnMain(bool on);
    bool getTouchListenerOnMain() const;
    void pauseEventListener();
    void resumeEventListener();
    void removeEventListen();

private:
    engine::Vec2 toMap(engine::Vec2 screen) const;
    void moved(const engine::Touch& touch);
    void ended(const engine::Touch& touch);
    void dragTo(engine::Vec2 point);
    void moveSelection(engine::Vec2 point);
    bool ringIsOpen() const;

    engine::Weak<engine::Node> Node_center, mapBg, mapLayer;  // zoomed, panned, and where the map stands on it
    engine::Weak<AdornNode> selected;
    engine::Dispatcher::ListenerRef lis;
    std::optional<int> finger;  // that drags on the map
    TilePoint anchor;           // the cell on which it came down
    engine::Vec2 draggedTo;     // where it last moved the selection to
    double overFinger = 0;      // the ring, and so the finger, may be so far below what hangs on a wall
};
inline Shared<TileMapListenerModule> TileMapListener;
