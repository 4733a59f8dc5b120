#include "app/Mission/BaseMissionLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Menu/MenuLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/events/MissionEvents.h"
#include "app/public/Countdown.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/ServerTime.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"
#include "rules/formulas/Missions.h"

using namespace engine;

namespace {

constexpr double removeTime = 0.2;
constexpr double titleMargin = 16, titleEnd = 64, clockWidth = 186;
constexpr std::size_t rewardSlots = 3;
constexpr double besideCount = 22;  // room beside a count: half of the stroke between the two, and the end of the bar
constexpr int faded = 165, fadedThin = 196;

const ListShape wideRows{.cell = {924, 138}, .gap = 8, .margin = 4};

struct Look {
    std::string_view layout;
    ListShape shape;
};
Look lookOf(int mission_class) {
    if (mission_class == MISSION_TYPE_MAIN) return {"MissionUI/Node_mission_main", wideRows};
    if (mission_class == MISSION_TYPE_LIMIT)
        return {edition().layouts.limitedMissionRow, {.cell = {872, 140}, .margin = 7}};
    return {edition().layouts.missionRow, wideRows};
}

void showRewardsOf(const LayoutMap& cell, const MissionRow& row) {
    const auto rewards = rewardsOf(ConfigData->st_reward.find(row.reward_id));
    for (std::size_t slot = 1; slot <= rewardSlots; ++slot) {
        Node& place = cell["FileNode_" + std::to_string(slot)];
        place.setVisible(false);
        const std::string name = "REWARDMAP" + std::to_string(slot);
        if (!cell.find(name)) {
            const Ref<Node> made = CellHelper::createOneCell().root;
            made->setName(name);
            made->setPosition(place.position());
            made->setScale(place.scale().x);
            place.parent()->addChild(made);
        }
        cell[name].setVisible(slot <= rewards.size());
        if (slot <= rewards.size()) showReward(cell[name], rewards[slot - 1], true);
    }
}

// Shows in a row what its mission is about. The row lights up when there is something to claim.
void showKind(const LayoutMap& cell, const MissionStateData& mission, const MissionRow& row) {
    const std::string picture = formatText("UI/missionUI/kind/%d.png", row.type_id);
    cell.image("Image_kind").load(IconPath->checkFile(picture) ? picture : "UI/missionUI/kind/0.png");
    cell["Text_underWay"].setVisible(!mission.is_finsh() && !row.goto_);  // in place of a button
    cell["Image_ready"].setVisible(mission.is_finsh() && !mission.is_get());
    const bool done = mission.is_finsh() && mission.is_get();
    if (Node* plate = cell.find("Image_done")) plate->setVisible(done);
    cell["Image_kind"].setOpacity(done ? faded : 255);
}

// A dish that meets the mission and could be on the menu; null if there is none.
const FoodData* cookedFor(const MissionRow& mission) {
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        const FoodData* dish = MenuData->findFood(mission.param2, slot);
        const int grade = dish ? MenuData->getMenuScorePassScore(dish->menu_id, dish->score) : 0;
        if (dish && grade >= mission.param1 && MenuData->findOverdue(*dish).empty()) return dish;
    }
    return nullptr;
}

// Leads to the button that puts the dish on the menu. If the menu is full, leads to the menu, where the player chooses
// which dish makes way.
void putOnMenu(const FoodData& dish) {
    if (!MenuData->hasPlaceFor(dish.menu_id)) return Ways::management(ManageTab::menu);
    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = dish.menu_id})->checkGuide(dish.menu_id, dish.gird_id);
}

}  // namespace

BaseMissionLayer::BaseMissionLayer(Node& view, Node& owner, int mission_class)
    : view(view), missionClass(mission_class), owner(owner) {
    const bool limited = mission_class == MISSION_TYPE_LIMIT;
    listenTo(*this, limited ? QvEvent::UpdateLimitMission : QvEvent::missionUpdate,
             [this](const MissionUpdate& update) {
                 if (!update.MISSION_DATA || update.MISSION_DATA->mission_class() != missionClass) return;
                 update.isGetFinshMission ? slideOut(update.MISSION_DATA->mission_id()) : refresh();
             });
    const auto takeList = [this](const wire::SGetMission& list) {
        if (list.mission_class() == missionClass) refresh();
    };
    if (limited)
        listenTo(*this, QvEvent::UpdateLimitMissionData, takeList);
    else
        onReply<wire::SGetMission>(*this, takeList);
    whenEntered([this] { setMissionClass(missionClass); });
    every(0.5, [this] { dropExpired(); });
}

void BaseMissionLayer::setMissionClass(int mission_class) {
    if (!rows.empty()) scrolled[missionClass] = list().scrolled();
    missionClass = mission_class;
    stopAllActions();
    for (const auto& row : std::exchange(sliding, {})) row->stopAllActions();  // other missions take their cells
    rows.clear();
    dropExpired();
    refresh();
    list().scrollTo(scrolled[missionClass]);
}

// ---- the rows ----

CellList& BaseMissionLayer::list() const { return CellList::of(view); }

LayoutMap BaseMissionLayer::cellOf(int mission_id) const {
    const auto row = std::ranges::find(rows, mission_id, &Row::mission_id);
    return row == rows.end() ? LayoutMap() : list().cellAt(static_cast<int>(row - rows.begin()));
}

std::vector<BaseMissionLayer::Row> BaseMissionLayer::rowsToShow() const {
    std::vector<Row> shown;
    for (const auto& mission : MissionData->getMissionDataType(missionClass)) shown.push_back({mission.mission_id()});
    return shown;
}

void BaseMissionLayer::refresh() {
    if (!sliding.empty()) return;
    rows = rowsToShow();
    fillRows();
    if (whenFilled) whenFilled();
}

void BaseMissionLayer::fillRows() {
    const auto [layout, shape] = lookOf(missionClass);
    fillList(
        view, layout, rows, [this](const LayoutMap& cell, const Row& row) { setCellData(cell, row.mission_id); },
        shape);
}

// Slides a mission's row out of the list. If the mission stays listed, its row comes back at its new place.
void BaseMissionLayer::slideOut(int mission_id) {
    const LayoutMap cell = cellOf(mission_id);
    if (!cell) return refresh();
    sliding.push_back(cell.root);
    cell["Button_get"].setVisible(false);
    cell.root->run(moveBy(removeTime, {view.size().width, 0}));
    run(sequence(delay(removeTime), call([this, root = cell.root] {
                     root->stopAllActions();
                     std::erase(sliding, root);
                     refresh();
                 })));
}

// ---- one row ----

void BaseMissionLayer::setCellData(const LayoutMap& cell, int mission_id) {
    const MissionStateData* mission = MissionData->getOneMissionData(mission_id);
    cell.root->setVisible(mission);
    if (!mission) return;
    const MissionRow& row = ConfigData->st_mission.at(mission_id);
    if (cell.find("TimeBar")) setLineMissionLimitTime(cell, *mission);

    Label& text = cell.text(cell.find("Text_desc") ? "Text_desc" : "Text_1_M");
    const Node* clock = cell.find("Image_clock");
    const bool isBesideClock = clock && clock->isVisible() && clock->position().y > 0;
    const double taken = titleMargin + (isBesideClock ? clockWidth : titleEnd);
    text.setText(missionText(row));
    const int pale = fonts.hasReadingFont() ? fadedThin : faded;
    text.setOpacity(mission->is_finsh() && mission->is_get() ? pale : 255);
    fitWidth(text, text.parent()->size().width - taken);

    cell.get<LoadingBar>("LoadingBar_1").setPercent(showMissionCounts(cell, *mission, row));
    showKind(cell, *mission, row);
    showRewardsOf(cell, row);
    setMissionStateClick(cell, *mission, row);
}

void BaseMissionLayer::setMissionStateClick(const LayoutMap& cell, const MissionStateData& mission,
                                            const MissionRow& row) {
    cell["Button_goto"].setVisible(!mission.is_finsh() && !mission.is_get() && row.goto_);
    cell["Button_get"].setVisible(mission.is_finsh() && !mission.is_get());
    cell["Image_complete"].setVisible(mission.is_finsh() && mission.is_get());
    const auto go = [this, &row] {
        FastSkipHelper->current_layer = &owner;
        goToMission(row);
        FastSkipHelper->current_layer = {};
    };
    onTapOnce(cell["Button_goto"], go);
    onTap(cell["Button_get"], [&row] { requests::claimMission(row.mission_type, row.mission_id); });
}

// ---- time ----

// Returns when the mission began and how long it lasts, or neither if it never runs out. A mission whose start is
// unknown never runs out.
BaseMissionLayer::TimeWindow BaseMissionLayer::timeOf(const MissionStateData& mission) const {
    if (missionClass != MISSION_TYPE_LINE && missionClass != MISSION_TYPE_LIMIT) return {};
    TimeWindow window = windowOf ? windowOf(mission.mission_id()) : TimeWindow{};
    // A mission that was handed out after the window had closed belongs to a new round, whose file is still on its way.
    if (window.begin_time && mission.begin_time() >= *window.begin_time + window.seconds.value_or(0)) return {};
    const int own = ConfigData->st_mission.at(mission.mission_id()).limit_time;
    if (!window.begin_time && mission.has_begin_time()) window.begin_time = mission.begin_time();
    if (!window.seconds && own > 0) window.seconds = own;
    return window.begin_time && window.seconds > 0 ? window : TimeWindow{};
}

void BaseMissionLayer::setLineMissionLimitTime(const LayoutMap& cell, const MissionStateData& mission) {
    const auto [begin, total] = timeOf(mission);
    for (const char* part : {"Image_clock", "Text_time_M", "TimeBar", "Image_time"})
        cell[part].setVisible(begin.has_value());
    Label& text = cell.text("Text_time_M");
    if (!begin) return stopCountdown(text);
    countDown(text, *begin + *total, [&text, &bar = cell.get<LoadingBar>("TimeBar"), all = *total](std::int64_t left) {
        text.setText(ServerTimeModule::secondToHHMMSS(left));
        bar.setPercent(barPercent(left, all));
    });
}

// Removes the missions that have run out. One that was finished in time stays, as it can still be claimed.
void BaseMissionLayer::dropExpired() {
    const auto isOver = [this](const MissionStateData& mission) {
        const auto [begin, total] = timeOf(mission);
        return !mission.is_finsh() && begin && missions::secondsLeft(*begin, *total, ServerTime->getTime()) == 0;
    };
    const auto& listed = MissionData->getMissionDataType(missionClass);
    for (auto over = std::ranges::find_if(listed, isOver); over != listed.end();
         over = std::ranges::find_if(listed, isOver)) {
        const MissionStateData mission = *over;
        MissionData->getFinshMission(mission, true);
        slideOut(mission.mission_id());
    }
}

// ---- what the main screen's box shares ----

std::string missionText(const MissionRow& row) {
    const int place = missions::placeOnRoad(row);
    const bool isAhead = std::ranges::any_of(MissionData->mainMissionData, [=](const MissionStateData& step) {
        return !step.is_get() && missions::placeOnRoad(ConfigData->st_mission.at(step.mission_id())) < place;
    });
    return isAhead ? row.mission_desc.substr(row.mission_desc.find(' ') + 1) : row.mission_desc;
}

void fitCounts(const LayoutMap& cell) {
    const Node* bar = cell.find("Image_jindu");
    if (!bar) return;
    for (const char* count : {"Text_jindu1_M", "Text_jindu2_M"})
        fitWidth(cell.text(count), bar->size().width / 2 - besideCount);
}

double showMissionCounts(const LayoutMap& cell, const MissionStateData& mission, const MissionRow& row) {
    const std::int64_t target = missions::target(row);
    const auto reported = mission.has_cur_plan() ? std::optional(mission.cur_plan()) : std::nullopt;
    std::int64_t current = missions::progress(row, reported, mission.is_finsh() && mission.is_get());
    if (target == 1) current = std::min(current, target);
    cell.text("Text_jindu1_M").setText(CellHelper::digitsOf(current));
    cell.text("Text_jindu2_M").setText(CellHelper::digitsOf(target));
    fitCounts(cell);
    return current >= target ? 100 : 100.0 * static_cast<double>(current) / static_cast<double>(target);
}

void goToMission(const MissionRow& row) {
    const FoodData* dish = row.type_id == missions::DISH_ON_MENU ? cookedFor(row) : nullptr;
    if (dish) return putOnMenu(*dish);
    FastSkipHelper->skipView(row.goto_, row.goto_ == FastSkipHelperModule::UI_ID_Menu_Produce ? row.param2 : 0);
}
