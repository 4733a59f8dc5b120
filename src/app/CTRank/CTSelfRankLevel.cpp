#include "app/CTRank/CTSelfRankLevel.h"

#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/Requests.h"
#include "app/public/ScreenShape.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "engine/Calendar.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/League.h"

using namespace engine;

namespace {

enum Outlook { none, rises, stays, falls };
constexpr int cellsAGroup = 2, firstWeeklyCell = 1, firstSeasonCell = 3;
constexpr double widestGrade = 210, widestNeighbour = 106, widestCondition = 240;
constexpr Vec2 arrowAlone{44, 0}, arrowCorner{66, -24};
constexpr double arrowShare = 0.62, tallWays = 1.15, tallTick = 308;
constexpr double iconToFrame = 14;  // from an icon's edge to that of its frame

std::string promotionText(const LeagueRankRow& grade) {
    const auto& texts = Language->rank;
    if (!ConfigData->st_league_rank.find(grade.grade_id + 1)) return texts.not_up_str;
    const std::string popularity = texts.up_need_str[1]("≥" + std::to_string(grade.popularity_need));
    if (!league::asksForRank(grade)) return popularity;
    return popularity + " " + texts.up_need_str[2](formatText("%d%%", grade.promote_effect));
}

// Returns whether the player will rise, stay or fall, by his place and his popularity. If his place is not known, his
// popularity alone decides whether he rises.
Outlook outlookOf(const LeagueRankRow& grade, int rank, int count) {
    const int popularity = RoleData->player_info.Hot_num;
    if (rank ? league::meetsPromotion(grade, popularity, rank, count) : popularity >= grade.popularity_need)
        return rises;
    if (!league::canHold(grade) || count <= 0) return stays;
    if (boards::percent(rank, count) < grade.promote_effect) return league::canDemote(grade) ? none : falls;
    return league::meetsDemotion(grade, rank, count) ? falls : stays;
}

// Shows the grade below or above the one that the player looks at. Hides `step` if there is no such grade.
void showNeighbour(Node& step, int dan) {
    const LeagueRankRow* grade = ConfigData->st_league_rank.find(dan);
    step.setVisible(grade);
    if (!grade) return;
    const LayoutMap map = QVutil->createMap(step);
    map.image("Image_crest").load(IconPath->RankIcon(dan));
    map.text("Text_grade").setText(grade->grade_name);
    fitWidth(map.text("Text_grade"), widestNeighbour);
}

// Shows the crest of the grade to which rising, staying or falling leads, with an arrow at its corner. If there is no
// such grade, only the arrow shows.
void showWay(Node& way, int dan) {
    const LayoutMap map = QVutil->createMap(way);
    const bool leads = ConfigData->st_league_rank.find(dan);
    map["Image_crest"].setVisible(leads);
    map.image("Image_crest").load(leads ? IconPath->RankIcon(dan) : "");
    map["Image_arrow"].setPosition(leads ? arrowCorner : arrowAlone);
    map["Image_arrow"].setScale(leads ? arrowShare : 1);
}

// Fills a group of cells with the rewards. Returns how many of the cells show.
int showGroup(const LayoutMap& map, int firstCell, int reward_id) {
    const auto rewards = rewardsOf(ConfigData->st_reward.find(reward_id));
    const int shown = std::min<int>(cellsAGroup, std::ssize(rewards));
    for (int i = 0; i < cellsAGroup; ++i) {
        Node& cell = map[numbered("FileNode_reword", firstCell + i)];
        cell.setVisible(i < shown);
        if (i < shown) showPrize(cell, rewards[i]);
    }
    return shown;
}

void tellSeasonEnd() {
    const Date end = utcDate(league::seasonEnd(ServerTime->shiftedNow()));
    MoveMessage->show(Language->rank.season_end(end.month, end.day));
}

}  // namespace

CTSelfRankLevel::CTSelfRankLevel(Node& panel) : map(QVutil->createMap(panel)) {
    const bool tall = isTablet(Loop::current()->screenSize());
    map["Node_fans"].setVisible(tall);
    if (!tall) return;
    for (const Outlook way : {rises, stays, falls}) {
        map[numbered("Node_way", way)].setScale(tallWays);
        Node& tick = map[numbered("Image_satisfy", way)];
        tick.setPosition(tallTick, tick.position().y);
    }
}

void CTSelfRankLevel::show(int shownDan, int rank, int count) {
    const LeagueRankRow* grade = ConfigData->st_league_rank.find(shownDan);
    if (!grade) return map.root->setVisible(false);
    dan = shownDan;
    rank = league::boardRank(rank, count);

    const auto& texts = Language->rank;
    map.text("Text_rankLvl_M").setText(grade->grade_name);
    map.text("Text_rankNum_M").setText(texts.on_rank_grade(rank));
    showNeighbour(map["Node_below"], dan - 1);
    showNeighbour(map["Node_above"], dan + 1);
    fitWidth(map.text("Text_rankLvl_M"), widestGrade);
    map.image("Image_rankicon").load(IconPath->RankIcon(dan));
    map.text("Text_condition1_M").setText(promotionText(*grade));
    map.text("Text_condition2_M")
        .setText(league::canHold(*grade)
                     ? texts.on_need_str(formatText("%d%%-%d%%", grade->promote_effect, grade->demote_effect))
                     : texts.not_on_str);
    map.text("Text_condition3_M")
        .setText(league::canDemote(*grade) ? texts.down_need_str(formatText("%d%%-100%%", grade->demote_effect))
                                           : texts.not_down_str);
    for (const Outlook way : {rises, stays, falls}) {
        showWay(map[numbered("Node_way", way)], dan + (way == rises) - (way == falls));
        fitWidth(map.text(formatText("Text_condition%d_M", way)), widestCondition);
    }
    const Outlook outlook = outlookOf(*grade, rank, count);
    for (const Outlook line : {rises, stays, falls}) map[numbered("Image_satisfy", line)].setVisible(line == outlook);

    showGroup(map, firstWeeklyCell, grade->grade_reward);
    UpdateSeasonMission();
}

void CTSelfRankLevel::UpdateSeasonMission() const {
    const int mission_id = ConfigData->st_const_data.number("rank_mission_ID");
    const auto* mission = MissionData->getOneMissionData(mission_id);
    const MissionRow* row = mission ? ConfigData->st_mission.find(mission_id) : nullptr;
    map["Node_season"].setVisible(row);
    if (!row) return;

    const bool claimed = mission->is_finsh() && mission->is_get();
    const bool earned = mission->is_finsh() && !mission->is_get();
    const bool claimable = earned && dan == CTRankData->selfDan;
    const int shown = showGroup(map, firstSeasonCell, row->reward_id);
    for (int i = 0; i < cellsAGroup; ++i) {
        map[numbered("ArmatureNode_clickable", i + 1)].setVisible(claimable && i < shown);
        map[numbered("Image_sjjlzhezhao", i + 1)].setVisible(claimed && i < shown);
        const LayoutMap cell = QVutil->createMap(map[numbered("FileNode_reword", firstSeasonCell + i)]);
        if (claimable) {
            onTap(cell["Image_quality"],
                  [mission_id, type = mission->mission_class()] { requests::claimMission(type, mission_id); });
        }
        // The frame tells what the reward is. The icon lies over it, lets touches through, and tells when it comes.
        Widget& icon = cell.widget("Image_itemIcon");
        icon.fields.set("reach", iconToFrame);
        onTap(icon, tellSeasonEnd);
        icon.setTouchEnabled(!earned);
    }
}
