#include "app/Develop/MenuProduceSaveLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/Develop/PopupKENode.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Menu/DishCard.h"
#include "app/QVutil.h"
#include "app/events/RecipeEvents.h"
#include "app/public/Alert.h"
#include "app/public/CTGuideManage.h"
#include "app/public/MoveMessage.h"
#include "app/public/Replies.h"
#include "app/public/RewardTip.h"
#include "app/texts/KoreaTexts.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "menu.pb.h"

using namespace engine;

namespace {

constexpr double boardWidth = 256;  // with the air round it
constexpr int InputMaxLength = 10;  // characters of a name

}  // namespace

MenuProduceSaveLayer::MenuProduceSaveLayer(DevelopmentSelection chosen, std::function<void()> saved)
    : selection(std::move(chosen)), row(*ConfigData->st_menu.find(selection.menu_id)) {
    loadCentered("MenuUI/Node_save1");
    closesOn("Button_guanbi", backKey, atOnce);
    buildSlots();
    on(QvEvent::produceMenuGridCallBack, [this] {
        showBoards();
        QvEventCenter->DispichEvent(QvEvent::menuGridCallBack, {row.menu_id, recipe().unlock_num});
    });
    onSuccess<wire::SDevelopmentMenu>(*this, [this, saved = std::move(saved)] {
        removeFromParent();
        if (saved) saved();
    });
    CTGuideManage->initGuideOnMenuProduceSaveLayer(uimap, *this);
}

// ---- the slots ----

void MenuProduceSaveLayer::buildSlots() {
    ScrollView& view = uimap.scroll("ScrollView_1");
    double right = 0, firstFree = 0;
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        const FoodData* dish = recipe().food(slot);
        const LayoutMap& cell = cells[slot - 1] =
            QVutil->createCellNode(dish ? "MenuUI/Node_salefood2" : "MenuUI/Node_salefood1");
        const double width = dish ? dishCardWidth : boardWidth;
        cell.root->setPosition(right + width / 2, view.size().height / 2);
        view.addChild(cell.root);
        right += width;
        if (dish) showFilled(slot, *dish);
        if (!dish && firstFree == 0) firstFree = right;
        bindName(slot);
    }
    showBoards();
    view.setInnerSize({right, view.size().height});
    view.setInnerPosition({std::min(0.0, view.size().width - firstFree), 0});
}

void MenuProduceSaveLayer::showFilled(int slot, const FoodData& dish) {
    const LayoutMap& card = cellOf(slot);
    showDishCard(card, dish);
    const bool onSale = MenuData->isMainMenuGridId(row.menu_id, slot);
    card["Button_onsale"].setVisible(onSale);
    card["Button_offsale"].setVisible(!onSale);
    for (const char* button : {"Button_onsale", "Button_offsale"}) onTap(card[button], [this, slot] { replace(slot); });
}

void MenuProduceSaveLayer::showBoards() {
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        const LayoutMap& board = cellOf(slot);
        if (!board.find("Node_open")) continue;
        board["Node_open"].setVisible(slot <= recipe().unlock_num);
        board["Node_locked"].setVisible(slot > recipe().unlock_num);
        board.image("Image_cost").load(IconPath->getPropIcon(row.menu_chip_id));
        board.text("Text_time_num_M").setText(Language->menuui.prop_unlock_grid(recipes::chipsForSlot(row, slot)));
        onTap(board["Image_bg"], [this, slot] { tappedBoard(slot); });
    }
}

// ---- names ----

std::string MenuProduceSaveLayer::nameIn(int slot) const {
    return cellOf(slot).get<TextField>("TextField_inputname").text();
}

// The hint, or the name of the dish in the slot, shows while the field is empty.
void MenuProduceSaveLayer::bindName(int slot) {
    auto& field = cellOf(slot).get<TextField>("TextField_inputname");
    field.setLimit(InputMaxLength);
    field.onEdit([this, slot](TextField::Event) { cellOf(slot)["Text_foodname"].setVisible(nameIn(slot).empty()); });
    if (QV_COUNTRY != Country::Korea) return;

    field.setTouchEnabled(false);
    const auto opener = make<Widget>();
    opener->setName("Panel_name");
    opener->setSize(field.size());
    field.addChild(opener);
    onTap(*opener, [this, slot] { askForName(slot); });
}

void MenuProduceSaveLayer::askForName(int slot) {
    const auto named = [this, slot](const std::string& name, int length) {
        if (length == 0) return;
        cellOf(slot).get<TextField>("TextField_inputname").setText(name);
        cellOf(slot)["Text_foodname"].setVisible(false);
    };
    addChild(make<PopupKENode>(named, InputMaxLength));
}

// ---- what taps do ----

void MenuProduceSaveLayer::ask(std::string_view question, std::function<void()> yes, std::function<void()> no) {
    Alert->show(question, AlertModule::TYPE_YES_NO, [popup = Weak<Node>(this), yes, no](bool agreed) {
        const auto& answer = agreed ? yes : no;
        if (popup && answer) answer();
    });
}

void MenuProduceSaveLayer::tappedBoard(int slot) {
    if (slot > recipe().unlock_num) return askToUnlock();
    const auto askToSave = [this, slot] { ask(Language->menuui.is_save_grid_menu, [this, slot] { save(slot); }); };
    if (QV_COUNTRY != Country::Korea || !nameIn(slot).empty()) return askToSave();
    ask(
        Language->KOREAUI.menuui.input_name_title, [this, slot] { askForName(slot); }, askToSave);
}

// Slots open in their order, whichever was tapped: the question names the price of the next.
void MenuProduceSaveLayer::askToUnlock() {
    const std::string chips = RewardTip->getRewardConfigData(RW_PROP, row.menu_chip_id).name;
    const int slot = recipe().unlock_num + 1;
    ask(Language->menuui.is_consume_prop_unlock_grid(chips, recipes::chipsForSlot(row, slot)), [this, slot] {
        if (recipe().unlock_num < slot) unlockNext();
    });
}

bool MenuProduceSaveLayer::unlockNext() {
    if (MenuData->getMenuChipNumber(row.menu_chip_id) < recipes::chipsForSlot(row, recipe().unlock_num + 1)) {
        MoveMessage->show(Language->menuui.not_enought_chip);
        return false;
    }
    wire::CUnlockGird request;
    request.set_menu_id(row.menu_id);
    NetEngine->sendMessage(request);
    return true;
}

void MenuProduceSaveLayer::replace(int slot) {
    const auto askToReplace = [this, slot] { ask(Language->menuui.replace_menu_name, [this, slot] { save(slot); }); };
    if (!MenuData->isMainMenuGridId(row.menu_id, slot)) return askToReplace();
    ask(Language->menuui.replace_main_menu, askToReplace);
}

void MenuProduceSaveLayer::save(int slot) { NetEngine->sendMessage(selection.request(slot, nameIn(slot))); }

void MenuProduceSaveLayer::CheckGuideSaveMenu() {
    if (recipe().unlock_num >= guideSlot || unlockNext()) save(guideSlot);
}
