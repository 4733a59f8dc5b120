#include "app/Friend/FDSearchPath.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/Friend/FDSearchCenter.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/FriendTexts.h"
#include "engine/Random.h"

using engine::randomBetween;

namespace {

// In seconds.
constexpr double step = 0.5;
constexpr int fastestDish = 2, slowestDish = 7;
constexpr int leastPatience = 12, mostPatience = 30;
constexpr double atDesk = 0.9, laterByPlace = 0.1;

}  // namespace

// Opens the friend's restaurant even if its furniture fails the check. Everything stands still only if the staff has no
// place to work.
void FDSearchPathModule::OpenSearch() {
    const auto found = CTAdornData->GetAdornCheckData();
    if (!found) {
        CTAdornData->tellFault(found);
        MoveMessage->show(Language->open_lose);
    }
    const bool hasDesk = !found.checkouts.empty();
    openRoom(hasDesk ? &found : nullptr);
    if (hasDesk && !lacksWaiter()) return;
    standStill();
    MoveMessage->show(Language->friend_.friend_err_adorn);
}

Street& FDSearchPathModule::street() { return *FDSearchCenter; }

std::vector<Employee> FDSearchPathModule::staffOf(int job) const {
    std::vector<Employee> staff;
    for (const auto& slot : FriendData->getFriendTeamData(job)) staff.push_back({slot.pet_id});
    return staff;
}

double FDSearchPathModule::guestStepTime() const { return step; }

double FDSearchPathModule::staffStepTime(Employee) const { return step; }

double FDSearchPathModule::getCookTime(Employee, int) const { return randomBetween(fastestDish, slowestDish); }

double FDSearchPathModule::getEatTime(Employee) const { return ConfigData->st_const_data.number("eat_time"); }

DiningRoom::Mood FDSearchPathModule::hasOrdered(Customer&) {
    return {static_cast<double>(randomBetween(leastPatience, mostPatience)), randomBetween(0, 1) == 1};
}

void FDSearchPathModule::hasRisen(Customer& guest, int) {
    goToDesk(guest, 0, [this, &guest] {
        guest.walker->after(atDesk + laterByPlace * guest.place(), [this, &guest] { leave(guest); });
    });
}
