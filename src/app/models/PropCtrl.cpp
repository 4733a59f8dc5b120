#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ItemEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/PetEvents.h"
#include "app/events/StaffEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ShopTexts.h"
#include "engine/Platform.h"
#include "reward.pb.h"

namespace {

// How the platform wants spent currency to be reported.
struct Spending {
    int prop_id;
    int event;
    const char* used;
    const char* left;
};
constexpr Spending spendings[] = {
    {PROP_GOLD_ID, 143, "usegold", "leftgold"},
    {PROP_PINK_DIAMOND_ID, 141, "usepinkdiamond", "leftpinkdiamond"},
    {PROP_ZELK_COIN_ID, 142, "usecoind", "leftcoin"},
    {PROP_FRIEND_POINT, 144, "used_friendpoint", "left_friendpoint"},
};

void reportSpending(int prop_id, std::int64_t used, std::int64_t left) {
    for (const Spending& spending : spendings) {
        if (spending.prop_id != prop_id) continue;
        SDKCenter->setEventInfo({{"userid", RoleData->user_id},
                                 {"platform", engine::platform.name},
                                 {"itemid", std::to_string(prop_id)},
                                 {spending.used, std::to_string(used)},
                                 {spending.left, std::to_string(left)},
                                 {"datetime", "0"}},
                                spending.event);
    }
}

bool isLoyaltyItem(int prop_id) { return prop_id == ITEM_DOG_LOYALTY || prop_id == ITEM_CAT_LOYALTY; }

void onPropChange(const wire::SPropChange& msg) {
    const wire::PropItemData& prop = msg.prop_data();
    const int id = prop.prop_id();
    if (std::int64_t* count = PropDataModule::currency(id)) {
        const std::int64_t before = std::exchange(*count, prop.num());
        if (prop.num() < before) reportSpending(id, before - prop.num(), prop.num());
    } else {
        PropData->addProp(prop);
    }

    QvEventCenter->DispichEvent(QvEvent::GCEchange);
    if (id == ITEM_SUMMON_TICKET || id == ITEM_SUMMON_TICKET2) QvEventCenter->DispichEvent(QvEvent::UpdataZhaoPinView);
    if (id == ITEM_SKILL_CAN) QvEventCenter->DispichEvent(QvEvent::petUpdateSkillResetProp);
    if (id == ITEM_UNIQUE_SKILL) QvEventCenter->DispichEvent(QvEvent::updateAloneSkill);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MENU_REDPOINT);
    QvEventCenter->DispichEvent(QvEvent::updateWareHouse);
    QvEventCenter->DispichEvent(QvEvent::updatePropExchangeCurrency, id);
    if (isLoyaltyItem(id))
        SDKCenter->setEventInfo({{"itemid", std::to_string(id)}, {"num", std::to_string(prop.num())}}, 120);
}

void showRewards(const wire::SUseProp& msg) {
    if (msg.reward_datas().empty()) return;
    if (msg.reward_datas_size() > MaxPropReward) return MoveMessage->show(Language->persentui.max_reward_title);
    // While the warehouse is open, it shows the rewards itself.
    if (!QvEventCenter->DispichEvent(QvEvent::usePropGetRewardData, msg)) return;
    for (const auto& reward : msg.reward_datas())
        RewardTip->addToShow(reward.type(), reward.reward_id(), reward.reward_num());
}

void onUseProp(const wire::SUseProp& msg) {
    QvEventCenter->DispichEvent(QvEvent::petUpdateExp);
    showRewards(msg);
    if (!isLoyaltyItem(msg.prop_id())) return;

    const int pet_id = msg.param1(), fidelity = msg.param2();
    PetManagerData->setPropForFidelity(pet_id, RoleData->player_info.player_id, fidelity);
    QvEventCenter->DispichEvent(QvEvent::UpdatZClayerUI);
    PetManagerData->refreshTab(ManageTab::staff);
    SDKCenter->setEventInfo({{"staffid", std::to_string(pet_id)},
                             {"itemid", std::to_string(msg.prop_id())},
                             {"staffhp", std::to_string(fidelity)}},
                            121);
}

// Handles the messages about how many items and currencies the player has, and about what came out of used items.
struct PropCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<PropCtrl>);

}  // namespace

void PropCtrl::init() {
    on<wire::SGetAllProp>([](const auto& msg) {
        for (const auto& prop : msg.prop_datas()) PropData->addProp(prop);
    });
    on<wire::SPropChange>(onPropChange);
    onSuccess<wire::SUseProp>(onUseProp);
}
