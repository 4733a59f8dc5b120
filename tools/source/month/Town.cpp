// Friends and adverts.
#include "Owner.h"
#include "advert.pb.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MenuData.h"
#include "app/public/dialogs/Alert.h"
#include "error_message.pb.h"
#include "friend.pb.h"

namespace {
constexpr double answersTake = 60;  // the neighbours answer one after another
}

void Owner::greetFriends() {
    if (FriendData->friend_list.size() < 10 && !FriendData->add_list.empty()) {
        wire::CAddFriend request;
        for (const FriendInfo& stranger : FriendData->add_list) request.add_player_id(stranger.player_id);
        ask<wire::SAddFriend>(request);
        pass(answersTake);
        backToRestaurant();
    }
    open("Button_friend", "Button_giveback");
    touch("Button_giveback");
    pass(answersTake);
    touch("Button_receive");
    backToRestaurant();
    EXPECT_GT(FriendData->My_Seed_Num * FriendData->My_Get_Num, 0) << "points go both ways";
}

// Sells the first dish that is offered at the first friend's restaurant, as often as friends take one.
void Owner::sellAtAFriends() {
    const auto isAway = [](const auto& recipe) { return recipe.second.consignor; };
    if (FriendData->friend_list.empty() || server.now() < nextSale) return;
    open("Button_friend", "Button_giveback");
    touch("ScrollView_5/Image_head");
    touch("Image_friendship/Button_visit");
    waitFor("sButton_sale");
    waitUntilGone("Image_loadingbg");
    giveMaterial();
    touch("sButton_sale");
    pass(1);
    if (tapIfThere("Image_itemaddMe")) {
        const std::size_t said = toasts.size();
        touch("Button_onsale");
        if (playUntil([] { return Alert->isUp(); }, 1)) touch("Button_YES");
        pass(1);
        settle();
        const bool sold = std::ranges::any_of(MenuData->unlockMenuData, isAway);
        EXPECT_TRUE(sold || toasts.size() > said) << "neither on sale there nor told why: " << seen();
        if (sold) nextSale = server.now() + std::int64_t(3 * day);
        tapIfThere("Button_guanbi");
    }
    touch("Button_close");
    touch("Node_top_friendr/Button_visit");
    pass(1);
    backToRestaurant();
}

void Owner::advertise() {
    for (const ChatMessage& line : std::vector(DyChat->chatMessage)) {
        if (!line.ad_id || line.isOwn() || !likedToday.emplace(line.player_id, line.ad_id).second) continue;
        wire::CAssistAD like;
        like.set_player_id(line.player_id);
        like.set_ad_id(line.ad_id);
        ask<wire::SAssistAD>(like, {wire::NOT_FOUND, wire::ALREADY_DONE});  // he can't tell an old line from a new one
        backToRestaurant();
    }
    constexpr int bid = 4;
    const AdRow& advert = ConfigData->st_ad.at(bid);
    if (DyAd->nextContestBegins() || owned(advert.prop_id) < advert.porp_num) return;
    wire::CBuyAD purchase;
    purchase.set_id(bid);
    purchase.set_num(int(owned(advert.prop_id) / advert.porp_num));
    ask<wire::SBuyAD>(purchase);
    backToRestaurant();
}

// Gives the friend what he wishes for, if the owner has that material for ever.
void Owner::giveMaterial() {
    for (const int wish : std::vector(FriendData->Home_MsgData->need_materials)) {
        if (!MenuData->foreverMaterialData.contains(wish)) continue;
        wire::CGiveMaterial gift;
        gift.set_material_id(wish);
        gift.set_friend_id(FriendData->On_FriendData->player_id);
        ask<wire::SGiveMaterial>(gift, {wire::ALREADY_DONE});
    }
}
