#include "app/Activity/RankRewardList.h"

#include "app/QvWidget/CellList.h"
#include "app/public/RewardCells.h"
#include "app/texts/ActivityTexts.h"
#include "engine/ui/Text.h"

namespace {

constexpr std::size_t rewardSlots = 5;

void showBand(const LayoutMap& row, const ActivityFile::RankBand& band) {
    const auto& texts = Language->activityui;
    row.text("Text_name_M")
        .setText(band.RANKmin == band.RANKmax ? texts.rank_str(band.RANKmin)
                                              : texts.rank_str_str(band.RANKmin, band.RANKmax));
    for (std::size_t slot = 0; slot < rewardSlots; ++slot) {
        engine::Node& cell = row["FileNode_item" + std::to_string(slot + 1)];
        cell.setVisible(slot < band.rewards.size());
        if (cell.isVisible()) showReward(cell, band.rewards[slot]);
    }
}

}  // namespace

void showRankRewards(engine::Node& view, const std::vector<ActivityFile::RankBand>& bands) {
    fillList(view, "ActivityUI/Node_rewardItem", bands, showBand, {.gap = 12, .margin = 8}).jumpToStart();
}
