#pragma once

#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"
#include "app/Shared.h"

// Touches on the restaurant map: which cell lies under a finger, and which decoration is selected. The ring around the
// selected decoration handles the finger that drags it.
class TileMapListenerModule {
public:
    // These two set the map's container, and then the map in it.
    void initOnHomeScene(const LayoutMap& container);
    void initOnTileLayer(engine::Node& layer) { mapLayer = &layer; }

    // ---- cells and points ----
    // The middle of a cell, on the map.
    engine::Vec2 TileMapPointChangeForTouch(TilePoint cell) const;
    // The cell under a point of the screen, also outside the room.
    AdornMove TouchPointChangeForTileMap(engine::Vec2 point) const;
    // The piece of wall under a point of the screen, if any. The front walls count only while they show.
    AdornMove TouchPointChangeForWallPos(engine::Vec2 point) const;

    // ---- selection ----
    // Selects a decoration that was tapped. Ignored while another one is selected, and after a drag of the map.
    void addNodeTouch(AdornNode& node);
    void CleanTouchNode() { selected = {}; }
    AdornNode* selection() const { return selected.get(); }

    // ---- switches ----
    bool Touch_Key = false;  // decorations answer to taps
    void setTouchListener(bool on) { Touch_Key = on; }
    // Whether the player is arranging the restaurant.
    void setTouchListenerOnMain(bool on);
    bool getTouchListenerOnMain() const;
    // While paused, decorations can't be dragged: another screen covers the map, or nobody is arranging the restaurant.
    void pauseEventListener() { paused = true; }
    void resumeEventListener() { paused = false; }
    // Whether the selected decoration follows a finger.
    bool canDrag() const { return getTouchListenerOnMain() && !paused; }

private:
    engine::Vec2 toMap(engine::Vec2 screen) const;

    engine::Weak<engine::Node> Node_center, mapBg, mapLayer;  // the node that zooms, the one that pans, the map on it
    engine::Weak<AdornNode> selected;
    bool paused = false;
};
inline Shared<TileMapListenerModule> TileMapListener;
