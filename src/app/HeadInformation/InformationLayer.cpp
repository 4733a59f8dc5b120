#include "app/HeadInformation/InformationLayer.h"

#include <algorithm>
#include <memory>
#include <string>

#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/HeadInformation/ChangeHeadLayer.h"
#include "app/HeadInformation/ChangeNameLayer.h"
#include "app/HeadInformation/CodeRewardLayer.h"
#include "app/IconPath.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/Platform.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "login.pb.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr double footRoom = 30;   // between the manager's portrait and the screen's lower edge
constexpr double buttonRow = 62;  // how much shorter the window is without its buttons

const Offer offer(Ways::playerInformation, opens<InformationLayer>);

constexpr std::int64_t inheritZ = 99;
constexpr double nameWidth = 380, pencilGap = 36, levelWidth = 40, recordWidth = 116;
constexpr int managerSlot = 1;

int managerPet() {
    const auto& team = PetManagerData->PetTeam;
    const auto slot = std::ranges::find(team, managerSlot, &StaffSlot::gird_id);
    return slot != team.end() && slot->pet_data ? slot->pet_data->pet_id : Default_headId;
}

void switchAccount() {
    ask(Language->informationui.is_switch_account, [] {
        if (platform.name == "ios") return SDKCenter->onSDKLoginOut();
        MyApp->restart();
    });
}

}  // namespace

InformationLayer::InformationLayer() {
    load("ResInformationUI/Scene_InformationUI");
    showManager();
    addButtons();
    initHeadUI();
    on(QvEvent::ChangeHeadIcon, [this] { updateChangeHeadIcon(); });
    on(QvEvent::ChangeName, [this] { updateChangeName(); });

    whenLeft([] {
        QVutil->clearCache();  // frees the manager's large portrait
    });
    showEffect();
}

void InformationLayer::showManager() {
    Node& place = uimap["Image_pet"];
    place.setVisible(false);
    const auto portrait = IconPath->loadPetBigModle(managerPet());
    portrait->setPosition(place.position().x, footRoom - size().height / 2);
    uimap["Node_center"].addChild(portrait);
    IconPath->changeAction(*portrait);
}

void InformationLayer::addButtons() {
    closesOn("Button_guanbi", backKey);
    onTap(uimap["Button_change_head"], [this] { addChild(make<ChangeHeadLayer>()); });
    onTap(uimap["Button_change_name"], [this] { addChild(make<ChangeNameLayer>()); });
    onTap(uimap["Button_logout"], [] { switchAccount(); });
    onTap(uimap["Button_redeem"], [this] { addChild(make<CodeRewardLayer>()); });
    uimap["Button_redeem"].setVisible(edition().redeemsCodes && !edition().accountInSettings);
    uimap["Button_logout"].setVisible(!edition().accountInSettings);
    if (edition().transfersByCode) addInheritButton();
    if (!edition().accountInSettings) return;
    Node& panel = uimap["Image_bg1"];
    panel.setSize({panel.size().width, panel.size().height - buttonRow});
    panel.setPosition(panel.position() + Vec2{0, buttonRow / 2});
}

// Adds the button that requests the code for moving the account to another device. Only one request at a time, as a new
// code may invalidate the one before.
void InformationLayer::addInheritButton() {
    const LayoutMap inherit = QVutil->createCellNode("JapanUI/Node_iniheritanceBtn2");
    inherit.root->setPosition(uimap["Button_redeem"].position());
    uimap["Node_center"].addChild(inherit.root, inheritZ);
    onTap(inherit["Button_iniheritance"], [] {
        if (NetEngine->checkWaitingCount()) NetEngine->sendMessage(wire::CGetInheritCode());
    });
}

// ---- the player's figures ----

void InformationLayer::initHeadUI() {
    const auto& player = RoleData->player_info;
    updateChangeHeadIcon();
    showName();
    uimap.text("Text_id").setText(Language->informationui.player_id(player.player_id));

    const auto* restaurant = ConfigData->st_res_lv.find(player.ct_level);
    const bool finished = player.ct_level >= Max_CT_Level || !restaurant;
    showLevel("Image_res_exp", player.ct_level, player.ct_exp, finished ? player.ct_exp : restaurant->res_exp);
    const auto* level = ConfigData->st_player_lv.find(player.level);
    const bool highest = player.level >= Max_Role_Level || !level;
    showLevel("Image_player_exp", player.level, player.exp, highest ? player.exp : level->player_exp);
    QVutil->createMap(uimap["Image_player_exp"])
        .image("Image_di")
        .load(IconPath->PlayerCTRankLevel(CTRankData->selfDan));

    for (const auto& [name, count] : {std::pair<const char*, std::int64_t>("Text_recruitnum_M", player.summon_num),
                                      {"Text_soldnum_M", player.sale_food_num},
                                      {"Text_madenum_M", player.make_food_num}}) {
        uimap.text(name).setText(std::to_string(count));
        fitWidth(uimap.text(name), recordWidth);
    }
    const auto pets = [](PetDataModule::Own_Type which) { return std::ssize(PetData->getOwnData(which)); };
    showCollection("Text_pet_num", pets(PetDataModule::OWN_HAVE), pets(PetDataModule::OWN_ALL));
    showCollection("Text_menu_num", MenuData->getMenuNums(MenuDataModule::OWNED_MENU),
                   MenuData->getMenuNums(MenuDataModule::ALL_MENU));
}

void InformationLayer::showLevel(std::string_view name, int level, std::int64_t exp, std::int64_t needed) {
    const LayoutMap bar = QVutil->createMap(uimap[name]);
    bar.text("Text_word_M").setText(std::to_string(level));
    fitWidth(bar.text("Text_word_M"), levelWidth);
    bar.text("Text_num1_M").setText(std::to_string(exp));
    bar.text("Text_num2_M").setText(std::to_string(needed));
    bar.get<LoadingBar>("LoadingBar").setPercent(std::floor(barPercent(exp, needed)));
}

void InformationLayer::showCollection(std::string_view name, std::int64_t owned, std::int64_t all) {
    const LayoutMap group = QVutil->createMap(uimap[name]);
    group.text("Text_num1").setText(std::to_string(owned));
    group.text("Text_num2").setText(std::to_string(all));
    const auto share = all > 0 ? 100 * owned / all : 0;
    group.get<DigitLabel>("AtlasLabel_rednum").setText(std::to_string(share));
    for (const char* part : {"AtlasLabel_rednum", "Image_red"}) group[part].setVisible(share < 100);
    group["Image_greennum"].setVisible(share >= 100);
}

void InformationLayer::updateChangeHeadIcon() {
    const int icon_id = RoleData->player_info.icon_id;
    uimap.image("Image_icon").load(IconPath->PetHeadIcon(icon_id ? icon_id : Default_headId));
}

// Shows the name, and moves the pencil button to the end of it.
void InformationLayer::showName() {
    Label& name = uimap.text("Text_name_M");
    name.setText(RoleData->player_info.name);
    fitWidth(name, nameWidth);
    uimap["Button_change_name"].setPosition(name.boundingBox().right() + pencilGap, name.position().y);
}

void InformationLayer::updateChangeName() {
    showName();
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
}
