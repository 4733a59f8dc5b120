#include "app/public/FlyThrough.h"

#include <algorithm>

#include "app/DataCenter/RoleData.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace {

constexpr double flightTime = 0.3;  // seconds

struct Place {
    double y, height;
    std::string words;
};
constexpr auto placeField = "flyThrough.place";

// The middle of the screen or, during the tutorial, a place above the words that say what to do next.
double restingHeight() {
    constexpr double overTheWords = 130;
    const auto& player = RoleData->player_info;
    const bool isTaught = player.player_id && !player.hasFinishedGuide();
    return Loop::current()->screenSize().height / 2 + (isTaught ? overTheWords : 0);
}

}  // namespace

double takePlace(Node& plank, double height, const std::string& words) {
    const double middle = restingHeight();
    double y = middle;
    for (const auto& other : Loop::current()->scene()->children()) {
        const Place* place = other->fields.get<Place>(placeField);
        if (!place || other->position().y > place->y) continue;  // that message is already leaving
        if (!words.empty() && place->words == words) {
            y = place->y;
            break;
        }
        y = std::min(y, place->y - (place->height + height) / 2);
    }
    if (y < height / 2) y = middle;
    plank.fields.set(placeField, Place{y, height, words});
    return y;
}

double shownHeight(const Node& picture) { return picture.toWorld().apply(picture.area()).height; }

bool newsFlies() {
    const auto isNews = [](const auto& node) { return node->fields.template get<Place>(placeField) != nullptr; };
    return std::ranges::any_of(Loop::current()->scene()->children(), isNews);
}

void flyThrough(Node& plank, Flight flight, const std::string& words) {
    const Size screen = Loop::current()->screenSize();
    const double x = screen.width / 2;
    plank.setPosition(x, -flight.beyond);
    plank.run(sequence(moveTo(flightTime, {x, takePlace(plank, flight.height, words)}), delay(flight.rest),
                       moveTo(flightTime, {x, screen.height + flight.beyond}), call(std::move(flight.whenOver)),
                       remove()));
}
