#include "app/Menu/MenuGetLayer.h"

#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/RecipeTexts.h"
#include "engine/animation/Armature.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const Offer reveal(Ways::reveals, [](RewardTipModule& tips) {
    tips.reveals[RW_MENU] = [](const Reward& reward) -> Ref<Node> {
        if (!ConfigData->st_menu.find(reward.item_id)) return nullptr;
        return make<MenuGetLayer>(reward.item_id, MenuData->newUnlockMenuData.erase(reward.item_id) > 0);
    };
});

constexpr double flashTime = 0.5;

}  // namespace

MenuGetLayer::MenuGetLayer(int menu_id, bool isNew) {
    loadCentered("MenuUI/Node_menu_get");
    for (const char* later : {"Node_get", "Node_effect", "FileNode_menu", "ArmatureNode_summon02", "Image_fooddetail"})
        uimap[later].setVisible(false);
    const MenuRow* row = ConfigData->st_menu.find(menu_id);
    uimap.image("Image_quality").load(IconPath->getMenuSetUIQuality(row ? row->menu_quality : 1));

    playAway("TX_summon01", *this, {size().width / 2, size().height / 2});
    after(flashTime, [this, menu_id, isNew] { showGetUI(menu_id, isNew); });
}

void MenuGetLayer::showGetUI(int menu_id, bool isNew) {
    closesOn(tapAnywhere, atOnce);
    audio.playEffect(QvSound->sounds.sound_getmenu);
    const MenuRow* row = ConfigData->st_menu.find(menu_id);
    if (!row) return;

    uimap["FileNode_menu"].setVisible(true);
    uimap["Image_fooddetail"].setVisible(true);
    uimap.image("Image_food").load(IconPath->getMenuIcon(menu_id));
    uimap.text("Text_foodname_M").setText(row->menu_name);
    uimap.text("Text_foodname_M").setSpacing(0);
    uimap.text("Text_foodclass_name_M").setText(row->cuisine_name);
    uimap.text("Text_foodtime_num_M").setText(Language->menuui.menu_making_time(row->menu_info));
    uimap.text("Text_fooddesc_word").setText(row->menu_desc);

    const auto lines = IconPath->loadShowLayerTx(IconPathModule::TX_risingLines);
    if (lines) uimap.root->addChild(lines.armature);
    playAway(lines.armature, lines.movement, [this, isNew] {
        if (isNew) showNewMark();
    });
    playAway(Ref<Armature>(&uimap.get<Armature>("ArmatureNode_summon02")), "TX_summon03");

    if (isNew) return;
    const PropRow* chip = ConfigData->st_prop.find(row->menu_chip_id);
    uimap.image("Image_cat").load(IconPath->getPropIcon(chip ? chip->pic_id : row->menu_chip_id));
    uimap.get<DigitLabel>("AtlasLabel_1").setText(std::to_string(row->menu_chip_num));
    uimap["Node_get"].setVisible(true);
}

void MenuGetLayer::showNewMark() {
    Node& place = uimap["Node_effect"];
    for (const auto kind : {IconPathModule::TX_cornerHalo, IconPathModule::TX_blueNew}) {
        const auto effect = IconPath->loadShowLayerTx(kind);
        if (!effect) continue;
        place.addChild(effect.armature);
        const bool mark = kind == IconPathModule::TX_blueNew;
        effect.armature->play(effect.movement, mark ? Armature::Run::Once : Armature::Run::AsTheFileSays);
    }
    place.setVisible(true);
}
