#include "app/Activity/RankLayer.h"

#include <algorithm>

#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"
#include "app/events/LeagueEvents.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/text/TextFit.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/ActivityFile.h"

using namespace engine;

namespace {

constexpr double widestName = 300, widestLevel = 38, besideAssociation = 10;

void setRankCellData(const LayoutMap& cell, const wire::RankPlayerData& player, int index) {
    const int place = index + 1;
    const bool medal = hasMedal(place);
    cell["FileNode_first"].setVisible(medal);
    cell["FileNode_later"].setVisible(!medal);
    const LayoutMap row = QVutil->createMap(cell[medal ? "FileNode_first" : "FileNode_later"]);
    if (medal) {
        row.image("Image_rankdi").load(medalOf(place));
        row.image("Image_di").load(formatted("UI/activityUI/place/{}.png", place));
    } else {
        row.text("Text_ranknum_M").setText(std::to_string(place));
    }
    showRankedPlayer(row, row.text("Text_name1_M"), player.name(), player.icon(), player.level());
    row.text("Text_score_M").setText(std::to_string(player.score()));
}

}  // namespace

RankLayer::RankLayer(Node& view, std::vector<wire::RankPlayerData> rows, int rankCount,
                     std::function<void(const SelfRank&)> setSelfRankData)
    : view(view), rankDatas(std::move(rows)), updateSelfRankCellData(std::move(setSelfRankData)) {
    listenTo(*this, QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) { GetSelfRank(own); });
    const auto own = std::ranges::find(rankDatas, RoleData->player_info.player_id, &wire::RankPlayerData::player_id);
    if (own != rankDatas.end())
        updateSelfRankCellData({own->rank(), own->score(), rankCount});
    else
        askForOwnRank(RANK_PROTO_ID);
}

void RankLayer::updateUI() const {
    fillList(view, "ActivityUI/Node_manageRank", rankDatas, setRankCellData, {.gap = 6, .margin = 8}).jumpToStart();
}

void RankLayer::GetSelfRank(const wire::SGetSelfRank& own) const {
    if (own.rank_type() == RANK_PROTO_ID) updateSelfRankCellData({own.rank(), own.score(), own.count()});
}

void showRankedPlayer(const LayoutMap& row, Label& label, const std::string& name, int icon_id, int level) {
    row.image("Image_head").load(headIconOf(icon_id));
    row.text("Text_playerlvl_M").setText(std::to_string(level));
    fitWidth(row.text("Text_playerlvl_M"), widestLevel);
    label.setText(name);
    fitWidth(label, widestName);
    // The dash, for a player without an association, is right behind the caption, whose length differs between
    // languages.
    const Node& caption = row["Text_association"];
    row[row.find("Text_name2_M") ? "Text_name2_M" : "Text_myleague_M"].setPosition(
        caption.position().x + caption.size().width + besideAssociation, caption.position().y);
}
