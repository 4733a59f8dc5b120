#include "app/public/items/RewardStrip.h"

#include <algorithm>

#include "app/public/items/CellHelper.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ProfileTexts.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Days.h"

using namespace engine;

namespace {

constexpr double gap = 20, margin = 22;  // between the parts of the row; at its ends
constexpr double textLift = 4;           // over the strip's shadow
constexpr double glowReach = 32;         // beyond the picture
constexpr double widestInRow = 220, stackedSize = 28, lineApart = 21;

std::string countOf(const Reward& reward) {
    const auto& texts = Language->tipui;
    const std::int64_t number = reward.number;
    std::string count;
    if (isLent(reward.reward_type))
        count = texts.reward_num_str(std::to_string((number + secondsADay - 1) / secondsADay));
    else
        count = texts.reward_num_str(CellHelper::digitsOf(number));
    return count + texts.tip_nums_type[reward.reward_type];
}

// Puts picture, name and count in a row, and makes the strip as long as they need. A long name goes above its count.
void setRow(const LayoutMap& map) {
    Image& strip = map.image("Image_baseMap_01");
    Label &name = map.text("Text_name_M"), &count = map.text("Text_num");
    const double start = map["Image_kuang"].boundingBox().x + margin;  // the picture covers the strip's end
    const auto follow = [](Label& text, double x, double y) {
        text.setAnchor({0, 0.5});
        text.setPosition(x, y + textLift);
        return x + text.size().width;
    };
    const double first = map["Image_kuang"].boundingBox().right() + glowReach;
    const bool stacked = count.isVisible() && name.size().width > widestInRow;
    if (stacked) name.setFontSize(stackedSize);
    double end = follow(name, first, stacked ? lineApart : 0);
    if (count.isVisible())
        end = std::max(end, stacked ? follow(count, first, -lineApart) : follow(count, end + gap, 0));
    strip.setSize({std::max(strip.size().width, end + gap + margin - start), strip.size().height});
    strip.setPosition(start + strip.size().width / 2, 0);
    const Vec2 middle = strip.position();
    for (const auto& part : strip.parent()->children()) part->setPosition(part->position() - middle);
}

}  // namespace

bool fillRewardStrip(const LayoutMap& map, const Reward& reward) {
    const RewardConfigData data = RewardTip->getRewardConfigData(reward.reward_type, reward.item_id, true);
    if (data.name.empty()) return false;
    map.image("Image_kuang").load(data.qualityImg);
    map.image("Image_icon").load(data.iconImg);
    const bool forEver = isLentForEver(reward);
    map.text("Text_name_M").setText(forEver ? data.name + "x" + Language->informationui.useing_always : data.name);
    map["Text_num"].setVisible(reward.number && !forEver);
    if (reward.number) map.text("Text_num").setText(countOf(reward));
    setRow(map);
    return true;
}
