#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/League/AddFoodNode.h"
#include "app/League/LeagueLayer.h"
#include "app/League/LeagueRewardLayer.h"
#include "app/League/SettleresaultLayer.h"
#include "app/Menu/MenuLayer.h"
#include "app/MyApp.h"

namespace {

std::vector<FoodData> sampleDishes() {
    std::vector<FoodData> dishes;
    for (const auto& [menu_id, recipe] : MenuData->unlockMenuData) {
        if (dishes.size() < 5) dishes.push_back(recipe.food_datas.rbegin()->second);
    }
    return dishes;
}

engine::Ref<LeagueLayer> openLeague() {
    DyLeague->infoData = {.theme_id = 1, .score = 12480, .star = 7, .rank = 201, .rank_count = 1000};
    MyApp->enterScene("MainScene");
    return ScreenLayer::open<LeagueLayer>(*DyLeague->readTableData());
}

void placeLast(LeagueLayer& screen, int menu_id, int pos) {
    if (const auto* recipe = MenuData->findMenu(menu_id)) screen.place(recipe->food_datas.rbegin()->second, pos);
}

const Screens screens{
    {"LeagueLayer",
     [] {
         const auto screen = openLeague();
         placeLast(*screen, 20002, 1);
         placeLast(*screen, 20003, 3);
     }},
    {"AddFoodNode",
     [] {
         const auto screen = openLeague();
         placeLast(*screen, 20002, 1);
         screen->addChild(engine::make<AddFoodNode>(20002, [](const FoodData&) {}));
     }},
    {"MenuLayer/league",
     [] {
         openLeague();
         MenuLayer::League slots{[](const FoodData&, const std::function<void()>&) {}, [](const FoodData&) {},
                                 [](int menu_id, int gird_id) { return menu_id == 20004 && gird_id < 2; }};
         ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = 20004, .parma = std::move(slots)});
     }},
    {"LeagueRewardLayer", [] { openLeague()->addChild(engine::make<LeagueRewardLayer>()); }},
    {"SettleresaultLayer", [] { openLeague()->addChild(engine::make<SettleresaultLayer>(sampleDishes())); }},
};

}  // namespace
