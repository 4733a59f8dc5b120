#include "app/Mission/SecondaryMissionLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {
constexpr Size closedHeader{924, 136};
constexpr double openHeader = 80, achievement = 138, gap = 8;
constexpr int seriesLooks = 4;
constexpr double largestScene = 1.14;  // scale at which the picture still fits between the progress and the arrow

// Shows how many achievements of a series are done. It counts those that are still to be done, as claimed ones may have
// left the list.
void showProgress(const LayoutMap& header, const MissionGroupData& group) {
    const auto all = std::ranges::count(ConfigData->st_mission, group.group_id, &MissionRow::group_id);
    const auto done = all - std::ranges::count_if(group.Mission, [](const auto& one) { return !one.is_finsh(); });
    header.text("Text_series").setText(formatText("%d / %d", done, all));
    header.get<LoadingBar>("LoadingBar_series").setPercent(barPercent(done, all));
}

}  // namespace

std::vector<BaseMissionLayer::Row> SecondaryMissionLayer::rowsToShow() const {
    if (missionClass != MISSION_TYPE_ECHIE) return BaseMissionLayer::rowsToShow();
    std::vector<Row> shown;
    for (const MissionGroupData& group : MissionData->achievesData) {
        shown.push_back({.group_id = group.group_id});
        if (!openGroups.contains(group.group_id)) continue;
        for (const auto& mission : group.Mission) shown.push_back({mission.mission_id(), group.group_id});
    }
    return shown;
}

void SecondaryMissionLayer::fillRows() {
    if (missionClass != MISSION_TYPE_ECHIE) return BaseMissionLayer::fillRows();
    const auto fill = [this](const LayoutMap& cell, const Row& row) {
        Node &header = cell["FileNode_header"], &mission = cell["FileNode_mission"];
        header.setVisible(!row.mission_id);
        mission.setVisible(row.mission_id);
        if (row.mission_id) return setCellData(QVutil->createMap(mission), row.mission_id);
        setHeader(QVutil->createMap(header), row.group_id);
    };
    const auto heightOf = [this](int index) {
        const Row& row = rows[static_cast<std::size_t>(index)];
        return row.mission_id ? achievement : openGroups.contains(row.group_id) ? openHeader : closedHeight();
    };
    fillList(view, "MissionUI/Node_mission_series", rows, fill,
             {.cell = closedHeader, .gap = gap, .margin = gap / 2, .lengthOf = heightOf});
}

// Returns the height of a closed series. On a high screen the closed series share the whole sheet.
double SecondaryMissionLayer::closedHeight() const {
    return std::max(closedHeader.height, view.size().height / seriesLooks - gap);
}

void SecondaryMissionLayer::setHeader(const LayoutMap& header, int group_id) {
    const auto& groups = MissionData->achievesData;
    const auto group = std::ranges::find(groups, group_id, &MissionGroupData::group_id);
    if (group == groups.end()) return;
    const bool open = openGroups.contains(group_id);
    header["Image_open1"].setVisible(open);
    header["Image_close"].setVisible(!open);
    header["Image_close"].setSize({header["Image_close"].size().width, closedHeight()});
    Layouts::arrange(header["Image_close"]);
    header["Image_scene"].setScale(std::min(closedHeight() / closedHeader.height, largestScene));
    Image& card = header.image(open ? "Image_open1" : "Image_close");
    const int look = static_cast<int>(group - groups.begin()) % seriesLooks + 1;
    card.load(formatText("UI/missionUI/series_%d.png", look));
    header.image("Image_scene").load(formatText("UI/missionUI/series_scene_%d.png", look));
    const LayoutMap bar = QVutil->createMap(card);
    showProgress(header, *group);
    bar.image("Image_cup").load(formatText("UI/missionUI/series_cup_%d.png", look));
    bar.text("Text_name_M").setText(group->title);
    bar["ACHIEVEREDPOINT"].setVisible(
        std::ranges::any_of(group->Mission, [](const auto& mission) { return MissionData->hasRedPoint(mission); }));
    onTap(*bar.root, [this, group_id] {
        if (!openGroups.erase(group_id)) openGroups.insert(group_id);
        refresh();
    });
}
