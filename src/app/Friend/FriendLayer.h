#pragma once

#include "app/DataCenter/FriendData.h"
#include "app/ScreenLayer.h"

// The sheet at the foot of the screen with friends, strangers, requests and the blacklist: a row of cards, and below it
// the buttons that apply to all of them. The restaurant stays in sight.
class FriendLayer : public ScreenLayer {
public:
    using Tab = FriendDataModule::Tab;

    explicit FriendLayer(Tab first = FriendDataModule::friendsTab);
    void dismiss() override;

private:
    void avoidCamera();
    void slideIn();
    void closelayer();
    void makeTabs(Tab first);
    void selectTab(Tab wanted);
    void UpdateFriendLayer();
    void checkRedPoint();
    const FriendDataModule::List& shownList() const;
    FriendDataModule::Ids shownIds() const;

    // ---- FriendLayerPanels.cpp ----
    LayoutMap panel(Tab of) const;
    void bindFriendsPanel();
    void bindAddPanel();
    void bindRequestsPanel();
    void bindBlacklistPanel();
    void bindDeletePanel();
    void UpdataFriendInfoView();
    void showRefreshPause(int seconds);

    Tab tab = FriendDataModule::friendsTab;
    enum { arriving, standing, leaving } state = arriving;
};
