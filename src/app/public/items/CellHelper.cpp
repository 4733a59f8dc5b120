#include "app/public/items/CellHelper.h"

#include <algorithm>

#include "app/Define.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Days.h"
#include "rules/Reward.h"

using namespace engine;

namespace CellHelper {
namespace {

constexpr double widestNumber = 74, stripMargin = 4;
constexpr double iconAlone = 64, iconOverStrip = 54, iconLift = 9;

RewardConfigData fill(const LayoutMap& cell, std::string_view picture, int type, int id, std::int64_t number,
                      bool is_reward_icon = false) {
    RewardConfigData data = RewardTip->getRewardConfigData(type, id, is_reward_icon);
    Image& icon = cell.image(picture);
    icon.setVisible(true);
    icon.load(data.iconImg);
    cell.image("Image_quality").load(data.qualityImg);
    showCount(cell, getItemNumber(type, number));
    return data;
}

}  // namespace

LayoutMap createOneCell() {
    const LayoutMap cell = QVutil->createCellNode("ItemIcon");
    innerInit(cell);
    return cell;
}

LayoutMap initWithNode(Node& node) {
    const LayoutMap cell = QVutil->createMap(node);
    innerInit(cell);
    return cell;
}

void innerInit(const LayoutMap& cellmap) {
    Image& icon = cellmap.image("Image_itemIcon");
    icon.setTouchEnabled(true);
    icon.setSwallow(true);
}

RewardConfigData setCell(const LayoutMap& cellmap, int reward_type, int item_id, std::int64_t number,
                         bool is_reward_icon) {
    return fill(cellmap, "Image_itemIcon", reward_type, item_id, number, is_reward_icon);
}

void showCount(const LayoutMap& cellmap, const std::string& count) {
    Label& label = cellmap.text("Text_num_M");
    // Amounts have the typeface for signs. By default, "for ever" would get the one for texts that are read.
    label.change([](TextStyle& style) { style.face = TextStyle::Face::Sign; });
    label.setText(count);
    Node* strip = cellmap.find("Image_countStrip");
    fitWidth(label, strip ? strip->size().width - 2 * stripMargin : widestNumber);
    if (!strip) return;

    strip->setVisible(!count.empty());
    Node& icon = cellmap["Image_itemIcon"];
    const double side = count.empty() ? iconAlone : iconOverStrip;
    icon.setSize({side, side});
    icon.setPosition(0, count.empty() ? 0 : iconLift);
}

std::string getItemNumber(int item_type, std::int64_t item_number) {
    if (isLent(item_type)) {
        if (item_number == -1) return Language->informationui.useing_always;
        // The last hours count as a whole day, since 0 days would mean that it has run out.
        const double days = static_cast<double>(item_number) / secondsADay;
        return Language->marketui.lime_day(item_number > 0 ? std::max(1.0, days) : 0);
    }
    return digitsOf(item_number);
}

std::string digitsOf(std::int64_t count) {
    return edition().commasInCounts ? QVutil->getNumString(count) : std::to_string(count);
}

void setMenuItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number) {
    fill(item_cell, "Image_material", item_type, item_id, item_number);
}

void setPersentItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number) {
    fill(item_cell, "Image_itemIcon", item_type, item_id, item_number);
}

}  // namespace CellHelper
