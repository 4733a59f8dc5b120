#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "app/CTAdorn/EditingScreen.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Furniture/FurnitureCard.h"
#include "app/QvWidget/QvCheckBoxGroup.h"

// The furniture shop, with goods, warehouse and cart. It also saves the changes made on the arrange screen, so it stays
// in the scene, hidden, while that screen shows.
class FurnitureLayer : public EditingScreen {
public:
    enum Tab { goumai = 1, cangku, shoucang, gouwuche };  // buy, warehouse, favourites, cart
    static constexpr int zhuti = 1;                       // the category of the sets; the others are Furniture_Type + 1

    // Opens on the card of a decoration, if one is given.
    explicit FurnitureLayer(int furniture_id = 0, int tab = goumai);

    void contentGroupCallfunc(int category);
    void SaveBtnCallfunc();

    // Slides away to show the map, and comes back.
    void enterPreViewState();
    void exitPreViewState();
    void stepAside();  // leaves at once, without sliding

    // ---- for the tutorial ----
    struct Card {
        int config_id;
        LayoutMap uimap;
        std::function<void()> TouchLookFunc, TouchBuyFunc;
    };
    // CheckGuide() returns the card that the shop was opened on, getGuideNeed(1) the first card of the list. Both
    // return nothing while that card is out of sight.
    std::optional<Card> CheckGuide();
    std::optional<Card> getGuideNeed(int type);

private:
    void giveUp() override;
    void slide(bool in, std::function<void()> done = {});

    void chooseTab(int tab);
    void updateLeftCheckBox();
    void updateTipContent();
    void showList();
    void showThemes();
    void showEntries(std::vector<FurnitureEntry> shown, CardKind kind);
    engine::Node& listView() const;
    int guideIndex() const;  // of the tutorial's card; past the end if the list lacks it
    std::optional<Card> cardAt(int index);

    void look(const FurnitureEntry& entry);
    void lookAtGoods(const FurnitureGoods& goods);
    void preview(const FurnitureRow& furniture, int level, int id);
    void act(const FurnitureEntry& entry, const LayoutMap& card);
    void addToCart(const FurnitureGoods& goods, const LayoutMap& card);
    void addShopCarAnimation(const engine::Image& icon);

    void save(FurnitureDataModule::Verdict verdict);

    engine::Ref<QvCheckBoxGroup> tabs, categories;
    int saveTipIndex = 0, saveContentIndex = zhuti;  // the tab and the category that show
    int openingCategory = 0;                         // the category to begin with; 0 once a tab shows
    int guideFurnitureId = 0;
    int fristThemeType = 0;  // the set whose goods show in place of the sets
    std::vector<FurnitureEntry> entries;
    engine::Vec2 topPlace, panelPlace;
    bool arrived = false;  // the first slide in has ended, and with it the tutorial's wait
    bool away = false;     // out of sight, or on the way out, so that the map shows
    bool closed = false;   // given up: it does not come back
};
