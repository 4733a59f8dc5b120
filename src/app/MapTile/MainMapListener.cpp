#include "app/MapTile/MainMapListener.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/public/QvSound.h"
#include "engine/scene/Loop.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {

constexpr Vec2 firstPan{0, 223};
constexpr double wildPinch = 1.4;  // a pinch that grows this much at once zooms, but doesn't move the map
constexpr double dragThreshold = 7;

Vec2 clamped(Vec2 place, Vec2 bounds) {
    return {std::clamp(place.x, -bounds.x, bounds.x), std::clamp(place.y, -bounds.y, bounds.y)};
}

// The further the map is zoomed out, the less far it can be panned.
Vec2 panFactors(double zoom) {
    if (zoom >= 1) return {1, 1};
    if (zoom <= MainMapListenerModule::smallest) return {0.4, 0.5};
    return {zoom - 0.2, zoom};
}

double narrowed(double range, double whole, double factor) { return range - range * (whole - factor) / 2 / factor; }

}  // namespace

void MainMapListenerModule::initMap(const LayoutMap& container) {
    removeMoveMap();
    map = &container["Node_center"];
    mapBg = &container["Image_1"];
    const Rect ground = mapBg->boundingBox();
    range = {ground.width / 3 - 200, ground.height / 3 - 100};
    map->setScale(largest);
    map->fields.set("ground", true);  // the wheel zooms it even where widgets stand on it
    mapBg->setPosition(firstPan);
    lastPinch = largest;
    move_key = panning = false;
    fingers = 0;

    MultiTouchListener listener;
    listener.began = [this](const auto& touches) { began(touches); };
    listener.moved = [this](const auto& touches) { moved(touches); };
    listener.ended = listener.cancelled = [this](const auto& touches) { ended(touches); };
    lis = Loop::current()->dispatcher.listen(std::move(listener));
}

void MainMapListenerModule::removeMoveMap() {
    if (lis) Loop::current()->dispatcher.remove(lis);
    lis = nullptr;
    map = mapBg = {};
}

double MainMapListenerModule::getMapScale() const { return map ? map->scale().x : 1; }

void MainMapListenerModule::setMapPos(double x, double y) {
    if (mapBg) mapBg->setPosition(x, y);
}

void MainMapListenerModule::panBy(Vec2 way) {
    if (mapBg) panTo(mapBg->position() + way * (1 / getMapScale()));
}

void MainMapListenerModule::panTo(Vec2 target) {
    const Vec2 factors = panFactors(lastPinch);
    mapBg->setPosition(clamped(target, {narrowed(range.x, 1, factors.x), narrowed(range.y, 1, factors.y)}));
}

void MainMapListenerModule::UpdataPosMap() {
    const auto& player = RoleData->player_info;
    if (player.guide >= tutorial::finished) setMapPos(0, -360 + (Max_CT_Level - player.ct_level) * 40);
}

void MainMapListenerModule::setMapPosForTile(TilePoint cell) {
    setMapPos(-30 * (cell.m - cell.n),
              -360 + 30 * (Max_CT_Level - RoleData->player_info.ct_level) + 15 * (cell.m + cell.n));
}

// ---- touches ----

void MainMapListenerModule::began(const std::vector<Touch>& touches) {
    move_key = false;
    fingers += touches.size();
    if (!map || !mapBg) return;
    panning = true;
    panAtTouch = mapBg->position();
    touchedAt = map->fromWorld(touches.front().position);
}

void MainMapListenerModule::moved(const std::vector<Touch>& touches) {
    if (!map || !mapBg) return;
    if (touches.size() > 1) {
        pinch(touches[0], touches[1]);
    } else if (panning) {
        pan(touches[0]);
    }
}

void MainMapListenerModule::pinch(const Touch& first, const Touch& second) {
    move_key = true;
    panning = false;
    const double before = (first.previous - second.previous).length();
    const double now = (first.position - second.position).length();
    if (before == 0) return;
    const double zoom = lastPinch = map->scale().x * now / before;
    if (zoom < smallest || zoom > largest) return;
    map->setScale(zoom);
    if (zoom >= QvSoundModule::closeBy && guestsAreInside && guestsAreInside()) {
        QvSound->playMapScaleSound();
    } else {
        QvSound->clearMapScaleSound();
    }
    if (now / before >= wildPinch) return;
    const Vec2 bounds{narrowed(range.x, largest, zoom), narrowed(range.y, largest, zoom)};
    mapBg->setPosition(clamped(mapBg->position(), bounds));
}

void MainMapListenerModule::pan(const Touch& touch) {
    const Vec2 factors = panFactors(lastPinch);
    const Vec2 way = map->fromWorld(touch.position) - touchedAt;
    if (std::abs(way.x) > dragThreshold / factors.x || std::abs(way.y) > dragThreshold / factors.y) move_key = true;
    panTo({std::floor(panAtTouch.x + way.x), std::floor(panAtTouch.y + way.y)});
}

bool MainMapListenerModule::takeTap() {
    const double now = Loop::current()->time();
    return !move_key && std::exchange(tapTakenAt, now) != now;
}

// After a pinch, `move_key` stays set until the last finger has been lifted, so that lifting it taps nothing.
void MainMapListenerModule::ended(const std::vector<Touch>& touches) {
    panning = false;
    fingers -= touches.size();
    move_key = move_key && fingers;
}
