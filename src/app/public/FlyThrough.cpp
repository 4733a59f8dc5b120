#include "app/public/FlyThrough.h"

#include "engine/scene/Loop.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace {

constexpr double flight = 0.3;  // seconds
constexpr double purseBar = 64;

}  // namespace

// The plank itself rests in the middle of the screen, and what it is made of above.
void flyThrough(Node& plank, double x, double height, double rest) {
    const double top = Loop::current()->screenSize().height, half = height / 2;
    plank.setPosition(x, -half);
    plank.run(sequence(moveTo(flight, {x, top / 2}), delay(rest), moveTo(flight, {x, top + half}), remove()));
    for (const auto& part : plank.children()) part->run(moveBy(flight, {0, top / 2 - purseBar - half}));
}
