#include "app/Activity/RewardLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/QvWidget/CellList.h"
#include "app/public/items/RewardCells.h"
#include "app/texts/ActivityTexts.h"
#include "engine/ui/Text.h"

namespace {

constexpr double widthAtOwnSize = 640;

void setRewardCellData(const LayoutMap& row, const ActivityFile::RankBand& band) {
    const auto& texts = Language->activityui;
    row.text("Text_name_M")
        .setText(band.RANKmin == band.RANKmax ? texts.rank_str(band.RANKmin)
                                              : texts.rank_str_str(band.RANKmin, band.RANKmax));
    const int prize = band.RANKmin <= 1 ? 1 : band.RANKmin <= 3 ? 2 : band.RANKmin <= 10 ? 3 : 4;
    row.image("Image_prize").load(engine::formatted("UI/rankUI/PH_prize{}.png", prize));
    showRewardCells(row, "FileNode_item", band.rewards);
}

std::vector<ActivityFile::RankBand> getRankRewardData() {
    std::vector<ActivityFile::RankBand> bands;
    for (const auto& row : ConfigData->st_activity_manage_game)
        bands.push_back({row.rank_min, row.rank_max, rewardsOf(ConfigData->st_reward.find(row.reward_id))});
    return bands;
}

}  // namespace

RewardLayer::RewardLayer(engine::Node& view) : RewardLayer(view, getRankRewardData()) {}

void RewardLayer::updateUI() const {
    const ListShape shape{.gap = 12, .margin = 8, .scale = std::max(1.0, view.size().width / widthAtOwnSize)};
    fillList(view, "ActivityUI/Node_rewardItem", bands, setRewardCellData, shape).jumpToStart();
}
