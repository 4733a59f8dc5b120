#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/DataCenter/MenuData.h"
#include "app/ScreenLayer.h"

// Lets the player choose one of his dishes: for the restaurant's menu, for sale at a friend's restaurant, or for the
// league.
class MenuLayer : public ScreenLayer {
public:
    // Callbacks for the league, which keeps its own list of dishes.
    struct League {
        std::function<void(const FoodData& dish, std::function<void()> done)> addCallback;
        std::function<void(const FoodData& dish)> removeCallback;
        std::function<bool(int menu_id, int gird_id)> holds;  // slot 0 stands for any dish of the recipe
    };
    struct Purpose {
        int menu_id = 0;            // the recipe to begin with
        MainMenu change_menu = {};  // the dish that the new one replaces
        int friend_id = 0;          // at whose restaurant it will be sold
        std::optional<League> parma = {};
    };
    MenuLayer() : MenuLayer(Purpose{}) {}
    explicit MenuLayer(Purpose purpose);

    // Scrolls to the button that puts this dish on the menu, and returns it. Null while another recipe is shown.
    engine::Node* checkGuide(int menu_id, int gird_id = 1) const;

private:
    void place();
    void makeTabs();
    void initMenuUI(int cuisine);
    void setListCellData(const LayoutMap& row, int menu_id);
    void choose(int menu_id);
    void initMenuContentUI(int menu_id);
    void setContentCellData(const LayoutMap& card, const FoodData& dish);
    bool isOnSale(int menu_id, int gird_id = 0) const;

    void followReplacement();
    const FoodData* makingWayFor(int menu_id) const;
    const FoodData* leavingFor(int menu_id) const;
    std::string questionBefore(const FoodData& dish) const;
    void putOn(int menu_id, int gird_id);
    void takeOff(int menu_id, int gird_id);
    void sendPutOn(const FoodData& dish);
    void onFriendOnsale(const FoodData& dish);

    Purpose purpose;
    int replacing = 0;  // the recipe that the server was asked to put in the old dish's place
    bool hasReplaced = false;
    int shownMenu = 0;
    std::vector<FoodData> dishes;  // of `shownMenu`, in the order of the cards
};
