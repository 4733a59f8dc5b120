#include "app/MainUI/FeatureRow.h"

#include <array>
#include <string_view>

#include "app/ScreenLayer.h"
#include "engine/scene/Action.h"

using namespace engine;

namespace {

constexpr double slideWay = 150, slideTime = 0.3;
constexpr Vec2 overTheNews{0, 30};
constexpr double flipTime = 0.1, flipPause = 0.03;

// The buttons on the two sides of a slot. Those that the tutorial points at are in front.
struct Slot {
    std::string_view front, back;
};
constexpr std::array<Slot, 5> slots{{{"Button_operate", "Button_operate"},
                                     {"Button_employee", "Button_msls"},
                                     {"Button_menu", "Button_guanggao"},
                                     {"Button_decorate", "Button_note"},
                                     {"Button_arrange", "Button_share"}}};

}  // namespace

FeatureRow::FeatureRow(const LayoutMap& map) : map(map) {
    map["Button_jingying"].setVisible(false);
    for (const Slot& slot : slots) {
        if (slot.back != slot.front) map[slot.back].setVisible(false);
    }
    onTap(map["Button_more"], [this] { turnTo(!turned); });
}

bool FeatureRow::isOut() const { return out && map["Node_row"].isVisible(); }

void FeatureRow::slide(bool out) {
    if (out && turned) turnTo(false);
    this->out = out;
    Node& row = map["Node_row"];
    row.stopAllActions();
    row.setVisible(true);
    if (out) return void(row.run(eased(backOut, moveTo(slideTime, overTheNews))));
    row.run(sequence(eased(backIn, moveTo(slideTime, {0, -slideWay})), hide()));
}

std::optional<Vec2> FeatureRow::position() const {
    if (!isOut()) return {};
    return map["Node_row"].worldPosition();
}

// Each button shrinks to a line, and the one behind it opens: a wave that runs along the row.
void FeatureRow::turnTo(bool back) {
    turned = back;
    map["Button_more"].setScale(back ? -1 : 1, 1);
    double wait = 0;
    for (const Slot& slot : slots) {
        if (slot.back == slot.front) continue;
        Node &shown = map[back ? slot.back : slot.front], &hidden = map[back ? slot.front : slot.back];
        hidden.stopAllActions();
        hidden.run(sequence(delay(wait), scaleTo(flipTime, 0, 1), hide()));
        shown.stopAllActions();
        shown.setVisible(false);
        shown.setScale(0, 1);
        shown.run(sequence(delay(wait + flipTime), show(), eased(backOut, scaleTo(2 * flipTime, 1, 1))));
        wait += flipPause;
    }
}
