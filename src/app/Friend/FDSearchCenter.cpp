// During a visit, FriendData keeps the player's own room, and the map shows the friend's. This file and FDSearchPath
// run the friend's restaurant, but only for show. They use the same Street and DiningRoom as the player's own.
#include "app/Friend/FDSearchCenter.h"

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/PetData.h"
#include "app/Friend/FDSearchPath.h"
#include "app/events/RestaurantEvents.h"
#include "app/public/QvSound.h"
#include "engine/Random.h"

using engine::randomBetween;

namespace {

constexpr int shortestPeriod = 2;  // seconds between two parties
constexpr double streetStep = 0.4;

int anyIndexOf(const auto& list) { return randomBetween(0, static_cast<int>(list.size()) - 1); }

bool CheckGoCT() {
    const int jobs[] = {MANAGER, CHEF, WAITER};
    return std::ranges::none_of(jobs, [](int job) { return FriendData->getFriendTeamData(job).empty(); });
}

}  // namespace

FDSearchCenterModule::FDSearchCenterModule() : Street(*FDSearchPath) {
    events.on(QvEvent::MapCreated, [this] { init(*CTTileData->TileMapUI); });
    events.on(QvEvent::InitFurniture, [this] { CloseSearchPath(); });
    events.on(QvEvent::MapEnterFinish, [this] {
        if (FriendData->isVisiting() && FriendData->Home_MsgData) OpenSearchPath();
    });
}

void FDSearchCenterModule::OpenSearchPath() {
    CloseSearchPath();
    last_id = 0;
    const int period = std::max(FriendData->Home_MsgData->custmer_time, shortestPeriod);
    if (openStreet(period, [this] { createGukeToMap(); })) FDSearchPath->OpenSearch();
}

void FDSearchCenterModule::CloseSearchPath() {
    if (!isOpen()) return;
    closeStreet();
    QvSound->clearMapScaleSound();
}

// ---- the guests ----

std::vector<wire::CustomerRecord> FDSearchCenterModule::createGukeTeam() {
    const auto& restaurant = *FriendData->Home_MsgData;
    const auto& models = ConfigData->st_customer_name_index;
    const ChapterRow* chapter = ConfigData->st_chapter.find(restaurant.chapter_id);
    const int largest = chapter ? std::clamp(chapter->customer_num_max, 1, customers::largestTeam) : 1;
    std::vector<wire::CustomerRecord> team(randomBetween(1, largest));
    const int group_id = last_id + 1;
    for (auto& guest : team) {
        guest.set_id(++last_id);
        guest.set_group_id(group_id);
        guest.set_menu_id(restaurant.menus[anyIndexOf(restaurant.menus)]);
        guest.set_model_id(models[anyIndexOf(models)].front().customer_id);
    }
    return team;
}

void FDSearchCenterModule::createGukeToMap() {
    const auto team = createGukeTeam();
    if (Path_Table.empty()) return;
    const auto free = Path_Table.begin() + anyIndexOf(Path_Table);
    const Loop loop = std::move(*free);
    Path_Table.erase(free);
    spawn(team, loop);
}

double FDSearchCenterModule::stepTime() const { return streetStep; }

// Each guest is admitted or turned away by himself. At the player's own restaurant, once a guest has been turned away,
// all of his party who come after him are, too.
GuestBubble FDSearchCenterModule::admit(Customer& guest) {
    return CheckGoCT() && room.AllocationSitPos(guest) ? GuestBubble::none : GuestBubble::noTable;
}

void FDSearchCenterModule::enter(Customer& guest) { room.addGukeData(guest); }
