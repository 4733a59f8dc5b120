#include "app/PetManage/addZClayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/ItemEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/StaffEvents.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "reward.pb.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr int giftPacks = 1;
constexpr double gainWidth = 116;  // room for the gain's caption
constexpr Vec2 fromPlus{9, 90};

int treatOf(int pet_id) {
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    return pet && pet->species_type == CAT ? ITEM_CAT_LOYALTY : ITEM_DOG_LOYALTY;
}

const ShopRow* goodsWith(int prop_id) {
    const auto& shops = ConfigData->st_shop;
    const auto goods = std::ranges::find_if(
        shops, [prop_id](const ShopRow& row) { return row.shop_id == Toy_Type && row.item_id == prop_id; });
    return goods == shops.end() ? nullptr : &*goods;
}

}  // namespace

addZClayer::addZClayer(const OwnPet& pet, Vec2 plus)
    : ScreenLayer(clear),
      pet_id(pet.pet_id),
      own_id(pet.own_id),
      prop_id(treatOf(pet.pet_id)),
      treats([this](int treat, int count) { requests::useOnPet(treat, pet_id, count, false); }) {
    uimap = QVutil->createCellNode("PetUI/Node_loyalty");
    uimap.root->setPosition(plus + fromPlus);
    addChild(uimap.root);
    closesOn(backKey, tapAnywhere, atOnce);
    onEachTap(uimap["Image_icon"], [this] { useOne(); });
    onTap(uimap["Button_add"], [this] { getMore(); });
    fitWidth(uimap.text("Text_favor_num_M"), gainWidth);
    if (const PropRow* treat = ConfigData->st_prop.find(prop_id)) {
        uimap.image("Image_icon").load(IconPath->getPropIcon(treat->pic_id));
        uimap.image("Image_bg").load(IconPath->getPropQuality(treat->quality));
        uimap.text("Text_favor_num").setText("+" + std::to_string(treat->use_value2));
    }
    onReply<wire::SUseProp>(*this, [this](const auto&) { treats.answered(); });
    on(QvEvent::UpdatZClayerUI, [this] { UpdataUILayer(); });
    on(QvEvent::GCEchange, [this] { UpdataUILayer(); });
    UpdataUILayer();
}

void addZClayer::UpdataUILayer() { uimap.text("Text_num").setText(std::to_string(PropData->getPropNums(prop_id))); }

// Gives the pet a treat. Treats that the server hasn't confirmed yet count as given, so that none is wasted.
void addZClayer::useOne() {
    const StaffSlot* slot = PetManagerData->findSlot(pet_id, own_id);
    const PropRow* treat = ConfigData->st_prop.find(prop_id);
    if (!slot || !treat) return;
    const int given = treats.given(prop_id);
    if (PropData->getPropNums(prop_id) <= given) return MoveMessage->show(Language->petui.not_enought_prop);
    if (slot->pet_data->fidelity + given * treat->use_value2 >= pets::maxLoyalty)
        return MoveMessage->show(Language->petui.fidelity_Max);
    treats.tap(prop_id);
}

void addZClayer::getMore() {
    const auto& player = RoleData->player_info;
    const ShopRow* goods = goodsWith(prop_id);
    if (goods && player.ct_level < goods->res_level)
        return MoveMessage->show(Language->petui.not_reach_ct_level(goods->res_level));
    if (goods && player.level < goods->player_level)
        return MoveMessage->show(Language->petui.not_reach_level(goods->player_level));
    Ways::giftShop(giftPacks);
    removeFromParent();
    QvEventCenter->DispichEvent(QvEvent::ClosePetManageLayer);
}
