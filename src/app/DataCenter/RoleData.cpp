#include "app/DataCenter/RoleData.h"

#include "app/public/ServerTime.h"
#include "engine/files/Settings.h"
#include "rules/Days.h"

namespace {
int today() { return days::dayOf(ServerTime->shiftedNow()); }
}  // namespace

bool RoleDataModule::hasCanGetVipReward() const {
    const int all = (1 << vip_info.vip_level) - 1;
    return vip_info.vip_level > 0 && vip_info.vip_rewarded != all;
}

// The settings hold the weekday on which the poster is hidden, and the day, so that the poster is back a week later.
bool RoleDataModule::CheckPosterDef() const {
    return engine::settings.getInteger("posterKey") != ServerTime->dayOfToday() ||
           engine::settings.getInteger("posterDay") != today();
}

void RoleDataModule::setPosterDef(bool hide_today) {
    engine::settings.set("posterKey", hide_today ? ServerTime->dayOfToday() : 0);
    engine::settings.set("posterDay", today());
}
