#include "app/Activity/ActivityRankReward.h"

#include <algorithm>

#include "app/Activity/RewardLayer.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/QvWidget/TabGroup.h"
#include "app/events/LeagueEvents.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/boards/Showcase.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/LeagueTexts.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ActivityPage::Offer offer(RANK_REWARD, shows<ActivityRankReward>);

constexpr int host = 6045;
constexpr double widestRank = 92;

}  // namespace

ActivityRankReward::ActivityRankReward() : ActivityPage("ActivityUI/Node_manageCompetition") {
    showcase::placeBoard(uimap, showcase::Top::tabs);
    mode_id = showHost(host);
    describe(Language->activityui.rank_reward_desc);

    tabs = makeTabGroup(uimap, {"rank", "reward"}, {"Image_word1", "Image_word2"});
    tabs->addSubChangeCallback([this](int tab) { showTab(tab); });

    listenTo(*this, QvEvent::GetRankList, [this](const wire::SGetRankList& board) { takeBoard(board); });
    askForBoard(RANK_PROTO_ID);
}

void ActivityRankReward::takeBoard(const wire::SGetRankList& board) {
    if (board.type() != RANK_PROTO_ID) return;
    std::vector<wire::RankPlayerData> rankDatas(board.rank_data().begin(), board.rank_data().end());
    std::ranges::stable_sort(rankDatas, {}, &wire::RankPlayerData::rank);
    rankCount = board.count();
    if (ranks) ranks->removeFromParent();
    ranks = make<RankLayer>(uimap["ScrollView_1"], std::move(rankDatas), rankCount,
                            [this](const RankLayer::SelfRank& own) { setSelfRankData(own); });
    addChild(ranks);
    tabs->setSelect(RANK);
}

void ActivityRankReward::showTab(int tab) {
    uimap["Image_bg1"].setVisible(tab == RANK && rankCount == 0);
    if (tab == REWARD)
        RewardLayer(uimap["ScrollView_1"]).updateUI();
    else if (ranks)
        ranks->updateUI();
}

void ActivityRankReward::setSelfRankData(const RankLayer::SelfRank& own) {
    const LayoutMap row = QVutil->createMap(uimap["FileNode_me"]);
    const auto& player = RoleData->player_info;
    row.root->setVisible(true);
    Label& rank = row.text("Text_myrank_M");
    rank.setText(placeText(own.rank, own.count));
    fitWidth(rank, widestRank);
    showRankedPlayer(row, row.text("Text_myname_M"), player.name, player.icon_id, player.level);
    row.text("Text_myscore_M").setText(std::to_string(own.score));
}
