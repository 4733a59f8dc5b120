#include "app/Menu/MenuProduceSaveLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Menu/DishCard.h"
#include "app/Menu/PopupKENode.h"
#include "app/QVutil.h"
#include "app/events/RecipeEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "app/texts/KoreaTexts.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "menu.pb.h"
#include "rules/formulas/Recipes.h"

using namespace engine;

namespace {

constexpr double boardWidth = 256, tallBoardWidth = 208;  // including the gap beside it
constexpr double smallestCard = 0.84, besidePencil = 70;
constexpr int InputMaxLength = recipes::longestDishName;

}  // namespace

MenuProduceSaveLayer::MenuProduceSaveLayer(DevelopmentSelection chosen, std::function<void()> saved)
    : selection(std::move(chosen)), row(*ConfigData->st_menu.find(selection.menu_id)) {
    uimap = QVutil->createSceneNode("MenuUI/Node_save1");
    fitWindow(uimap["Node_window"], widthOfSlots(), size());
    addCentered();
    closesOn("Button_guanbi", backKey, atOnce);
    buildSlots();
    on(QvEvent::produceMenuGridCallBack, [this] {
        slots().refresh();
        QvEventCenter->DispichEvent(QvEvent::menuGridCallBack, {row.menu_id, recipe().unlock_num});
    });
    onSuccess<wire::SDevelopmentMenu>(*this, [this, saved = std::move(saved)] {
        removeFromParent();
        if (saved) saved();
    });
    CTGuideManage->initGuideOnMenuProduceSaveLayer(uimap, *this);
}

// ---- the slots ----

CellList& MenuProduceSaveLayer::slots() const { return CellList::of(uimap["ScrollView_1"]); }

double MenuProduceSaveLayer::widthOfSlots() const {
    const auto dishes = static_cast<double>(recipe().food_datas.size());
    return dishes * dishCardWidth + (MenuDataModule::slotCount - dishes) * boardWidth;
}

// Shows all slots side by side, a little smaller if need be. If they would be too small, the list scrolls to the first
// slot without a dish.
void MenuProduceSaveLayer::buildSlots() {
    const auto numbers = std::views::iota(1, MenuDataModule::slotCount + 1);
    Node& strip = uimap["ScrollView_1"];
    auto [layout, shape] = dishStrip("MenuUI/Node_saveSlot", strip.size(), MenuDataModule::slotCount);
    double dish = shape.cell.width, board = dish < dishCardWidth ? tallBoardWidth : boardWidth;
    const auto dishes = static_cast<double>(recipe().food_datas.size());
    const double fitting = strip.size().width / (dishes * dish + (MenuDataModule::slotCount - dishes) * board);
    if (fitting >= smallestCard) {
        shape.scale = std::min(shape.scale, fitting);
        dish *= fitting;
        board *= fitting;
    }
    shape.lengthOf = [this, dish, board](int index) { return recipe().food(index + 1) ? dish : board; };
    fillList(strip, layout, numbers, [this](const LayoutMap& cell, int slot) { showSlot(cell, slot); }, shape);
    const auto free = std::ranges::find_if(numbers, [this](int slot) { return !recipe().food(slot); });
    if (free != numbers.end()) slots().bringIntoSight(*free - 1);
}

LayoutMap MenuProduceSaveLayer::faceOf(const LayoutMap& cell, int slot) const {
    return QVutil->createMap(cell[recipe().food(slot) ? "FileNode_filled" : "FileNode_board"]);
}

void MenuProduceSaveLayer::showSlot(const LayoutMap& cell, int slot) {
    const FoodData* dish = recipe().food(slot);
    cell["FileNode_filled"].setVisible(dish);
    cell["FileNode_board"].setVisible(!dish);
    const LayoutMap face = faceOf(cell, slot);
    dish ? showFilled(face, slot, *dish) : showBoard(face, slot);
    bindName(face, slot);
}

void MenuProduceSaveLayer::showFilled(const LayoutMap& card, int slot, const FoodData& dish) {
    showDishCard(card, dish);
    fitWidth(card.text("Text_foodname"), card["Image_bg"].size().width - besidePencil);
    const bool onSale = MenuData->isMainMenuGridId(row.menu_id, slot);
    card["Button_onsale"].setVisible(onSale);
    card["Button_offsale"].setVisible(!onSale);
    for (const char* button : {"Button_onsale", "Button_offsale"}) onTap(card[button], [this, slot] { replace(slot); });
}

void MenuProduceSaveLayer::showBoard(const LayoutMap& board, int slot) {
    board["Node_open"].setVisible(slot <= recipe().unlock_num);
    board["Node_locked"].setVisible(slot > recipe().unlock_num);
    board.image("Image_newDish").load(IconPath->getMenuIcon(row.menu_id));
    board.image("Image_cost").load(IconPath->getPropIcon(row.menu_chip_id));
    board.text("Text_time_num_M").setText(Language->menuui.prop_unlock_grid(recipes::chipsForSlot(row, slot)));
    onTap(board["Image_bg"], [this, slot] { tappedBoard(slot); });
}

// ---- names ----

// Sets up the field for the dish's name. While the field is empty, it shows a hint or the name of the dish in the slot.
void MenuProduceSaveLayer::bindName(const LayoutMap& face, int slot) {
    auto& field = face.get<TextField>("TextField_inputname");
    Node& hint = face["Text_foodname"];
    field.setLimit(InputMaxLength);
    field.onEdit([this, slot, &field, &hint](TextField::Event) {
        nameIn(slot) = field.text();
        hint.setVisible(field.text().empty());
    });
    field.setText(nameIn(slot));
    hint.setVisible(nameIn(slot).empty());

    const bool inPopup = edition().asksNamesInPopup;
    field.setTouchEnabled(!inPopup);
    face["Panel_name"].setVisible(inPopup);
    onTap(face["Panel_name"], [this, slot] { askForName(slot); });
}

void MenuProduceSaveLayer::askForName(int slot) {
    const auto named = [this, slot](const std::string& name, int length) {
        if (length == 0) return;
        nameIn(slot) = name;
        slots().refresh();
    };
    addChild(make<PopupKENode>(named, InputMaxLength, IconPath->getMenuIcon(row.menu_id)));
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
    if (!edition().asksNamesInPopup || !nameIn(slot).empty()) return askToSave();
    ask(Language->KOREAUI.menuui.input_name_title, [this, slot] { askForName(slot); }, askToSave);
}

// Asks whether to open the next slot, and names its price. Slots open in order, whichever was tapped. Saving the new
// dish takes chips too, so the question warns the player if too few would be left for that.
void MenuProduceSaveLayer::askToUnlock() {
    const std::string chips = RewardTip->getRewardConfigData(RW_PROP, row.menu_chip_id).name;
    const int slot = recipe().unlock_num + 1, price = recipes::chipsForSlot(row, slot);
    const std::int64_t left = MenuData->getMenuChipNumber(row.menu_chip_id) - price;
    const auto& texts = Language->menuui;
    ask(left >= 0 && left < row.cost ? texts.unlock_leaves_too_few(chips, price)
                                     : texts.is_consume_prop_unlock_grid(chips, price),
        [this, slot] {
            if (recipe().unlock_num < slot) unlockNext();
        });
}

bool MenuProduceSaveLayer::unlockNext() {
    if (MenuData->getMenuChipNumber(row.menu_chip_id) < recipes::chipsForSlot(row, recipe().unlock_num + 1)) {
        MoveMessage->show(Language->menuui.not_enought_chip);
        return false;
    }
    requests::unlockDishSlot(row.menu_id);
    return true;
}

void MenuProduceSaveLayer::replace(int slot) {
    const auto askToReplace = [this, slot] { ask(Language->menuui.replace_menu_name, [this, slot] { save(slot); }); };
    if (!MenuData->isMainMenuGridId(row.menu_id, slot)) return askToReplace();
    const auto [now, then] = profitOfReplacing(slot);
    ask(then < now ? Language->menuui.replace_earns_less(now, then) : Language->menuui.replace_main_menu, askToReplace);
}

// The new dish may earn less than the old one: finer ingredients can cost more than they add to the price, above all
// where guests have little money.
MenuProduceSaveLayer::Profit MenuProduceSaveLayer::profitOfReplacing(int slot) const {
    const FoodData& old = *recipe().food(slot);
    const DishPreview preview(selection);
    const chapters::Offer before = MenuData->getOffer(old);
    const int asked = MenuData->mainMenuData.at(row.menu_id).sale_gold;
    return {std::min(asked, before.price) - MenuData->getMaterialCost(old.materials),
            std::min(chapters::priceAfterChange(asked, before, preview.offer), preview.offer.price) - selection.cost()};
}

void MenuProduceSaveLayer::save(int slot) { NetEngine->sendMessage(selection.request(slot, nameIn(slot))); }

LayoutMap MenuProduceSaveLayer::CheckGuide() const { return faceOf(slots().bringIntoSight(guideSlot - 1), guideSlot); }

void MenuProduceSaveLayer::CheckGuideSaveMenu() {
    if (recipe().unlock_num >= guideSlot || unlockNext()) save(guideSlot);
}
