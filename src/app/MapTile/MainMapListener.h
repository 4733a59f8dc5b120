#pragma once

#include <functional>
#include <vector>

#include "app/DataCenter/TilePoint.h"
#include "app/LayoutMap.h"
#include "app/Shared.h"
#include "engine/scene/Dispatcher.h"

// The camera over the restaurant map: one finger pans it, two fingers zoom.
class MainMapListenerModule {
public:
    static constexpr double smallest = 0.6, largest = 1.4;  // the zoom; it begins at its largest

    ~MainMapListenerModule() { removeMoveMap(); }
    void initMap(const LayoutMap& container);
    void removeMoveMap();

    double getMapScale() const;
    void setMapPos(double x, double y);  // even out of bounds; the next touch brings it back
    void panBy(engine::Vec2 way);        // `way` is in screen units; stays within bounds
    // Moves the map to the middle of the restaurant, if the tutorial is over.
    void UpdataPosMap();
    void setMapPosForTile(TilePoint cell);

    // Whether the touch that is under way has dragged or pinched the map.
    bool getMoveKey() const { return move_key; }
    void setMoveKey(bool moved) { move_key = moved; }
    // Figures let touches through to the map and to the figures behind them. So each figure under a tap asks whether it
    // may answer: the one that asks first may, and none after a drag of the map.
    bool takeTap();

    // Whether guests are inside: when the map is zoomed in, their murmur can be heard. Set by the running restaurant.
    std::function<bool()> guestsAreInside;

private:
    void began(const std::vector<engine::Touch>& touches);
    void moved(const std::vector<engine::Touch>& touches);
    void pinch(const engine::Touch& first, const engine::Touch& second);
    void pan(const engine::Touch& touch);
    void panTo(engine::Vec2 target);
    void ended(const std::vector<engine::Touch>& touches);

    engine::Weak<engine::Node> map, mapBg;  // the node that zooms, the one that pans
    engine::Dispatcher::MultiRef lis;
    engine::Vec2 range;  // how far the map can be panned at its largest
    bool move_key = false;
    std::size_t fingers = 0;  // on the map
    double tapTakenAt = -1;

    bool panning = false;
    engine::Vec2 panAtTouch, touchedAt;
    double lastPinch = 0;  // the zoom that was asked for last, even if it was too much
};
inline Shared<MainMapListenerModule> MainMapListener;
