#include "app/Ad/AdSubRankLayer.h"

#include <algorithm>

#include "app/Ad/AdvertParts.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"
#include "app/events/AdvertEvents.h"
#include "app/events/LeagueEvents.h"
#include "app/public/ServerTime.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/text/TextFit.h"
#include "app/texts/AdvertTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "league.pb.h"

using namespace engine;

namespace {

constexpr int plainRow = 4;
constexpr double widestLevel = 36;
const ListShape rows{.cell = {1004, 66}, .gap = 6};

std::string title() {
    const auto inHours = [](int hours) { return formatText("%d:00", (ServerTime->hourOfNow() + hours) % 24); };
    return Language->adui.ad_sub_rank_title_time(inHours(0), inHours(1), inHours(1), inHours(2));
}

void setRankCellData(const LayoutMap& row, const wire::RankPlayerData& entry, int count) {
    const bool medal = hasMedal(entry.rank());
    row["Image_rankdi"].setVisible(medal);
    if (medal) row.image("Image_rankdi").load(medalOf(entry.rank()));
    row.image("Image_di").load(formatText("UI/advertisementUI/GG_rank%d.png", medal ? entry.rank() : plainRow));
    row["Text_ranknum_M"].setVisible(!medal);
    row.text("Text_ranknum_M").setText(placeText(entry.rank(), count));
    row.image("Image_head").load(headIconOf(entry.icon()));
    row.text("Text_playerlvl_M").setText(std::to_string(entry.level()));
    fitWidth(row.text("Text_playerlvl_M"), widestLevel);
    row.text("Text_name1_M").setText(entry.name());
    row.text("Text_score_M").setText(Language->adui.ad_sub_rank_self_score(entry.score()));
}

}  // namespace

AdSubRankLayer::AdSubRankLayer()
    : RANK_ID(currentContest()), uimap(QVutil->createCellNode("AdvertisementUI/Node_adrank2")) {
    addChild(uimap.root);
    listenTo(*this, QvEvent::GetRankList, [this](const wire::SGetRankList& list) {
        if (list.type() == RANK_ID) GetRankList(list);
    });
    listenTo(*this, QvEvent::updateSelfRankAdUI, [this](const wire::SGetSelfRank& own) {
        if (own.rank_type() == RANK_ID) setSelfRankData(own.rank(), own.score(), own.count());
    });
    askForBoard(RANK_ID);
}

void AdSubRankLayer::GetRankList(const wire::SGetRankList& list) {
    uimap.text("Text_buynum_M").setText(title());
    std::vector entries(list.rank_data().begin(), list.rank_data().end());
    std::ranges::sort(entries, {}, &wire::RankPlayerData::rank);
    const auto showRow = [count = list.count()](const LayoutMap& row, const wire::RankPlayerData& entry) {
        setRankCellData(row, entry, count);
    };
    fillList(uimap["ScrollView_1"], "AdvertisementUI/Node_RankItem", entries, showRow, rows);

    const auto own = std::ranges::find(entries, RoleData->player_info.player_id, &wire::RankPlayerData::player_id);
    if (own != entries.end())
        setSelfRankData(own->rank(), own->score(), list.count());
    else if (!entries.empty())
        askForOwnRank(RANK_ID);
}

void AdSubRankLayer::setSelfRankData(int rank, std::int64_t score, int count) {
    const auto& player = RoleData->player_info;
    const LayoutMap bar = QVutil->createMap(uimap["Node_me"]);
    bar.root->setVisible(true);
    bar.text("Text_myrank_M").setText(placeText(rank, count));
    bar.text("Text_myscore_M").setText(Language->adui.ad_sub_rank_self_score(score));
    bar.image("Image_head").load(headIconOf(player.icon_id));
    bar.text("Text_playerlvl_M").setText(std::to_string(player.level));
    fitWidth(bar.text("Text_playerlvl_M"), widestLevel);
    bar.text("Text_myname_M").setText(player.name);
}
