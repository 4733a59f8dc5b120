#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "app/DataCenter/PlatformLogin.h"
#include "app/Shared.h"

struct HeadRow;
namespace wire {
class HeadData;
}

enum HeadType {
    HEADTYPE_PET = 1,
    HEADTYPE_MENU = 2,
    HEADTYPE_ACTIVITY = 3,
    HEADTYPE_GROUP = 4,
    HEADTYPE_SKIN = 5,
};

enum ACCOUNT_BIND_TYPE : int { UN_BIND_TYPE = 0, GOOGLE_TYPE = 1, FACEBOOK_TYPE = 2 };

// Which head icons there are, and which the player owns for how long.
class DyHeadIconModule {
public:
    void addHead(const wire::HeadData& head);
    void removeHead(int icon_id) { ownHeadIconData.erase(icon_id); }
    bool isOwnHead(int icon_id) const { return ownHeadIconData.contains(icon_id); }
    // For how many more seconds the player owns the icon; -1 = for ever.
    std::int64_t getUseTime(int icon_id) const;

    void wear(int icon_id) const;
    // Removes the temporary icons that have expired. A player who wore one gets the default icon. False if none has
    // expired.
    bool restoreDefaultHeadId();

    // Returns the icons of a type, in the order of their ids. Type 0 stands for every type.
    std::vector<const HeadRow*> getHeadIconData(int type = 0) const;

    // The platform login before the latest one, to go back to when binding an account fails.
    std::optional<PlatformLogin> SDKCenterData;
    void SetSDKCententData(const PlatformLogin& data) { SDKCenterData = data; }
    // The store account to which the guest's restaurant is being bound.
    std::optional<PlatformLogin> toBind;
    // What the account is bound to; screens treat UN_BIND_TYPE as a guest.
    static ACCOUNT_BIND_TYPE isTourists(const PlatformLogin& login);

private:
    std::unordered_map<int, std::int64_t> ownHeadIconData;  // end time by icon
};
inline Shared<DyHeadIconModule> DyHeadIcon;
