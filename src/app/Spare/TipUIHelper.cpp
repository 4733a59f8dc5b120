#include "app/Spare/TipUIHelper.h"

#include "app/QVutil.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace TipUIHelper {

namespace {

constexpr double margin = 30, leastHeight = 80, textLeft = -width / 2 + 20;
constexpr std::string_view tipName = "text_tip", watcherName = "text_tip_watcher";

LayoutMap textTip(const std::string& desc1, const std::string& desc2) {
    const LayoutMap tip = QVutil->createCellNode("GeneralUIall/GeneralUIView_holdTip_skill");
    const auto write = [](Label& label, const std::string& text) {
        label.setArea({width - margin, 0});
        label.setText(text);
        return text.empty() ? 0 : label.size().height;
    };
    Label &first = tip.text("Text_skill_01_N"), &second = tip.text("Text_skill_02_N");
    const double height = std::max(write(first, desc1) + write(second, desc2) + margin, leastHeight);
    tip["Image_baseMap_skill"].setSize({width, height});
    first.setPosition(textLeft, height / 2 - 15);
    second.setPosition(textLeft, -height / 2 + 5);
    return tip;
}

void removeTip() {
    Node* scene = Loop::current()->scene();
    if (Node* tip = scene ? scene->child(tipName) : nullptr) tip->removeFromParent();
}

void showWhileHeld(Widget& target, std::function<Tip()> create) {
    if (!target.child(watcherName)) {
        const auto watcher = make<Node>();
        watcher->setName(std::string(watcherName));
        watcher->whenLeft(removeTip);
        target.addChild(watcher);
    }
    target.setTouchEnabled(true);
    target.onTouch([create = std::move(create)](const TouchEvent& event) {
        if (event.name == TouchEvent::moved) return;
        removeTip();
        if (event.name != TouchEvent::began) return;
        const Tip tip = create();
        tip->setName(std::string(tipName));
        setTipPos(*tip, event.target);
        Loop::current()->scene()->addChild(tip);
    });
}

}  // namespace

Tip createTextTip(const std::string& desc1, const std::string& desc2) { return textTip(desc1, desc2).root; }

Tip createTextTipWithDifColor(const std::string& desc1, const std::string& desc2) {
    const LayoutMap tip = textTip(desc1, desc2);
    Label &first = tip.text("Text_skill_01_N"), &second = tip.text("Text_skill_02_N");
    const Color plain = first.style().color;
    first.setColor(second.style().color);
    second.setColor(plain);
    return tip.root;
}

Tip createItemTip(int reward_type, int item_id) {
    const LayoutMap tip = QVutil->createSceneNode("GeneralUIall/GeneralUIView_holdTip_daoju");
    const auto item = CellHelper::setCell(QVutil->createMap(tip["ProjectNode_daojuIcon"]), reward_type, item_id, 0);
    CellHelper::showCount(tip, "");
    tip.text("Text_name_N").setText(item.name);
    tip.text("Text_illustrate_N").setText(item.desc);
    return tip.root;
}

Tip createEquipTip(const Equipment& equipment) {
    const LayoutMap tip = QVutil->createSceneNode("GeneralUIall/GeneralUIView_holdTip_equip");
    tip.image("Image_itemIcon").load(equipment.icon);
    CellHelper::showCount(tip, "");
    tip.text("Text_name_N").setText(equipment.name);
    tip.text("Text_illustrate_N").setText(equipment.desc);
    for (int line = 1; const auto& [kind, name] : equipment.slots) {
        tip.text("Text_attribute_0" + std::to_string(line++) + "_N")
            .setText(kind ? name + "+" + equipment.values.getStr(kind) : "");
    }
    return tip.root;
}

void registTextTip(Widget& target, std::string desc1, std::string desc2) {
    showWhileHeld(target, [=] { return createTextTip(desc1, desc2); });
}

void registTextTip2(Widget& target, std::string desc1, std::string desc2) {
    showWhileHeld(target, [=] { return createTextTipWithDifColor(desc1, desc2); });
}

void registTextTip3(Widget& target, std::function<std::string()> descFunc) {
    showWhileHeld(target, [=] { return createTextTip(descFunc(), ""); });
}

void setTipPos(Node& tip, const Node& target) {
    const Node* ofText = tip.descendant("Image_baseMap_skill");
    const Size box = (ofText ? ofText : tip.descendant("Image_baseMap_01"))->size();
    tip.setPosition(besideTowardsMiddle(target, {box.width + margin, box.height + margin}));
}

}  // namespace TipUIHelper
