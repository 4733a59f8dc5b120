#include "app/DataCenter/DyHeadIcon.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/public/ServerTime.h"
#include "engine/Strings.h"
#include "player.pb.h"

void DyHeadIconModule::addHead(const wire::HeadData& head) { ownHeadIconData[head.icon_id()] = head.end_time(); }

std::int64_t DyHeadIconModule::getUseTime(int icon_id) const {
    const auto head = ownHeadIconData.find(icon_id);
    if (head == ownHeadIconData.end()) return 0;
    if (head->second == -1) return -1;
    return std::max<std::int64_t>(head->second - ServerTime->getTime(), 0);
}

void DyHeadIconModule::wear(int icon_id) const {
    RoleData->player_info.icon_id = icon_id;
    QvEventCenter->DispichEvent(QvEvent::ChangeHeadIcon);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
}

// The server may have given the player the default icon already.
bool DyHeadIconModule::restoreDefaultHeadId() {
    const int worn = RoleData->player_info.icon_id;
    const bool wornHasEnded = isOwnHead(worn) && getUseTime(worn) == 0;
    std::vector<int> ended;
    for (const auto& [icon_id, end] : ownHeadIconData)
        if (getUseTime(icon_id) == 0) ended.push_back(icon_id);
    for (const int icon_id : ended) removeHead(icon_id);
    if (wornHasEnded || (!ended.empty() && worn == Default_headId)) wear(Default_headId);
    return !ended.empty();
}

std::vector<const HeadRow*> DyHeadIconModule::getHeadIconData(int type) const {
    std::vector<const HeadRow*> rows;
    for (const HeadRow& row : ConfigData->st_head) {
        if (type == 0 || row.type == type) rows.push_back(&row);
    }
    return rows;
}

ACCOUNT_BIND_TYPE DyHeadIconModule::isTourists(const PlatformLogin& login) {
    switch (static_cast<int>(engine::parseNumber(login.platform).value_or(0))) {
        case PlatformLogin::korea_facebook:
            return FACEBOOK_TYPE;
        case PlatformLogin::korea_google:
            return GOOGLE_TYPE;
        default:
            return UN_BIND_TYPE;
    }
}
