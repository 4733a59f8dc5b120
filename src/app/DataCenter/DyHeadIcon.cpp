#include "app/DataCenter/DyHeadIcon.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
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
