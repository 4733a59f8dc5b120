#include "app/Pet/PetSubSkinLayer.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/ShopData.h"
#include "app/IconPath.h"
#include "app/PayUI/PayUIlayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/PetEvents.h"
#include "app/events/ShopEvents.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr Vec2 firstCard{60, 118};
constexpr double normDistance = 140, scaleSz = 0.75;
constexpr double centerRandomX = 199, centreZone = 80;
constexpr double upperLimit = centerRandomX - firstCard.x;
constexpr double longestTap = 10, widestName = 136;
constexpr int skinBoughtEvent = 126;

// Returns the scale of a card, which grows as the card nears the middle.
double scaleAt(double x) {
    const double way = x - centerRandomX;
    if (way <= -centreZone || way > centreZone) return scaleSz;
    return 1 - (1 - scaleSz) * (way <= 0 ? -way / centreZone : way / (2 * centreZone));
}

}  // namespace

PetSubSkinLayer::PetSubSkinLayer(std::function<void(int skin_id)> tryOn)
    : skinUI(QVutil->createCellNode("PetUI/Node_skin")), tryOn(std::move(tryOn)) {
    addChild(skinUI.root);
    skinUI.widget("ScrollView_1").setTouchEnabled(false);
    skinUI.widget("Widget_carousel").countEachTap();
    skinUI.widget("Widget_carousel").onTouch([this](const TouchEvent& event) { touched(event); });
    onTap(skinUI["Button_put"], [this] { wear(); });
    onTap(skinUI["Button_buy"], [this] { skinShopBuyTouch(); });
    listenTo(*this, QvEvent::updatePetSkin, [this] { updateOwnState(); });
    listenTo(*this, QvEvent::petSkinBuySuccess, [this] { updateOwnState(); });
    onSuccess<wire::SShopping>(*this, [this](const wire::SShopping& reply) {
        for (const auto& line : reply.buy_items())
            if (line.shop_id() == Skin_Type) reportPurchase(line.index());
    });
}

void PetSubSkinLayer::updateUI(int pet_id) {
    petId = pet_id;
    skins = ConfigData->st_pet_skin.find(pet_id);
    while (childrens.size() < skins.size()) {
        childrens.push_back(QVutil->createCellNode("PetUI/Node_skinItem"));
        skinUI["ScrollView_1"].addChild(childrens.back().root);
    }
    int worn = 1;
    for (int position = 1; const LayoutMap& card : childrens) {
        const PetSkinRow* skin = skinAt(position++);
        card.root->setVisible(skin);
        if (!skin) continue;
        card.text("Text_name").setText(skin->skin_name);
        fitWidth(card.text("Text_name"), widestName);
        card.image("Image_quality").load(IconPath->skinSmallQuality(skin->quality));
        card.image("Image_pet").load(IconPath->petLiHui(skin->skin_id));
        if (skin->skin_id == PetData->getPetSkin(petId)) worn = position - 1;
    }
    centre(worn);
}

const PetSkinRow* PetSubSkinLayer::skinAt(int position) const {
    return position >= 1 && position <= count() ? &skins[position - 1] : nullptr;
}

// ---- the carousel ----

double PetSubSkinLayer::limited(double offset) const {
    return std::min(std::max(offset, -normDistance * (count() - 2)), upperLimit);
}

void PetSubSkinLayer::touched(const TouchEvent& event) {
    const double way = (event.touch.position.x - event.touch.start.x) / skinUI["ScrollView_1"].scale().x;
    if (event.name == TouchEvent::began) {
        offsetAtTouch = offset;
        centerAtTouch = centerIndex;
        return;
    }
    if (event.name == TouchEvent::moved) return scrollViewDidScroll(limited(offsetAtTouch + way));

    handleReleaseLogic(offset);
    if (const int neighbour = neighbourAt(event.touch.position);
        neighbour && event.isLifted() && std::abs(way) <= longestTap)
        centre(neighbour);
    if (const PetSkinRow* skin = skinAt(centerIndex); skin && centerIndex != centerAtTouch) tryOn(skin->skin_id);
}

int PetSubSkinLayer::neighbourAt(Vec2 point) const {
    for (const int position : {centerIndex - 1, centerIndex + 1})
        if (skinAt(position) && childrens[position - 1].widget("Image_pet").hits(point)) return position;
    return 0;
}

void PetSubSkinLayer::centre(int position) { handleReleaseLogic(normDistance * (2 - position)); }

void PetSubSkinLayer::handleReleaseLogic(double offset) {
    scrollViewDidScroll(limited(std::round(offset / normDistance) * normDistance));
}

void PetSubSkinLayer::scrollViewDidScroll(double offset) {
    this->offset = offset;
    centerIndex = 0;
    for (int i = 0; i < count(); ++i) {
        const double x = firstCard.x + normDistance * i + offset;
        if (!centerIndex && std::abs(x - centerRandomX) < centreZone) centerIndex = i + 1;
        const LayoutMap& card = childrens[i];
        const bool inMiddle = centerIndex == i + 1;
        card.root->setPosition(x, firstCard.y);
        card.root->setScale(scaleAt(x));
        card.root->setZ(inMiddle);
        card["Image_kuangchosen"].setVisible(inMiddle);
        card["Image_kuangnormal"].setVisible(!inMiddle);
    }
    updateOwnState();
}

// ---- the skin in the middle ----

void PetSubSkinLayer::updateOwnState() {
    const PetSkinRow* skin = skinAt(centerIndex);
    const bool owned = skin && PetData->isOwnPetSkin(petId, skin->skin_id);
    const bool worn = owned && PetData->getPetSkin(petId) == skin->skin_id;
    const bool onSale = skin && !owned && skin->way == PetDataModule::SKIN_SHOP;
    const PetSkinRow* left = skinAt(centerIndex - 1);
    skinUI.image("Image_rack").load(left ? "UI/petUI/pet_wardrobe_full.png" : "UI/petUI/pet_wardrobe.png");
    showBadge("Image_zhuangtai1", left);
    showBadge("Image_zhuangtai2", owned ? nullptr : skin);
    showBadge("Image_zhuangtai3", skinAt(centerIndex + 1));
    skinUI["Image_puton"].setVisible(worn);
    skinUI["Image_put3"].setVisible(worn);
    skinUI["Button_put"].setVisible(owned && !worn);
    skinUI["Button_buy"].setVisible(onSale);
    if (onSale) showPrice(skinUI.text("Text_pinknum"), {PROP_PINK_DIAMOND_ID, skin->skin_price});
}

void PetSubSkinLayer::showBadge(std::string_view badge, const PetSkinRow* skin) const {
    skinUI[badge].setVisible(skin);
    if (!skin) return;
    const std::string path = PetData->isOwnPetSkin(petId, skin->skin_id)
                                 ? "UI/petUI/word/PF_yiyongyou.png"
                                 : formatText("UI/petUI/word/PF_way%d.png", skin->way);
    skinUI.image(badge).load(IconPath->ifThere(path));
}

void PetSubSkinLayer::wear() const {
    const PetSkinRow* skin = skinAt(centerIndex);
    if (!skin) return;
    wire::CSetPetSkin request;
    request.set_pet_id(petId);
    request.set_skin_id(skin->skin_id);
    NetEngine->sendMessage(request);
}

void PetSubSkinLayer::skinShopBuyTouch() const {
    const PetSkinRow* skin = skinAt(centerIndex);
    const ShopGoods* goods = skin ? ShopData->getShopData(Skin_Type, skin->skin_id) : nullptr;
    if (!goods) return MoveMessage->show(Language->not_open);
    if (!Price{PROP_PINK_DIAMOND_ID, skin->skin_price}.isAffordable()) return PayUIlayer::showAlertCheck();
    ask(Language->petui.pet_skin_buy(skin->skin_price, skin->skin_name),
        [index = goods->index] { requests::buy(Skin_Type, index); });
}

void PetSubSkinLayer::reportPurchase(int index) const {
    for (const PetSkinRow& skin : skins) {
        const ShopGoods* goods = ShopData->getShopData(Skin_Type, skin.skin_id);
        if (!goods || goods->index != index) continue;
        SDKCenter->setEventInfo({{"staffid", std::to_string(petId)},
                                 {"stafflevel", std::to_string(PetData->getOwnPetData(petId)->level)},
                                 {"clothid", std::to_string(skin.skin_id)},
                                 {"itemid", std::to_string(PROP_PINK_DIAMOND_ID)},
                                 {"num", std::to_string(skin.skin_price)}},
                                skinBoughtEvent);
    }
}
