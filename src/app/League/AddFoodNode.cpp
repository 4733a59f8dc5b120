#include "app/League/AddFoodNode.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/Menu/DishCard.h"
#include "app/QvWidget/CellList.h"
#include "app/public/MoveMessage.h"
#include "app/texts/LeagueTexts.h"

using namespace engine;

namespace {

constexpr int narrowest = 2;  // cards
const ListShape cards{.cell = {dishCardWidth, 0}};

}  // namespace

AddFoodNode::AddFoodNode(int menu_id, std::function<void(const FoodData&)> addFoodCallback)
    : addFoodCallback(std::move(addFoodCallback)) {
    loadCentered("LeagueUI/Node_addbg");
    closesOn("Button_guanbi", backKey, atOnce);
    std::vector<FoodData> dishes;
    for (int gird_id = 1; gird_id <= MenuDataModule::slotCount; ++gird_id) {
        if (const FoodData* dish = MenuData->findFood(menu_id, gird_id)) dishes.push_back(*dish);
    }
    narrowTo(std::max(narrowest, static_cast<int>(dishes.size())));
    fillList(
        uimap["ScrollView_1"], "LeagueUI/Node_addfood", dishes,
        [this](const LayoutMap& card, const FoodData& dish) { showCard(card, dish); }, cards);
}

void AddFoodNode::narrowTo(int cardCount) {
    Node &window = uimap["Image_bg1"], &list = uimap["ScrollView_1"], &close = uimap["Button_guanbi"];
    const double spare = std::max(0.0, list.size().width - cardCount * dishCardWidth);
    for (Node* node : {&window, &list}) node->setSize({node->size().width - spare, node->size().height});
    list.setPosition(list.position() + Vec2{spare / 2, 0});
    close.setPosition(close.position() - Vec2{spare / 2, 0});
}

void AddFoodNode::showCard(const LayoutMap& card, const FoodData& dish) {
    showDishCard(card, dish);
    card["Button_add"].setVisible(!DyLeague->isAddFood(dish.menu_id, dish.gird_id));
    onTap(card["Button_add"], [this, dish] { choose(dish); });
}

void AddFoodNode::choose(const FoodData& dish) {
    if (const MaterialRow* overdue = MenuData->findOverdue(dish))
        return MoveMessage->show(Language->leagueui.material_overdue(overdue->name));
    addFoodCallback(dish);
    dismiss();
}
