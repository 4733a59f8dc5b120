#include "app/League/LeagueRewardLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/QvWidget/TabGroup.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "rules/formulas/League.h"

using namespace engine;

namespace {

const ListShape bands{.cell = {560, 160}, .gap = 20};
constexpr double widestTitle = 164;

std::string titleOf(const texts::League::Bands& wording, int from, int to) {
    return from == to ? wording.fixed(from) : wording.range(from, to);
}

void showBand(const LayoutMap& row, const LeagueRewardRow* band) {
    const auto& texts = Language->leagueui;
    row.text("Text_tittle_M")
        .setText(league::isRankBand(*band) ? titleOf(texts.rank_reward_title, band->rank_min, band->rank_max)
                                           : titleOf(texts.star_reward_title, band->star_min, band->star_max));
    fitWidth(row.text("Text_tittle_M"), widestTitle);
    row["Image_best"].setVisible(league::isRankBand(*band) && band->rank_min == 1);
    fillSlots(row, "FileNode_", rewardsOf(ConfigData->st_reward.find(band->reward_id)),
              [](const LayoutMap& cell, const Reward& prize) { showPrize(*cell.root, prize); });
}

}  // namespace

LeagueRewardLayer::LeagueRewardLayer() {
    loadCentered("LeagueUI/Node_league_reward");
    closesOn("Button_guanbi", backKey, atOnce);
    const auto tabs = makeTabGroup(uimap, {"rank", "star"});
    tabs->addSubChangeCallback([this](int kind) { showBands(static_cast<DyLeagueModule::RewardKind>(kind)); });
    tabs->setSelect(DyLeagueModule::RANK);
}

void LeagueRewardLayer::showBands(DyLeagueModule::RewardKind kind) {
    fillList(uimap["ScrollView_1"], "LeagueUI/Node_reward", DyLeague->getRewardData(kind), showBand, bands)
        .jumpToStart();
}
