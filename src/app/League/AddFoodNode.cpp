#include "app/League/AddFoodNode.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/Menu/DishCard.h"
#include "app/QvWidget/CellList.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"

using namespace engine;

namespace {

constexpr double narrowest = 2.6 * dishCardWidth;

}  // namespace

AddFoodNode::AddFoodNode(int menu_id, std::function<void(const FoodData&)> addFoodCallback)
    : addFoodCallback(std::move(addFoodCallback)) {
    loadCentered("LeagueUI/Node_addbg");
    closesOn("Button_guanbi", backKey, atOnce);
    std::vector<FoodData> dishes;
    for (int gird_id = 1; gird_id <= MenuDataModule::slotCount; ++gird_id) {
        if (const FoodData* dish = MenuData->findFood(menu_id, gird_id)) dishes.push_back(*dish);
    }
    const double count = std::max<double>(1, dishes.size()), room = std::max(count * dishCardWidth, narrowest);
    narrowTo(room);
    fillList(uimap["ScrollView_1"], "LeagueUI/Node_addfood", dishes,
             [this](const LayoutMap& card, const FoodData& dish) { showCard(card, dish); },
             {.cell = {room / count, 0}});
}

// A few cards stand apart, in a window that leaves the notice enough room.
void AddFoodNode::narrowTo(double cards) {
    Node &list = uimap["ScrollView_1"], &close = uimap["Button_guanbi"];
    const double most = list.size().width, spare = std::max(0.0, most - cards);
    const auto narrowed = [spare](const Node& node) { return Size{node.size().width - spare, node.size().height}; };
    for (const char* part : {"Image_bg1", "Image_warnning"}) uimap[part].setSize(narrowed(uimap[part]));
    uimap.text("Text_warnning").setArea(narrowed(uimap["Text_warnning"]));
    fitText(uimap.text("Text_warnning"));
    close.setPosition(close.position() - Vec2{spare / 2, 0});
    const double shown = std::min(cards, most);
    list.setSize({shown, list.size().height});
    list.setPosition(list.position() + Vec2{(most - shown) / 2, 0});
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
