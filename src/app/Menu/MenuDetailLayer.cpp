#include "app/Menu/MenuDetailLayer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/RecipeEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/PlayAway.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/RecipeTexts.h"
#include "engine/animation/Armature.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr int OPEN_CHIP_UPGRADE = 8;  // restaurant level
constexpr double largestTable = 1.12;
constexpr double rightW = 615, moveTime = 0.5;
constexpr double swipeWay = 100, turnTime = 0.1;
constexpr double chipPanelDrop = 20;  // how far the item moves down, as the line below it is hidden

std::string times(std::int64_t number) { return "X" + std::to_string(number); }

}  // namespace

MenuDetailLayer::MenuDetailLayer(int menu_id, std::vector<int> ownMenuData)
    : ownMenuData(std::move(ownMenuData)), chips([this](int, int count) { sendFed(count); }) {
    load("MenuUI/MenuUI_detail");
    fillHeight();
    rightHome = uimap["Node_right"].position();
    plateHome = uimap["Image_menubg"].position();
    leidaNode = MenuStateView(uimap["FileNode_leida"]);
    std::vector<LayoutMap> main, relish;
    for (int i = 1; i <= 4; ++i) {
        const std::string name = "FileNode_" + std::to_string(i);
        main.push_back(QVutil->createMap(uimap[name]));
        relish.push_back(QVutil->createMap(uimap[name + "_0"]));
    }
    materialCells = MaterialCells(std::move(main), std::move(relish));
    uimap.text("Text_foodname_M").setSpacing(0);
    uimap.text("Text_lvltip_M").setText(Language->UIFONT.Text_lvltip_M);
    bindControls();
    bindFeeding();
    makeSlots();
    listen();
    initDetailUI(menu_id);
}

void MenuDetailLayer::fillHeight() {
    Node& table = uimap["Image_menubg"];
    table.setScale(table.scale().x * std::min(largestTable, size().height / phoneHeight));
    for (const char* half : {"Node_left", "Node_right"}) {
        uimap[half].setSize({0, size().height});
        Layouts::arrange(uimap[half]);
    }
}

const UnlockMenuData& MenuDetailLayer::menu() const { return *MenuData->findMenu(menuId); }
const MenuRow& MenuDetailLayer::row() const { return *ConfigData->st_menu.find(menuId); }

void MenuDetailLayer::bindControls() {
    closesOn("Button_guanbi", atOnce);
    uimap.widget("Image_menubg").setTouchEnabled(true);
    Node &rest = uimap["Image_menubg_0"], &pressed = uimap["Image_menubg_0_0"];
    pressed.setVisible(false);
    uimap["Image_word2"].setVisible(false);
    QVutil->onButtonTwoImagTouch(
        uimap.widget("Button_produce"), uimap["Image_word1"], uimap["Image_word2"],
        [this, &rest, &pressed](const TouchEvent& event) {
            const bool down = event.name == TouchEvent::began || event.name == TouchEvent::moved;
            rest.setVisible(!down);
            pressed.setVisible(down);
            if (event.name == TouchEvent::ended)
                FastSkipHelper->skipView(FastSkipHelperModule::UI_ID_Menu_Produce, menuId);
        },
        true);

    uimap["ArmatureNode_2"].setVisible(false);

    // Notices swipes anywhere on the page, but lets touches through to what is below.
    auto swipes = make<Widget>();
    swipes->setSize(size());
    swipes->setTouchEnabled(true);
    swipes->setSwallow(false);
    swipes->onTouch([this](const TouchEvent& event) {
        const Widget& chip = chipExpNode.widget("Image_icon");
        const bool feeding = chip.isShown() && chip.hits(event.touch.start);  // even if the finger has left the chip
        if (event.name == TouchEvent::ended && !feeding) swiped(event.touch.position - event.touch.start);
    });
    addChild(swipes);
}

void MenuDetailLayer::listen() {
    on(QvEvent::updateMenuGirdCallBack, [this](const MenuSlot& changed) {
        const int menu_id = changed.menuId ? changed.menuId : menuId;
        const int slot = changed.grid ? changed.grid : menu().unlock_num;
        if (menu_id == menuId) {
            updateSlots();
            if (menu().food(slot)) slots->setSelect(slot);
        }
        QvEventCenter->DispichEvent(QvEvent::menuGridCallBack, {menu_id, slot, changed.cellIndex});
    });
    on(QvEvent::updateMenuDetailLvelGird, [this](int menu_id) {
        if (menu_id == menuId) updateMenuDetailLvelGird();
    });
    on(QvEvent::GCEchange, [this] { chipExpNode.text("Text_num").setText(std::to_string(chipsLeft())); });
    onReply<wire::SUseChipByLevel>(*this, [this](const auto&) {
        chips.answered();
        showProgress();
    });
}

// ---- the recipe ----

void MenuDetailLayer::initDetailUI(int menu_id) {
    menuId = menu_id;
    uimap.text("Text_foodname_M").setText(row().menu_name);
    uimap.text("Text_fooddesc_word").setText(row().menu_desc);
    uimap.text("Text_foodclass_name_M").setText(row().cuisine_name);
    uimap.text("Text_foodtime_num_M").setText(Language->menuui.menu_making_time(row().menu_info));
    uimap.image("Image_icon").load(IconPath->getMenuIcon(menuId));
    uimap.image("Image_qualitybg1").load(IconPath->getMenuSetUIQuality(row().menu_quality));

    uimap["FileNode_chipexp"].setVisible(false);
    updateMenuChipData();
    updateSlots();
    selectGirdId = 1;
    slots->setSelect(1);
    slideIn();
}

void MenuDetailLayer::slideIn() {
    Node& right = uimap["Node_right"];
    right.stopAllActions();
    right.setPosition(rightHome + Vec2{rightW, 0});
    right.run(eased(easeOut, moveTo(moveTime, rightHome)));
}

void MenuDetailLayer::swiped(Vec2 way) {
    if (turning || std::abs(way.x) <= swipeWay) return;
    const auto& list = ownMenuData;
    const auto here = std::ranges::find(list, menuId) - list.begin();
    const auto next = here + (way.x > 0 ? -1 : 1);
    if (next < 0) return MoveMessage->show(Language->menuui.not_front);
    if (next >= std::ssize(list)) return MoveMessage->show(Language->menuui.not_last);

    turning = true;
    Node& plate = uimap["Image_menubg"];
    const double aside = std::copysign(size().width / 2, way.x);
    plate.run(sequence(moveBy(turnTime, {aside, 0}), call([this, &plate, menu_id = list[next]] {
                           plate.setPosition(plateHome);
                           turning = false;
                           initDetailUI(menu_id);
                       })));
}

// ---- dishes ----

void MenuDetailLayer::makeSlots() {
    QvCheckBoxGroup::Boxes boxes;
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        auto& box = uimap.get<CheckBox>("CheckBox_caigezi" + std::to_string(slot));
        boxes.push_back(&box);
        onTap(*box.child("Image_lock"), [this] { askToUnlock(); });
    }
    slots = make<QvCheckBoxGroup>(boxes);
    slots->addSubChangeCallback([this](int slot) { chooseSlot(slot); });
    addChild(slots);
}

void MenuDetailLayer::updateSlots() {
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        const LayoutMap box = QVutil->createMap(uimap["CheckBox_caigezi" + std::to_string(slot)]);
        const bool open = slot <= menu().unlock_num;
        const FoodData* dish = open ? menu().food(slot) : nullptr;
        const int grade = dish ? MenuData->getMenuScorePassScore(menuId, dish->score) : 0;
        dynamic_cast<Widget&>(*box.root).setTouchEnabled(open);
        box["Image_score"].setVisible(grade > 0);
        if (grade > 0) box.image("Image_score").load(IconPath->getMenuSetScoreImage(grade));
        box["Image_lock"].setVisible(!open);
        box.widget("Image_lock").setTouchEnabled(!open);
        if (slot == 1) continue;  // has no price: it is always open
        box["Image_material_M"].setVisible(!open);
        box["Text_material_num_M"].setVisible(!open);
        box.image("Image_material_M").load(IconPath->getPropIcon(row().menu_chip_id));
        box.text("Text_material_num_M").setText(times(recipes::chipsForSlot(row(), slot)));
    }
}

void MenuDetailLayer::chooseSlot(int slot) {
    if (!menu().food(slot)) {
        if (slot == selectGirdId) return;
        MoveMessage->show(Language->menuui.not_menu_grid);
        return slots->setSelect(selectGirdId);
    }
    selectGirdId = slot;
    updateMenuGridData();
}

void MenuDetailLayer::updateMenuGridData() {
    const FoodData* dish = menu().food(selectGirdId);
    if (!dish) return;
    leidaNode.initCustomerInfoView(dish->attributes);
    leidaNode.initFoodMenuInfoView(menuId, selectGirdId);
    materialCells.show(dish->materials);
    uimap["Text_unseasoned"].setVisible(!uimap["FileNode_1_0"].isVisible());
    uimap.text("Text_gold_num").setText(QVutil->getNumString(MenuData->getMaterialCost(dish->materials)));
    uimap.text("Text_price_num").setText(QVutil->getNumString(MenuData->getOffer(*dish).price));
}

// Asks whether to open the next slot. Slots open in their order, whichever was tapped.
void MenuDetailLayer::askToUnlock() {
    const int price = recipes::chipsForSlot(row(), menu().unlock_num + 1);
    if (chipsLeft() < price) return MoveMessage->show(Language->menuui.not_enought_chip);
    const PropRow* chip = ConfigData->st_prop.find(row().menu_chip_id);
    ask(Language->menuui.is_consume_prop_unlock_grid(chip ? chip->name : "", price),
        [menu_id = menuId] { requests::unlockDishSlot(menu_id); });
}

// ---- the level ----

void MenuDetailLayer::bindFeeding() {
    chipExpNode = QVutil->createMap(uimap["FileNode_chipexp"]);
    for (const char* unused : {"Text_favor_num_M", "Image_di2", "Text_favor_num"})
        chipExpNode[unused].setVisible(false);
    for (const char* lower : {"Image_bg", "Button_add"}) {
        Node& node = chipExpNode[lower];
        node.setPosition(node.position() - Vec2{0, chipPanelDrop});
    }
    chipExpNode.widget("Image_di").setTouchEnabled(true);
    onTap(chipExpNode["Button_add"], [] { Ways::giftShop(LB_PINK); });
    onTap(uimap["Button_plus"], [this] {
        if (RoleData->player_info.ct_level < OPEN_CHIP_UPGRADE)
            return MoveMessage->show(Language->menuui.ct_level_open(OPEN_CHIP_UPGRADE));
        Node& panel = uimap["FileNode_chipexp"];
        panel.setVisible(!panel.isVisible());
    });
    onTap(*this, [this] { uimap["FileNode_chipexp"].setVisible(false); });
}

// Sets the chip up again for each recipe. A finger that still holds the chip of the previous recipe then feeds neither
// recipe.
void MenuDetailLayer::beginFeeding() {
    chips.takeBack();
    warned = false;
    const auto lift = [this](const TouchEvent& event, bool) {
        warned = false;
        if (event.name == TouchEvent::cancelled) chips.takeBack();
        if (event.name == TouchEvent::ended) chips.lift();
        showProgress();
    };
    QVutil->onTouchLongPressAdd(
        chipExpNode.widget("Image_icon"),
        {.longPressCallback = [this](int) { feed(true); }, .callback = [this] { feed(false); }, .eventback = lift});
}

std::int64_t MenuDetailLayer::chipsLeft() const {
    return MenuData->getMenuChipNumber(row().menu_chip_id) - chips.given(row().menu_chip_id);
}

recipes::Progress MenuDetailLayer::progress() const {
    const int gain =
        chips.given(row().menu_chip_id, Handout::shown) * ConfigData->st_const_data.number("menuchip_exp", 1);
    return recipes::afterGain({menu().level, menu().exp}, gain, ConfigData->st_menu_lv);
}

void MenuDetailLayer::updateMenuChipData() {
    beginFeeding();
    const PropRow* chip = ConfigData->st_prop.find(row().menu_chip_id);
    chipExpNode.image("Image_bg").load(IconPath->getPropQuality(chip ? chip->quality : 1));
    chipExpNode.image("Image_icon").load(IconPath->getPropIcon(row().menu_chip_id));
    showProgress();
}

void MenuDetailLayer::showProgress() {
    const recipes::Progress shown = progress();
    levelShown = shown.level;
    const auto [exp, needed] = recipes::levelBar(shown, ConfigData->st_menu_lv);
    uimap.text("Text_menulvl_M").setText("Lv." + std::to_string(shown.level));
    uimap.text("Text_jindu1_M").setText(std::to_string(exp));
    uimap.text("Text_jindu2_M").setText(std::to_string(needed));
    uimap.get<LoadingBar>("LoadingBar_1").setPercent(barPercent(exp, needed));
    chipExpNode.text("Text_num").setText(std::to_string(chipsLeft()));
}

void MenuDetailLayer::feed(bool held) {
    const auto warn = [&](const std::string& text) {
        if (!std::exchange(warned, held)) MoveMessage->show(text);
    };
    const int top = static_cast<int>(ConfigData->st_menu_lv.size());
    if (chipsLeft() <= 0) return warn(Language->menuui.not_enought_menu_chip);
    if (progress().level >= top) return warn(Language->menuui.max_menu_exp);
    held ? chips.countOff(row().menu_chip_id) : chips.tap(row().menu_chip_id);
    showProgress();
}

void MenuDetailLayer::sendFed(int count) const {
    wire::CUseChipByLevel request;
    request.set_menu_id(menuId);
    request.set_num(count);
    NetEngine->sendMessage(request, false);
}

void MenuDetailLayer::updateMenuDetailLvelGird() {
    if (menu().level > levelShown) playeLevelTx();
    showProgress();
    updateMenuGridData();
}

void MenuDetailLayer::playeLevelTx() { playAndHide(uimap.get<Armature>("ArmatureNode_2"), "TX_menulvup"); }
