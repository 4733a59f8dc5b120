#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "mission.pb.h"
#include "rules/Ids.h"

using MissionStateData = wire::MissionStateData;

// A series of missions. Achievements and the missions of the first week come in series.
struct MissionGroupData {
    std::string title;
    int group_id = 0;
    std::vector<MissionStateData> Mission;
};

// The player's missions, by their class (a Mission_Type), and which of them light a red dot. All lists stand in the
// order in which they are shown.
class MissionDataModule {
public:
    using List = std::vector<MissionStateData>;
    using Groups = std::vector<MissionGroupData>;
    enum UpdateType { ADD_TYPE, LOCAL_TYPE, UPDATE_TYPE };  // added, claimed, changed

    List mainMissionData, lineMissionData, dayMissionData, weekMissionData, limitData;
    Groups sevenMissionData, achievesData;
    std::set<int> isGetMission;  // the classes that the server has listed
    int other_mission_num = 0;   // side missions taken today

    // ---- what the server says ----
    void initMissionData(const wire::SGetMission& message);
    // False for a mission that the table doesn't have in this class.
    bool addProtoMission(const MissionStateData& mission);
    void FinshMission(const MissionStateData& changed);
    // Call when a mission has been claimed or, with `remove`, when its time is over.
    void getFinshMission(const MissionStateData& mission, bool remove = false);
    void changeMissionNum(int count = 1) { other_mission_num += count; }

    // ---- lookups ----
    // Returns the missions of a class. Empty for the classes that come in groups.
    const List& getMissionDataType(int mission_class) const;
    // Also finds hidden missions. The one for the season's reward is hidden, as the ranking screen shows it itself.
    const MissionStateData* getOneMissionData(int mission_id) const;
    static bool isHideMission(int mission_id);
    // The main mission that the main screen shows: one that can be claimed, or else the first open one. Missions that
    // progress by themselves run beside the others, and come last. Null once all are done.
    const MissionStateData* dueStep() const;

    // ---- red dots ----
    // Whether a mission of this class has a red dot. Without a class: whether any has one. Limited missions don't count
    // there, as they light the dot of their activity.
    bool checkRedPoint(std::optional<int> mission_class = {}) const;
    bool hasRedPoint(const MissionStateData& mission) const;
    // Call when the player has seen the side missions. In Korea, those that can be claimed keep their dot.
    void removeLineRedPoints();

private:
    List* listOf(int mission_class);
    Groups* groupsOf(int mission_class);
    void addSuccessMission(const MissionStateData& mission, Groups& groups);
    void addRedPointData(const MissionStateData& mission);
    void sortAndMark(List& list);

    std::map<int, std::set<int>> redPointData;  // class -> missions
    std::map<int, MissionStateData> hideMissionData;
};
inline Shared<MissionDataModule> MissionData;
