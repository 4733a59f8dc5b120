#pragma once

#include <array>
#include <functional>
#include <string>

#include "app/Spare/Attr.h"
#include "engine/ui/Widget.h"

// Tips with one or two texts, or about an item. A registered tip shows while a finger is held on its widget. Only one
// shows at a time, but a tip of TipNodeHelper may show beside it.
namespace TipUIHelper {

using Tip = engine::Ref<engine::Node>;
inline constexpr double width = 285;

// The second text is orange. "WithDifColor" swaps the colours of the two.
Tip createTextTip(const std::string& desc1, const std::string& desc2);
Tip createTextTipWithDifColor(const std::string& desc1, const std::string& desc2);
Tip createItemTip(int reward_type, int item_id);

struct Equipment {
    struct Slot {
        int kind = 0;  // 0 = none
        std::string name;
    };
    std::string name, desc, icon;
    std::array<Slot, 3> slots;
    Attr values;
};
Tip createEquipTip(const Equipment& equipment);

void registTextTip(engine::Widget& target, std::string desc1, std::string desc2);
void registTextTip2(engine::Widget& target, std::string desc1, std::string desc2);   // with the colours swapped
void registTextTip3(engine::Widget& target, std::function<std::string()> descFunc);  // asks for the text at each press
inline void registSkillTip(engine::Widget& target, std::string desc1) { registTextTip(target, std::move(desc1), ""); }
// Does nothing: tips for rewards come from TipNodeHelper.
inline void registTip(int /*reward_type*/, int /*item_id*/, engine::Widget& /*target*/) {}

// Puts the tip beside the target, towards the middle of the screen.
void setTipPos(engine::Node& tip, const engine::Node& target);

}  // namespace TipUIHelper
