#include "app/League/AddFoodNode.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/Menu/DishCard.h"
#include "app/QVutil.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double besideNotice = 40;

}  // namespace

AddFoodNode::AddFoodNode(int menu_id, std::function<void(const FoodData&)> addFoodCallback)
    : addFoodCallback(std::move(addFoodCallback)) {
    std::vector<FoodData> dishes;
    for (int gird_id = 1; gird_id <= MenuDataModule::slotCount; ++gird_id) {
        if (const FoodData* dish = MenuData->findFood(menu_id, gird_id)) dishes.push_back(*dish);
    }
    uimap = QVutil->createSceneNode("LeagueUI/Node_addbg");
    Node& window = uimap["Node_window"];
    fitWindowTo(window, static_cast<double>(dishes.size()), size());
    Label& notice = uimap.text("Text_warnning");
    notice.setArea({uimap["Image_warnning"].size().width - besideNotice, uimap["Image_warnning"].size().height});
    fitText(notice);
    addCentered();
    closesOn("Button_guanbi", backKey, atOnce);
    showDishes(uimap["ScrollView_1"], "LeagueUI/Node_addfood", dishes,
               [this](const LayoutMap& card, const FoodData& dish) { showCard(card, dish); });
}

void AddFoodNode::showCard(const LayoutMap& card, const FoodData& dish) {
    const bool added = DyLeague->isAddFood(dish.menu_id, dish.gird_id);
    card["Button_add"].setVisible(!added);
    card["Text_added"].setVisible(added);
    onTap(card["Button_add"], [this, dish] { choose(dish); });
}

void AddFoodNode::choose(const FoodData& dish) {
    if (const std::string spent = spentIngredients(dish); !spent.empty())
        return MoveMessage->show(Language->leagueui.material_overdue(spent));
    addFoodCallback(dish);
    dismiss();
}
