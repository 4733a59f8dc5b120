#include "app/public/FlyThrough.h"

#include <algorithm>
#include <map>

#include "engine/scene/Loop.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace {

constexpr double flight = 0.3;  // seconds
constexpr double purseBar = 68, besideNote = 10;
constexpr double lowest = 0.6;  // of the screen's height: from there on news lie over each other

// What a plank takes up below the screen's upper edge.
struct Place {
    double from, to;
    std::string words;
    bool isFree = false;  // it is on its way out
};
constexpr auto placeField = "flyThrough.place";

Place* placeOf(const Node& plank) { return plank.isRunning() ? plank.fields.get<Place>(placeField) : nullptr; }

double freePlace(double highest, double height, const std::string& words) {
    std::map<double, double> taken;
    for (const auto& plank : Loop::current()->scene()->children()) {
        const Place* place = placeOf(*plank);
        if (!place || place->isFree) continue;
        if (!words.empty() && place->words == words) return place->from;
        taken[place->from] = std::max(taken[place->from], place->to);
    }
    double top = highest;
    for (const auto& [from, to] : taken) {
        if (from < top + height) top = std::max(top, to);
    }
    return top + height < lowest * Loop::current()->screenSize().height ? top : highest;
}

}  // namespace

std::optional<Rect> missionNote() {
    const Node* mission = Loop::current()->scene()->descendant("mainMission");
    if (!mission || !mission->isShown()) return {};
    return mission->toWorld().apply(mission->children().front()->boundingBox());
}

double takePlace(Node& plank, double highest, double height, const std::string& words) {
    const double from = freePlace(highest, height, words);
    plank.fields.set(placeField, Place{from, from + height, words});
    return from;
}

void leavePlace(Node& plank) {
    if (Place* place = placeOf(plank)) place->isFree = true;
}

bool newsFlies() {
    return std::ranges::any_of(Loop::current()->scene()->children(), [](const auto& node) { return placeOf(*node); });
}

// The plank itself rests in the middle of the screen, and what it is made of above.
void flyThrough(Node& plank, Rect reach, double rest, const std::string& words) {
    const Size screen = Loop::current()->screenSize();
    const double x = screen.width / 2, top = screen.height, half = reach.height / 2;
    const auto note = missionNote();
    const double left = std::max(x - reach.width / 2, note ? note->right() + besideNote : 0);
    const double place = takePlace(plank, purseBar, reach.height, words);
    plank.setPosition(x, -half);
    plank.run(sequence(moveTo(flight, {x, top / 2}), delay(rest), call([&plank] { leavePlace(plank); }),
                       moveTo(flight, {x, top + half}), remove()));
    for (const auto& part : plank.children()) {
        part->setPosition(part->position() + Vec2{left - x - reach.x, 0});
        part->run(moveBy(flight, {0, top / 2 - place - reach.top()}));
    }
}
