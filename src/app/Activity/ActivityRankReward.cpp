#include "app/Activity/ActivityRankReward.h"

#include <algorithm>

#include "app/Activity/RankRewardList.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/TabGroup.h"
#include "app/events/LeagueEvents.h"
#include "app/public/BoardParts.h"
#include "app/public/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/LeagueTexts.h"
#include "engine/Log.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int host = 6045;
constexpr double widestRank = 92, widestName = 240;

void showFace(const LayoutMap& row, int icon_id, int level) {
    row.image("Image_head").load(headIconOf(icon_id));
    row.text("Text_playerlvl_M").setText(std::to_string(level));
}

void write(Label& label, const std::string& text, double widest) {
    label.setText(text);
    fitWidth(label, widest);
}

void showPlace(const LayoutMap& cell, const wire::RankPlayerData& player, int index) {
    const int place = index + 1;
    const bool medal = hasMedal(place);
    cell["FileNode_first"].setVisible(medal);
    cell["FileNode_later"].setVisible(!medal);
    const LayoutMap row = QVutil->createMap(cell[medal ? "FileNode_first" : "FileNode_later"]);
    if (medal) {
        row.image("Image_rankdi").load(medalOf(place));
        row.image("Image_di").load(formatted("UI/activityUI/JYDS_paihangdiban0{}.png", place));
    } else {
        row.text("Text_ranknum_M").setText(std::to_string(place));
    }
    showFace(row, player.icon(), player.level());
    write(row.text("Text_name1_M"), player.name(), widestName);
    row.text("Text_score_M").setText(QVutil->getNumString(player.score()));
}

std::vector<ActivityFile::RankBand> getRankRewardData() {
    std::vector<ActivityFile::RankBand> bands;
    for (const auto& row : ConfigData->st_activity_manage_game)
        bands.push_back({row.rank_min, row.rank_max, rewardsOf(ConfigData->st_reward.find(row.reward_id))});
    return bands;
}

}  // namespace

ActivityRankReward::ActivityRankReward() : ActivityPage("ActivityUI/Node_manageCompetition") {
    mode_id = showHost(host);
    describe(Language->activityui.rank_reward_desc);

    tabs = makeTabGroup(uimap, {"CheckBox_rank", "CheckBox_reward"}, "Image_word1", "Image_word2");
    tabs->addSubChangeCallback([this](int tab) { showTab(tab); });

    listenTo(*this, QvEvent::GetRankList, [this](const wire::SGetRankList& board) { takeBoard(board); });
    listenTo(*this, QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) {
        if (own.rank_type() == RANK_PROTO_ID) setSelfRankData(own.rank(), own.score(), own.count());
    });
    askForBoard(RANK_PROTO_ID);
}

void ActivityRankReward::takeBoard(const wire::SGetRankList& board) {
    if (board.type() != RANK_PROTO_ID) return;
    rankDatas.assign(board.rank_data().begin(), board.rank_data().end());
    std::ranges::stable_sort(rankDatas, {}, &wire::RankPlayerData::rank);
    rankCount = board.count();
    tabs->setSelect(RANK);

    const auto own = std::ranges::find(rankDatas, RoleData->player_info.player_id, &wire::RankPlayerData::player_id);
    if (own != rankDatas.end()) return setSelfRankData(own->rank(), own->score(), rankCount);
    askForOwnRank(RANK_PROTO_ID);
}

void ActivityRankReward::showTab(int tab) {
    uimap["Image_bg1"].setVisible(tab == RANK && rankCount == 0);
    Node& view = uimap["ScrollView_1"];
    if (tab == REWARD) return showRankRewards(view, getRankRewardData());
    fillList(view, "ActivityUI/Node_manageRank", rankDatas, showPlace, {.gap = 10, .margin = 8}).jumpToStart();
}

void ActivityRankReward::setSelfRankData(int rank, std::int64_t score, int count) {
    const LayoutMap row = QVutil->createMap(uimap["FileNode_me"]);
    const auto& player = RoleData->player_info;
    row.root->setVisible(true);
    write(row.text("Text_myrank_M"), placeText(rank, count), widestRank);
    showFace(row, player.icon_id, player.level);
    write(row.text("Text_myname_M"), player.name, widestName);
    row.text("Text_myscore_M").setText(QVutil->getNumString(score));
}
