#pragma once

#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"
#include "app/Shared.h"

// Touches on the restaurant map: which cell lies under a finger, and which decoration is selected. The ring around that
// one has the finger that drags it.
class TileMapListenerModule {
public:
    // The map's container, then the map on it.
    void initOnHomeScene(const LayoutMap& container);
    void initOnTileLayer(engine::Node& layer) { mapLayer = &layer; }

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

    // ---- switches ----
    bool Touch_Key = false;  // decorations answer to taps
    void setTouchListener(bool on) { Touch_Key = on; }
    // The player arranges the restaurant.
    void setTouchListenerOnMain(bool on);
    bool getTouchListenerOnMain() const;
    // A screen has come up over the map.
    void pauseEventListener() { paused = true; }
    void resumeEventListener() { paused = false; }
    // Whether the selected decoration follows a finger.
    bool canDrag() const { return getTouchListenerOnMain() && !paused; }

private:
    engine::Vec2 toMap(engine::Vec2 screen) const;

    engine::Weak<engine::Node> Node_center, mapBg, mapLayer;  // zoomed, panned, and where the map stands on it
    engine::Weak<AdornNode> selected;
    bool paused = false;
};
inline Shared<TileMapListenerModule> TileMapListener;
