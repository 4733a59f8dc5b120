#include "app/public/Requests.h"

#include "app/net/NetEngine.h"
#include "chat.pb.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"
#include "reward.pb.h"
#include "scene.pb.h"
#include "shop.pb.h"

namespace requests {

void missions(int mission_class, bool waiting) {
    wire::CGetMission request;
    request.set_mission_class(mission_class);
    NetEngine->sendMessage(request, waiting);
}

void claimMission(int mission_class, int mission_id) {
    wire::CGiveMission request;
    request.set_mission_class(mission_class);
    request.set_mission_id(mission_id);
    NetEngine->sendMessage(request);
}

void shop(int shop_id, bool waiting) {
    wire::CGetShopData request;
    request.set_shop_id(shop_id);
    NetEngine->sendMessage(request, waiting);
}

void buy(int shop_id, int index, int number, std::optional<Agreed> agreed) {
    wire::CShopping request;
    auto& line = *request.add_buy_items();
    line.set_shop_id(shop_id);
    line.set_index(index);
    line.set_buy_num(number);
    if (agreed) {
        line.set_goods_id(agreed->goods_id);
        line.set_price(agreed->price);
    }
    NetEngine->sendMessage(request);
}

void useOnPet(int prop_id, int pet_id, int number, bool waiting) {
    wire::CUseProp request;
    request.set_prop_id(prop_id);
    request.set_param(pet_id);
    request.set_num(number);
    NetEngine->sendMessage(request, waiting);
}

void setChapter(int chapter_id) {
    wire::CSetChapter request;
    request.set_chapter_id(chapter_id);
    NetEngine->sendMessage(request);
}

void unlockDishSlot(int menu_id) {
    wire::CUnlockGird request;
    request.set_menu_id(menu_id);
    NetEngine->sendMessage(request);
}

void setPet(int pet_id, int own_id, int gird_id) {
    wire::CSetPet request;
    request.set_pet_id(pet_id);
    request.set_own_id(own_id);
    request.set_gird_id(gird_id);
    NetEngine->sendMessage(request);
}

void changeJob(int gird_id, int job) {
    wire::CChangeJob request;
    request.set_gird_id(gird_id);
    request.set_job(job);
    NetEngine->sendMessage(request);
}

void removeFriendChat(int friend_id) {
    wire::CRemoveFriendChat request;
    request.set_player_id(friend_id);
    NetEngine->sendMessage(request);
}

}  // namespace requests
