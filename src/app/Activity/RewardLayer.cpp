#include "app/Activity/RewardLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Text.h"

namespace {

constexpr double widthAtOwnSize = 640;
constexpr double gap = 8, lowestRow = 114, highestRow = 150;
constexpr double widestBand = 102, firstPrize = -146, roomForPrizes = 446, prizePitch = 90, largestPrize = 1.25;
constexpr int mostPrizes = 5;

// The scale of the prizes: as large as the longest row allows.
double sizeOfPrizes(const std::vector<ActivityFile::RankBand>& bands) {
    std::size_t most = 1;
    for (const auto& band : bands) most = std::max(most, band.rewards.size());
    return std::min(largestPrize, roomForPrizes / prizePitch / std::min<double>(mostPrizes, most));
}

void setRewardCellData(const LayoutMap& row, const ActivityFile::RankBand& band, double height, double prizeSize) {
    row["Image_di"].setSize({row["Image_di"].size().width, height});
    fitWidth(row.text("Text_name_M"), widestBand);
    const int prize = band.RANKmin <= 1 ? 1 : band.RANKmin <= 3 ? 2 : band.RANKmin <= 10 ? 3 : 4;
    row.image("Image_prize").load(engine::formatted("UI/rankUI/PH_prize{}.png", prize));
    fillSlots(row, "FileNode_item", band.rewards,
              [](const LayoutMap& cell, const Reward& prize) { showPrize(*cell.root, prize); });
    for (int slot = 1; slot <= mostPrizes; ++slot) {
        engine::Node& cell = row[numbered("FileNode_item", slot)];
        cell.setScale(prizeSize);
        cell.setPosition(firstPrize + (slot - 0.5) * prizePitch * prizeSize, 0);
    }
}

std::vector<ActivityFile::RankBand> getRankRewardData() {
    std::vector<ActivityFile::RankBand> bands;
    for (const auto& row : ConfigData->st_activity_manage_game)
        bands.push_back({row.rank_min, row.rank_max, rewardsOf(ConfigData->st_reward.find(row.reward_id))});
    return bands;
}

}  // namespace

RewardLayer::RewardLayer(engine::Node& view) : RewardLayer(view, getRankRewardData(), true) {}

void RewardLayer::updateUI() const {
    const double scale = std::max(1.0, view.size().width / widthAtOwnSize);
    const double share = view.size().height / scale / static_cast<double>(std::max<std::size_t>(1, bands.size())) - gap;
    const double height = std::clamp(share, lowestRow, highestRow), prizeSize = sizeOfPrizes(bands);
    const auto fill = [=, single = namesSingleRanks](const LayoutMap& row, const ActivityFile::RankBand& band) {
        const auto& texts = Language->activityui;
        row.text("Text_name_M")
            .setText(single && band.RANKmin == band.RANKmax ? texts.rank_str(band.RANKmin)
                                                            : texts.rank_str_str(band.RANKmin, band.RANKmax));
        setRewardCellData(row, band, height, prizeSize);
    };
    const ListShape shape{.cell = {view.size().width, height * scale}, .gap = gap, .margin = gap / 2, .scale = scale};
    fillList(view, "ActivityUI/Node_rewardItem", bands, fill, shape).jumpToStart();
}
