#include "app/public/FlyThrough.h"

#include <algorithm>

#include "engine/scene/Loop.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace {

constexpr double flight = 0.3;  // seconds
constexpr double purseBar = 68, besideNote = 10;

}  // namespace

std::optional<Rect> missionNote() {
    const Node* mission = Loop::current()->scene()->descendant("mainMission");
    if (!mission || !mission->isShown()) return {};
    return mission->toWorld().apply(mission->children().front()->boundingBox());
}

// The plank itself rests in the middle of the screen, and what it is made of above.
void flyThrough(Node& plank, Rect reach, double rest) {
    const Size screen = Loop::current()->screenSize();
    const double x = screen.width / 2, top = screen.height, half = reach.height / 2;
    const auto note = missionNote();
    const double left = std::max(x - reach.width / 2, note ? note->right() + besideNote : 0);
    plank.setPosition(x, -half);
    plank.run(sequence(moveTo(flight, {x, top / 2}), delay(rest), moveTo(flight, {x, top + half}), remove()));
    for (const auto& part : plank.children()) {
        part->setPosition(part->position() + Vec2{left - x - reach.x, 0});
        part->run(moveBy(flight, {0, top / 2 - purseBar - reach.top()}));
    }
}
