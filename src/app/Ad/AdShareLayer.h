#pragma once

#include <set>

#include "app/ScreenLayer.h"

struct FriendInfo;

// Shows a running advert to the world or to chosen friends, whose likes make it run longer.
class AdShareLayer : public ScreenLayer {
public:
    explicit AdShareLayer(int adId);

private:
    void showWorld(const LayoutMap& row);
    void showGroup(const LayoutMap& row) const;
    void showShares(const LayoutMap& row, int channel, int limit) const;
    void setFriendCellData(const LayoutMap& row, const FriendInfo& who);
    void showReadiness();
    void share();

    const int adId;
    bool toWorld = false;
    std::set<int> toFriends;
};
