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

// The missions of one class in a scroll view, kept up to date with MissionData: progress, rewards, the time that is
// left, and the button that claims the reward or leads to where the player can work on the mission.
class BaseMissionLayer : public engine::Node {
public:
    // `owner` is the screen that closes when a mission leads to something in the main scene. Add the layer to it, or to
    // a node inside it.
    BaseMissionLayer(engine::Node& view, engine::Node& owner, int mission_class);

    // Shows another class, with its list scrolled to where the player left it.
    void setMissionClass(int mission_class);
    // Returns the mission's cell; empty if it is out of sight.
    LayoutMap cellOf(int mission_id) const;
    bool isEmpty() const { return rows.empty(); }
    std::function<void()> whenFilled;

    // The times that an activity sets for a mission. For a time that it leaves out, the mission's own counts.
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
    std::vector<engine::Ref<engine::Node>> sliding;  // rows that are sliding out; changes to the list wait for them
    std::map<int, double> scrolled;                  // by class: how far its list was scrolled when the player left it
};

// Returns what a mission asks for. Main missions begin with their number, as in "(71) ". The number is left out while
// an earlier mission is still to be done, as the player would seem to have skipped all the missions between.
std::string missionText(const MissionRow& row);
// Writes the progress of a mission into `Text_jindu1_M` and `Text_jindu2_M`, and returns it in percent.
double showMissionCounts(const LayoutMap& cell, const MissionStateData& mission, const MissionRow& row);
// Shrinks the two counts to fit their bar, `Image_jindu`.
void fitCounts(const LayoutMap& cell);
// Opens the screen on which the player can work on the mission.
void goToMission(const MissionRow& row);
