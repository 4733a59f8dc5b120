#include "app/public/items/TipNodeHelper.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/ScreenShape.h"
#include "app/public/SkillFace.h"
#include "app/public/items/CellHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Reward.h"

using namespace engine;

namespace {

constexpr double margin = 12;                         // from the screen's edges
constexpr double longestLine = 500, iconColumn = 52;  // of an attribute's tip

double sideMargin() { return std::max(margin, cameraRoom(Loop::current()->screenSize())); }

// A skill's tip points at the target from above and leaves it in sight.
void placeAbove(const Node& target, Node& tip) {
    const Rect seen = target.toWorld().apply(target.area());
    tip.setPosition(seen.x + seen.width / 2, seen.top() + tip.children().front()->size().height / 2);
}

// Puts an attribute's tip below the attribute, since the decoration itself is pictured above it. Near the lower edge of
// the screen, the tip goes above.
void hangBelow(const Node& target, const LayoutMap& tip) {
    constexpr double gap = 10, tailFromEnd = 92, tailInside = 22;
    const Rect seen = target.toWorld().apply(target.area());
    const Size screen = Loop::current()->screenSize(), plate = tip["Image_bg"].size();
    const double middle = seen.x + seen.width / 2, inset = plate.width / 2 + sideMargin(),
                 reach = plate.height / 2 + gap;
    const double x = std::clamp(middle + plate.width / 2 - tailFromEnd, inset, screen.width - inset);
    const bool below = seen.y - reach - plate.height / 2 > margin;
    tip.root->setPosition(x, below ? seen.y - reach : seen.top() + reach);
    Node& tail = tip["Image_tail"];
    tail.setPosition(middle - x, (below ? 1 : -1) * (plate.height / 2 - tailInside));
    tail.setRotation(below ? 0 : 180);
}

// Moves a tip inwards if it would stick out of the screen. The first child of a tip is its background, centred on its
// origin.
void keepOnScreen(Node& tip) {
    const Size screen = Loop::current()->screenSize(), size = tip.children().front()->size();
    const Vec2 place = tip.position(), inset{size.width / 2 + sideMargin(), size.height / 2 + margin};
    tip.setPosition(std::clamp(place.x, inset.x, screen.width - inset.x),
                    std::clamp(place.y, inset.y, screen.height - inset.y));
}

}  // namespace

void TipNodeHelperModule::registItemTip(Widget& target, const Param& param, bool not_use_adorn) {
    // Screens register a cell again whenever they refill it, and one watcher is enough.
    constexpr std::string_view watcherName = "item_tip_watcher";
    if (!target.child(watcherName)) {
        const auto watcher = make<Node>();
        watcher->setName(std::string(watcherName));
        watcher->whenLeft([] { TipNodeHelper->clearCell(); });
        target.addChild(watcher);
    }
    target.setTouchEnabled(true);
    target.onTouch([&target, param, not_use_adorn](const TouchEvent& event) {
        if (event.name == TouchEvent::moved) return;
        TipNodeHelper->clearCell();
        if (event.name == TouchEvent::began) TipNodeHelper->createCell(target, param, not_use_adorn);
    });
}

void TipNodeHelperModule::createCell(Node& target, const Param& param, bool not_use_adorn) {
    clearCell();
    if (param.tipType == 0 || !Loop::current()->scene()) return;
    const bool isAttribute = param.tipType == RW_ADORN && !not_use_adorn && !param.desc.empty();
    const bool isSkill = param.tipType == Skill_Info;
    const LayoutMap tip = isAttribute ? createFurnituretip(param.desc, param.icon)
                          : isSkill   ? createSkilltip(param.skill_id, param.petId, param.gird_id)
                                      : createItemtip(param);
    cell = tip.root;
    if (isAttribute) {
        hangBelow(target, tip);
    } else {
        isSkill ? placeAbove(target, *tip.root) : setCellPos(target, *tip.root);
        keepOnScreen(*tip.root);
    }
    Loop::current()->scene()->addChild(tip.root);
}

void TipNodeHelperModule::clearCell() {
    if (cell) cell->removeFromParent();
}

void TipNodeHelperModule::setCellPos(const Node& target, Node& tip) const {
    tip.setPosition(besideTowardsMiddle(target, {cellW, cellH}));
}

Vec2 besideTowardsMiddle(const Node& target, Size tip) {
    const Size screen = Loop::current()->screenSize();
    const Vec2 place = target.worldPosition();
    return {place.x + (place.x < screen.width / 2 ? tip.width : -tip.width) / 2,
            place.y + (place.y < screen.height / 2 ? tip.height : -tip.height) / 2};
}

LayoutMap TipNodeHelperModule::createFurnituretip(const std::string& desc, const std::string& icon) {
    const LayoutMap tip = QVutil->createCellNode("FurnitureUI/Node_furnituretip");
    Label& text = tip.text("Text_1");
    text.setText(desc);
    const Size wrapped = text.style().area;
    text.change([](TextStyle& style) { style.area = {}; });
    if (text.size().width > longestLine) {
        text.change([&](TextStyle& style) { style.area = wrapped; });
        fitText(text);
    }
    tip["Image_icon"].setVisible(!icon.empty());
    if (!icon.empty()) tip.image("Image_icon").load(icon);

    constexpr Size rim{44, 24};
    constexpr double lowest = 58;
    const double head = icon.empty() ? 0 : iconColumn, wide = head + text.size().width + rim.width;
    tip["Image_bg"].setSize({wide, std::max(text.size().height + rim.height, lowest)});
    tip["Image_icon"].setPosition((rim.width + iconColumn - wide) / 2 - 5, tip["Image_icon"].position().y);
    text.setPosition((rim.width - wide) / 2 + head, text.size().height / 2 + 3);
    return tip;
}

LayoutMap TipNodeHelperModule::createSkilltip(int skill_id, int pet_id, int gird_id) {
    const LayoutMap tip = QVutil->createCellNode("PetUI/Node_skill_tip");
    if (const SkillRow* skill = ConfigData->st_skill.find(skill_id))
        showSkillFace(tip, "Text_skill_name_M", *skill, pet_id, gird_id);
    return tip;
}

LayoutMap TipNodeHelperModule::createItemtip(const Param& param) {
    const int type = param.tipType;
    const bool isPetOrDish = type == RW_HERO || type == RW_MENU;
    RewardConfigData data = RewardTip->getRewardConfigData(type, param.item_id, isPetOrDish);
    std::string count;
    if (type == RW_MATERIALS && param.nums == -1)
        data.name += "x" + Language->informationui.useing_always;
    else if (param.nums)
        count = isLent(type) ? CellHelper::getItemNumber(type, *param.nums) : std::to_string(*param.nums);
    return createNodeItemTip(data.qualityImg, data.iconImg, data.name, data.desc, count);
}

LayoutMap TipNodeHelperModule::createNodeItemTip(const std::string& quality_img, const std::string& icon_img,
                                                 const std::string& tip_name, const std::string& tip_desc,
                                                 const std::string& tip_nums) {
    const LayoutMap tip = QVutil->createCellNode("GonggongUI/Node_item_tip");
    const Size size = tip["Image_bg"].size();
    cellW = size.width;
    cellH = size.height;
    tip.text("Text_name").setText(tip_name);
    tip.text("Text_desc").setText(tip_desc);
    fitText(tip.text("Text_desc"));
    const LayoutMap item = QVutil->createMap(tip["FileNode_1"]);
    item.image("Image_quality").load(quality_img);
    item.image("Image_itemIcon").load(icon_img);
    CellHelper::showCount(item, tip_nums);
    return tip;
}
