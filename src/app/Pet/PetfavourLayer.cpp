#include "app/Pet/PetfavourLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Pet/PetPortrait.h"
#include "app/Pet/PetQuickBuyLayer.h"
#include "app/QVutil.h"
#include "app/events/PetEvents.h"
#include "app/events/ShopEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/PetTexts.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "reward.pb.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr std::size_t cellCount = 5, guideCell = 1;
constexpr int guideTreats = 11;
constexpr double fromEdge = 310, scaleOnPage = 0.84, growthOnPage = 0.4;  // for the panel beside the pet on its page
constexpr double silentTime = 10;

std::span<const PetExpRow> levels() { return {ConfigData->st_pet_exp.begin(), ConfigData->st_pet_exp.end()}; }
int topLevel() { return static_cast<int>(levels().size()); }

}  // namespace

PetfavourLayer::PetfavourLayer(int pet_id)
    : ScreenLayer(edition().petsEatOnTheirPage ? clear : darkened),
      petId(pet_id),
      treats(PetData->getFavourProp(ConfigData->st_pet.at(pet_id).species_type)),
      meal([this](int prop_id, int count) { requests::useOnPet(prop_id, petId, count, false); }),
      oldLevel(PetData->getOwnPetData(pet_id)->level) {
    constexpr auto layout = "PetUI/Node_favor";
    if (edition().petsEatOnTheirPage) {
        load(layout);
        uimap.root->setPosition(size().width - fromEdge, size().height / 2);
        Node& panel = uimap["Node_panel"];
        const double higher = (size().height - phoneHeight) * growthOnPage;
        panel.setSize({0, higher});
        Layouts::arrange(panel);
        uimap["Node_progress"].setPosition(0, higher / 2);
        panel.setPosition(0, -higher * scaleOnPage);  // the page's own button is above
        panel.setScale(scaleOnPage);
        for (const char* unneeded : {"FileNode_stand", "FileNode_close"}) uimap[unneeded].removeFromParent();
    } else {
        loadCentered(layout);
        portrait = &standPet(uimap, pet_id);
    }
    closesOn(tapOutside);
    treats.resize(std::min(treats.size(), cellCount));
    for (std::size_t i = 0; i < cellCount; ++i) {
        propCells.push_back(QVutil->createMap(uimap["FileNode_prop" + std::to_string(i + 1)]));
        propCells[i].root->setVisible(i < treats.size());
        if (i < treats.size()) bindCell(propCells[i], *treats[i]);
    }
    on(QvEvent::petUpdateExp, [this] { petUpdateExp(); });
    on(QvEvent::petShopBuySuccessUpdate, [this] { initfavourUI(); });
    // Treats that were counted off stay shown as given until the server has answered, whatever the answer is.
    onReply<wire::SUseProp>(*this, [this](const auto&) {
        meal.answered();
        initfavourUI();
    });
    initfavourUI();
    showEffect();
    CTGuideManage->initGuideOnPetfavourLayer(uimap, *this);
}

void PetfavourLayer::dismiss() {
    if (!press) close();
}

void PetfavourLayer::bindCell(const LayoutMap& cell, const PropRow& treat) {
    cell.image("Image_icon").load(IconPath->getPropIcon(treat.pic_id));
    cell.image("Image_bg").load(IconPath->getPropQuality(treat.quality));
    cell.text("Text_favor_num").setText(formatText("+%d", treat.use_value2));
    QVutil->onTouchLongPressAdd(
        cell.widget("Image_icon"),
        {.longPressCallback = [this, &treat](int) { countOff(treat); },
         .callback = [this, &treat] { tapped(treat); },
         .eventback = [this, &treat](const TouchEvent& event, bool) { pressChanged(treat, event); }});
    onTap(cell["Button_add"],
          [this, &treat] { sell(treat, Language->petui.not_reach_ct_level, Language->petui.not_reach_level); });
}

PetfavourLayer::Cap PetfavourLayer::cap() const {
    const std::optional<int> forTeam = PetManagerData->getPetMaxLevelForTeam(petId);
    if (forTeam && *forTeam < topLevel()) return {*forTeam, Language->petui.team_favour_max};
    return {topLevel(), Language->petui.pet_favour_max};
}

pets::Favour PetfavourLayer::favour(Handout::Which which) const {
    const OwnPet& pet = *PetData->getOwnPetData(petId);
    const pets::Favour stored{pet.level, pet.exp};
    std::int64_t gain = 0;
    for (const PropRow* treat : treats) gain += std::int64_t{treat->use_value2} * meal.given(treat->config_id, which);
    return gain ? pets::afterTreat(stored, gain, levels(), cap().level) : stored;
}

std::int64_t PetfavourLayer::left(const PropRow& treat, Handout::Which which) const {
    return PropData->getPropNums(treat.config_id) - meal.given(treat.config_id, which);
}

// ---- what is shown ----

void PetfavourLayer::initfavourUI() {
    const pets::Favour shown = favour(Handout::shown);
    updatefavourLevel("Image_lvl1", shown.level);
    updatefavourLevel("Image_lvl2", std::min(shown.level + 1, topLevel()));
    showFavourBar(uimap, "AtlasLabel_favor", shown);
    for (std::size_t i = 0; i < treats.size(); ++i) {
        const auto count = left(*treats[i], Handout::shown);
        propCells[i].text("Text_num").setText(std::to_string(count));
        for (const char* part : {"Image_bg", "Image_icon"}) propCells[i].image(part).setGrey(count <= 0);
    }
}

void PetfavourLayer::updatefavourLevel(std::string_view box, int level) {
    const LayoutMap values = QVutil->createMap(uimap[box]);
    const int guide = PetData->getGuide(petId, level);
    values.get<DigitLabel>("AtlasLabel_level").setText(std::to_string(level));
    values.text("Text_pet_guidenum_M").setText(std::to_string(guide));
    values.text("Text_pet_attrinum_M").setText(std::to_string(PetData->getAbility(petId, level)));
    values.text("Text_pet_charm_M").setText(std::to_string(PetData->getCharm(guide)));
}

// ---- the finger ----

void PetfavourLayer::tapped(const PropRow& treat) {
    if (!press || press->treat != &treat) return;
    if (!treat.is_use) return MoveMessage->show(Language->petui.prop_not_use);
    if (left(treat, Handout::all) <= 0) return sell(treat, Language->ctlevel_less_than, Language->playlevel_less_than);
    if (isGrown()) return MoveMessage->show(cap().reached);
    meal.tap(treat.config_id);
}

void PetfavourLayer::countOff(const PropRow& treat) {
    if (!press || press->treat != &treat) return;
    const auto refuse = [this](const std::string& why) {
        if (!std::exchange(press->refused, true)) MoveMessage->show(why);
    };
    if (!treat.is_use) return refuse(Language->petui.prop_not_use);
    if (left(treat, Handout::all) <= 0) return refuse(Language->petui.not_enought_prop);
    if (isGrown()) return refuse(cap().reached);
    if (edition().petsEatOneByOne && meal.countedOff() > 0) return;
    meal.countOff(treat.config_id);
    initfavourUI();
}

// One finger feeds at a time.
void PetfavourLayer::pressChanged(const PropRow& treat, const TouchEvent& event) {
    if (event.name == TouchEvent::began && !press) press = Press{&treat};
    if (event.name == TouchEvent::began || !press || press->treat != &treat) return;
    press.reset();
    if (event.name == TouchEvent::cancelled) meal.takeBack();
    if (meal.lift() && favour(Handout::shown).level > oldLevel && !edition().petsTalk)
        audio.playEffect(QvSound->sounds.pet_favour_level);
    initfavourUI();
}

void PetfavourLayer::sell(const PropRow& treat, const texts::Format<1>& restaurantTooLow,
                          const texts::Format<1>& playerTooLow) {
    const auto shop = ConfigData->st_shop.find(int{Toy_Type});
    const auto goods = std::ranges::find(shop, treat.config_id, &ShopRow::item_id);
    const ShopGoods* slot = goods == shop.end() ? nullptr : ShopData->getShopData(Toy_Type, goods->goods_id);
    if (!slot) return MoveMessage->show(Language->not_open);
    const auto& player = RoleData->player_info;
    if (player.ct_level < goods->res_level) return MoveMessage->show(restaurantTooLow(goods->res_level));
    if (player.level < goods->player_level) return MoveMessage->show(playerTooLow(goods->player_level));
    addChild(make<PetQuickBuyLayer>(*goods, *slot));
}

LayoutMap PetfavourLayer::getGuideNeed(int type) {
    if (type == 1) return propCells[guideCell];
    if (type != 2 || treats.size() <= guideCell) return {};
    const PropRow& treat = *treats[guideCell];
    if (const auto owned = left(treat, Handout::all); owned > 0)
        requests::useOnPet(treat.config_id, petId, static_cast<int>(std::min<std::int64_t>(owned, guideTreats)));
    else
        MoveMessage->show(Language->petui.not_enought_prop);
    return {};
}

// ---- the pet has eaten ----

void PetfavourLayer::petUpdateExp() {
    const int level = PetData->getOwnPetData(petId)->level;
    if (edition().petsTalk) setAudioPlaySound(oldLevel, level);
    if (portrait) portrait->cheer();
    oldLevel = level;
}

void PetfavourLayer::setAudioPlaySound(int oldLevel, int newLevel) {
    if (speechless) return;
    QvSound->PlayJapanPetSound(petId, newLevel > oldLevel ? PetVoice::favorUp : PetVoice::favor);
    if (newLevel - oldLevel < 2) return;
    speechless = true;
    after(silentTime, [this] { speechless = false; });
}

void showFavourBar(const LayoutMap& map, std::string_view levelLabel, pets::Favour favour) {
    const std::int64_t needed = levels().empty() ? 0 : pets::favourNeeded(levels(), favour.level);
    const std::int64_t held = favour.level < topLevel() ? favour.exp : needed;
    map.get<DigitLabel>(levelLabel).setText(std::to_string(favour.level));
    map.text("Text_favor_num1_M").setText(std::to_string(held));
    map.text("Text_favor_num2_M").setText(std::to_string(needed));
    map.get<LoadingBar>("LoadingBar_favor").setPercent(barPercent(held, needed));
}
