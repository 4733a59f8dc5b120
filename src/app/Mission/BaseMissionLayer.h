#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "app/DataCenter/MissionData.h"
#include "app/LayoutMap.h"

class CellList;
struct MissionRow;

// The missions of one class in a scroll view, kept in step with the store: progress, rewards, the time that is left,
// and the button that claims or leads on.
class BaseMissionLayer : public engine::Node {
public:
    // To be added to the owner: the screen that goes when a mission leads to something of the main scene.
    BaseMissionLayer(engine::Node& view, engine::Node& owner, int mission_class);

    // Its list stands as it was left.
    void setMissionClass(int mission_class);
    // Nothing for a mission that is out of sight.
    LayoutMap cellOf(int mission_id) const;
    bool isEmpty() const { return rows.empty(); }
    std::function<void()> whenFilled;

    // An activity may set the times of its missions. What it leaves open is the mission's own.
    struct TimeWindow {
        std::optional<std::int64_t> begin_time, seconds;
    };
    std::function<TimeWindow(int mission_id)> windowOf;

protected:
    // A mission, or the header of a group.
    struct Row {
        int mission_id = 0, group_id = 0;
    };
    virtual std::vector<Row> rowsToShow() const;
    virtual void fillRows();
    void refresh();
    void setCellData(const LayoutMap& cell, int mission_id);
    CellList& list() const;

    engine::Node& view;
    int missionClass;
    std::vector<Row> rows;

private:
    void setLineMissionLimitTime(const LayoutMap& cell, const MissionStateData& mission);
    void setMissionStateClick(const LayoutMap& cell, const MissionStateData& mission, const MissionRow& row);
    TimeWindow timeOf(const MissionStateData& mission) const;
    void dropExpired();
    void slideOut(int mission_id);

    engine::Node& owner;
    std::vector<engine::Ref<engine::Node>> sliding;  // rows on their way out: what changes meanwhile waits for them
    std::map<int, double> scrolled;                  // how far the lists of the classes were, when they were left
};

// What a mission asks for. The steps of the main road bear their number, "(71) ", but for those that have begun while
// one before them is still to do: the player would seem to have skipped all between.
std::string missionText(const MissionRow& row);
// Writes how far a mission is into `Text_jindu1_M` and `Text_jindu2_M`, and answers it in percent.
double showMissionCounts(const LayoutMap& cell, const MissionStateData& mission, const MissionRow& row);
// Keeps both in their bar, `Image_jindu`.
void fitCounts(const LayoutMap& cell);
// Opens the screen on which the mission is worked at.
void goToMission(const MissionRow& row);
