#include "app/League/AddFoodNode.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/IconPath.h"
#include "app/Menu/MenuStateView.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/MoveMessage.h"
#include "app/public/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ListShape cards{.cell = {380, 520}, .gap = 12};
constexpr double widestName = 240;
constexpr int cellsAKind = 4;

MaterialCells materialCellsOf(const LayoutMap& card) {
    std::vector<LayoutMap> cells[2];
    for (int i = 0; i < 2 * cellsAKind; ++i) {
        LayoutMap cell = QVutil->createMap(card[formatText("FileNode_%d", i + 1)]);
        cell.bind("Image_material", cell["Image_itemIcon"]);
        cells[i / cellsAKind].push_back(cell);
    }
    return {cells[0], cells[1]};
}

}  // namespace

AddFoodNode::AddFoodNode(int menu_id, std::function<void(const FoodData&)> addFoodCallback)
    : addFoodCallback(std::move(addFoodCallback)) {
    loadCentered("LeagueUI/Node_addbg");
    closesOn("Button_guanbi", backKey, atOnce);
    std::vector<FoodData> dishes;
    for (int gird_id = 1; gird_id <= MenuDataModule::slotCount; ++gird_id) {
        if (const FoodData* dish = MenuData->findFood(menu_id, gird_id)) dishes.push_back(*dish);
    }
    fillList(
        uimap["ScrollView_1"], "LeagueUI/Node_addfood", dishes,
        [this](const LayoutMap& card, const FoodData& dish) { showCard(card, dish); }, cards);
}

void AddFoodNode::showCard(const LayoutMap& card, const FoodData& dish) {
    const int grade = MenuData->getMenuScorePassScore(dish.menu_id, dish.score);
    card.text("Text_foodname").setText(MenuData->getFoodName(dish));
    fitWidth(card.text("Text_foodname"), widestName);
    card.image("Image_score").load(IconPath->getMenuScoreImage(grade));
    MenuStateView(card["FileNode_leida"]).initFoodMenuInfoView(dish.menu_id, dish.gird_id);
    materialCellsOf(card).show(dish.materials);
    card.text("Text_time_num_M")
        .setText(Language->menuui.menu_making_time(ConfigData->st_menu.at(dish.menu_id).menu_info));
    card.text("Text_cost_num_M").setText(QVutil->getNumString(MenuData->getMaterialCost(dish.materials)));
    card.text("Text_suggestprice_num_M").setText(QVutil->getNumString(MenuData->getMenuPrice(dish.menu_id, grade)));
    card["Button_add"].setVisible(!DyLeague->isAddFood(dish.menu_id, dish.gird_id));
    onTap(card["Button_add"], [this, dish] { choose(dish); });
}

void AddFoodNode::choose(const FoodData& dish) {
    if (const MaterialRow* overdue = MenuData->findOverdue(dish))
        return MoveMessage->show(Language->leagueui.material_overdue(overdue->name));
    addFoodCallback(dish);
    dismiss();
}
