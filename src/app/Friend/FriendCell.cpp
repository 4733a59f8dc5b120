#include "app/Friend/FriendCell.h"

#include "app/Friend/CTFriendChatLayer.h"
#include "app/Friend/FriendActions.h"
#include "app/Friend/FriendCellLayer.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

using enum FriendDataModule::Tab;

constexpr double nameWidth = 118;

void showControl(engine::Node& control, bool shown, std::function<void()> tapped) {
    control.setVisible(shown);
    onTap(control, std::move(tapped));
}

}  // namespace

void FriendCell::init(const LayoutMap& cell, const FriendInfo& who, FriendDataModule::Tab tab, int position) {
    const int id = who.player_id;
    cell.image("Image_di")
        .load(tab == blacklistTab ? "UI/friendUI/HY_diban_blocked.png"
              : position % 2      ? "UI/friendUI/HY_diban02.png"
                                  : "UI/friendUI/HY_diban01.png");
    showPlayer(cell, who, nameWidth);
    onTap(cell["Image_head"], [who, tab] { ScreenLayer::open<FriendCellLayer>(who, tab); });
    cell.widget("Image_head").setTouchEnabled(tab != blacklistTab);

    cell["Image_hongdian"].setVisible(tab == friendsTab && who.hasPointWaiting());
    showControl(cell["Button_chat"], tab == friendsTab && FriendData->hasUnreadChat(id),
                [id] { ScreenLayer::open<CTFriendChatLayer>(id); });
    showControl(cell["Button_addfriend"], tab == addTab, [id] { askFriendship({id}); });
    showControl(cell["Button_blacklistdel"], tab == blacklistTab, [id] { forgiveIfSure({id}); });

    engine::Node& tick = cell["Image_gou"];
    tick.setVisible(FriendData->Local_Remove_Friend_Tab.contains(id));
    showControl(cell["Image_chosen"], tab == deleteTab, [id, &tick] {
        auto& ticked = FriendData->Local_Remove_Friend_Tab;
        if (!ticked.erase(id)) ticked.insert(id);
        tick.setVisible(ticked.contains(id));
    });
}
