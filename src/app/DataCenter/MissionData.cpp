#include "app/DataCenter/MissionData.h"

#include <algorithm>
#include <tuple>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "engine/Log.h"
#include "rules/formulas/Missions.h"

namespace {

bool isClaimable(const MissionStateData& mission) { return mission.is_finsh() && !mission.is_get(); }

bool hasLeft(const MissionStateData& mission) {
    return mission.is_finsh() && mission.is_get() &&
           !missions::staysListed(ConfigData->st_mission.at(mission.mission_id()));
}

bool isAddProtoMission(int mission_class, const MissionStateData& mission) {
    const MissionRow* row = ConfigData->st_mission.find(mission.mission_id());
    const int type = row ? row->mission_type : 0;
    if (row && type == mission_class && type == mission.mission_class()) return true;
    engine::log("error:获取的任务数据类型和表不一致:{},{}", mission_class, type);
    return false;
}

// Sorts missions: first those that can be claimed, then those under way, then those that are done; the newest first.
void SortLastGet(MissionDataModule::List& list) {
    std::ranges::sort(list, {}, [](const MissionStateData& mission) {
        return std::tuple(mission.is_get(), -mission.is_finsh(), -mission.mission_id());
    });
}

auto* findIn(auto& list, int mission_id) {
    const auto found = std::ranges::find(list, mission_id, &MissionStateData::mission_id);
    return found == list.end() ? nullptr : &*found;
}

void eraseFrom(MissionDataModule::List& list, int mission_id) {
    std::erase_if(list, [=](const auto& mission) { return mission.mission_id() == mission_id; });
}

}  // namespace

// ---- what the server says ----

void MissionDataModule::initMissionData(const wire::SGetMission& message) {
    const int mission_class = message.mission_class();
    List* list = listOf(mission_class);
    Groups* groups = groupsOf(mission_class);
    if (!list && !groups) return;
    isGetMission.insert(mission_class);
    redPointData.erase(mission_class);
    std::erase_if(hideMissionData, [&](const auto& hidden) { return hidden.second.mission_class() == mission_class; });
    list ? list->clear() : groups->clear();

    for (const auto& mission : message.mission_datas()) {
        if (!isAddProtoMission(mission_class, mission) || hasLeft(mission)) continue;
        list ? list->push_back(mission) : addSuccessMission(mission, *groups);
    }
    if (list) sortAndMark(*list);
    if (mission_class == MISSION_TYPE_LINE && message.has_other_mission_num())
        other_mission_num = message.other_mission_num();
}

bool MissionDataModule::addProtoMission(const MissionStateData& mission) {
    if (!isAddProtoMission(mission.mission_class(), mission)) return false;
    if (Groups* groups = groupsOf(mission.mission_class())) {
        addSuccessMission(mission, *groups);
    } else if (List* list = listOf(mission.mission_class())) {
        eraseFrom(*list, mission.mission_id());  // a side mission may be given again
        list->push_back(mission);
        sortAndMark(*list);
    }
    return true;
}

void MissionDataModule::FinshMission(const MissionStateData& changed) {
    if (!isAddProtoMission(changed.mission_class(), changed)) return;
    if (Groups* groups = groupsOf(changed.mission_class())) return addSuccessMission(changed, *groups);
    List* list = listOf(changed.mission_class());
    MissionStateData* stored = list ? findIn(*list, changed.mission_id()) : nullptr;
    if (!stored) return;
    MissionStateData next = changed;
    if (!next.has_begin_time() && stored->has_begin_time()) next.set_begin_time(stored->begin_time());
    *stored = next;
    changed.is_finsh() ? sortAndMark(*list) : SortLastGet(*list);
}

void MissionDataModule::getFinshMission(const MissionStateData& mission, bool remove) {
    const int mission_id = mission.mission_id(), mission_class = mission.mission_class();
    const MissionRow* row = ConfigData->st_mission.find(mission_id);
    if (!row) return;
    const bool stays = missions::staysListed(*row) && !remove;
    if (Groups* groups = groupsOf(mission_class)) addSuccessMission(mission, *groups);
    if (List* list = listOf(mission_class)) {
        if (MissionStateData* stored = findIn(*list, mission_id); stored && stays) {
            stored->set_is_finsh(1);
            stored->set_is_get(1);
            SortLastGet(*list);
        } else {
            eraseFrom(*list, mission_id);
        }
    }
    redPointData[mission_class].erase(mission_id);
    if (!stays) hideMissionData.erase(mission_id);
}

// Puts a mission into its group. The group stays even when its last mission has left.
void MissionDataModule::addSuccessMission(const MissionStateData& mission, Groups& groups) {
    if (isHideMission(mission.mission_id())) {
        hideMissionData[mission.mission_id()] = mission;
        return;
    }
    const MissionRow& row = ConfigData->st_mission.at(mission.mission_id());
    auto group = std::ranges::find(groups, row.group_name, &MissionGroupData::title);
    if (group == groups.end()) group = groups.insert(groups.end(), {row.group_name, row.group_id, {}});
    if (MissionStateData* stored = findIn(group->Mission, mission.mission_id())) {
        stored->MergeFrom(mission);
        if (hasLeft(*stored)) eraseFrom(group->Mission, mission.mission_id());
    } else {
        group->Mission.push_back(mission);
    }
    SortLastGet(group->Mission);
    addRedPointData(mission);
}

// ---- lookups ----

MissionDataModule::List* MissionDataModule::listOf(int mission_class) {
    List* const lists[] = {&mainMissionData, &lineMissionData, &dayMissionData, &weekMissionData};
    if (mission_class >= MISSION_TYPE_MAIN && mission_class <= MISSION_TYPE_WEEK) return lists[mission_class - 1];
    return mission_class == MISSION_TYPE_LIMIT ? &limitData : nullptr;
}

MissionDataModule::Groups* MissionDataModule::groupsOf(int mission_class) {
    if (mission_class == MISSION_TYPE_SEVEN) return &sevenMissionData;
    return mission_class == MISSION_TYPE_ECHIE ? &achievesData : nullptr;
}

const MissionDataModule::List& MissionDataModule::getMissionDataType(int mission_class) const {
    static const List none;
    const List* list = const_cast<MissionDataModule*>(this)->listOf(mission_class);
    return list ? *list : none;
}

bool MissionDataModule::isHideMission(int mission_id) {
    return mission_id == ConfigData->st_const_data.number("rank_mission_ID");
}

const MissionStateData* MissionDataModule::getOneMissionData(int mission_id) const {
    if (const auto hidden = hideMissionData.find(mission_id); hidden != hideMissionData.end()) return &hidden->second;
    for (const Groups* groups : {&sevenMissionData, &achievesData}) {
        for (const MissionGroupData& group : *groups)
            if (const auto* mission = findIn(group.Mission, mission_id)) return mission;
    }
    const MissionRow* row = ConfigData->st_mission.find(mission_id);
    return row ? findIn(getMissionDataType(row->mission_type), mission_id) : nullptr;
}

const MissionStateData* MissionDataModule::dueStep() const {
    const auto due = std::ranges::min_element(mainMissionData, {}, [](const MissionStateData& step) {
        return std::tuple(step.is_get(), -step.is_finsh(),
                          missions::placeOnRoad(ConfigData->st_mission.at(step.mission_id())));
    });
    return due == mainMissionData.end() || due->is_get() ? nullptr : &*due;
}

// ---- red dots ----

// A side mission gets its red dot as soon as it arrives.
void MissionDataModule::addRedPointData(const MissionStateData& mission) {
    if (isClaimable(mission) || (mission.mission_class() == MISSION_TYPE_LINE && !mission.is_get()))
        redPointData[mission.mission_class()].insert(mission.mission_id());
}

void MissionDataModule::sortAndMark(List& list) {
    SortLastGet(list);
    for (const auto& mission : list) addRedPointData(mission);
}

bool MissionDataModule::checkRedPoint(std::optional<int> mission_class) const {
    return std::ranges::any_of(redPointData, [&](const auto& entry) {
        return !entry.second.empty() &&
               (mission_class ? entry.first == mission_class : entry.first != MISSION_TYPE_LIMIT);
    });
}

bool MissionDataModule::hasRedPoint(const MissionStateData& mission) const {
    const auto marked = redPointData.find(mission.mission_class());
    return marked != redPointData.end() && marked->second.contains(mission.mission_id());
}

void MissionDataModule::removeLineRedPoints() {
    std::erase_if(redPointData[MISSION_TYPE_LINE], [this](int mission_id) {
        const MissionStateData* mission = findIn(lineMissionData, mission_id);
        return !edition().sideMissionsKeepPoints || !mission || !isClaimable(*mission);
    });
}
