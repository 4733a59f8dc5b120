#include "app/public/NameField.h"

#include "app/DataCenter/ConfigData.h"
#include "engine/Random.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

constexpr int LONGEST_NAME = 8;  // characters
constexpr double RAISED = 100;   // above its place, while the keyboard covers the lower half
constexpr double MOVE_TIME = 1.0 / 60;

void move(Node& panel, Vec2 place) {
    panel.stopAllActions();
    panel.run(moveTo(MOVE_TIME, place));
}

// The tap that ends the typing may be one on a button, which must not slip away from below the finger.
void settle(const TextField& field, Node& panel, Vec2 home) {
    if (field.isTyping()) return;
    if (!Loop::current()->dispatcher.isTouched()) return move(panel, home);
    panel.after(MOVE_TIME, [&field, &panel, home] { settle(field, panel, home); });
}

}  // namespace

void initNameField(TextField& field, Node& panel) {
    field.setLimit(LONGEST_NAME);
    field.setLimited(true);
    field.onEdit([&field, &panel, home = panel.position()](TextField::Event event) {
        if (event == TextField::Event::attached) move(panel, home + Vec2{0, RAISED});
        if (event == TextField::Event::detached) settle(field, panel, home);
    });
}

std::string randomName() {
    const auto& rows = ConfigData->st_player_name;
    if (rows.empty()) return "";
    const auto draw = [&] { return rows.find(static_cast<int>(randomBetween(1, std::ssize(rows)))); };
    std::string name = draw()->name1;
    name += draw()->name2;
    name += draw()->name3;
    return name;
}
