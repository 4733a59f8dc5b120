#include "app/PetManage/FoodMenuCell.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/Menu/MenuLayer.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr int lowestPrice = 1, taughtPrice = 220;
constexpr double nameWidth = 128, absentTaste = 110;  // the width of a name; the opacity of a taste that the dish lacks
constexpr Color tooDear{255, 0, 0}, fair{47, 138, 42}, usual{106, 57, 57}, failed{255, 0, 0};

constexpr const char* attributeTexts[] = {"Text_color", "Text_smell", "Text_taste", "Text_num", "Text_shape"};
constexpr const char* tasteBars[] = {"Image_sour", "Image_sweet", "Image_spicy", "Image_saulty", "Image_fresh"};

bool setPrice(const MainMenu& entry, int gold) {
    wire::CSetMainMenuSale request;
    auto& dish = *request.mutable_main_menu();
    dish.set_menu_id(entry.menu_id);
    dish.set_gird_id(entry.gird_id);
    dish.set_sale_gold(gold);
    NetEngine->sendMessage(request, false);
    return true;
}

}  // namespace

FoodMenuCell::FoodMenuCell(Node& root) : ManageRow(root), price(root) {
    const LayoutMap row = map();
    onTap(row["Button_Add"], [this] { openMenuLayer(); });
    onTap(row["Image_foodbg"], [this] { openMenuLayer(0, entry); });
}

void FoodMenuCell::init(const MainMenu& shown, int place, int page, const std::function<void()>& tapped) {
    entry = shown;
    const auto* level = ConfigData->st_res_lv.find(RoleData->player_info.ct_level);
    const State state = !level || place > level->menu_max ? locked : entry.menu_id > 0 ? filled : vacant;
    setState(state, page);
    if (state == filled) {
        setCheckBoxTouch([this, tapped] {
            if (!price.hideBubble()) tapped();
        });
        return setUI();
    }
    setCheckBoxTouch({});
    price.show({});
    if (state == locked) showOpeningLevel(&RestaurantLevelRow::menu_max, place);
}

void FoodMenuCell::openMenuLayer(int menu_id, const MainMenu& replaced) const {
    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = menu_id, .change_menu = replaced});
}

void FoodMenuCell::GuideSubCallfun() { price.set(taughtPrice); }

// ---- the dish ----

void FoodMenuCell::setUI() {
    const LayoutMap row = map();
    const MenuRow* recipe = ConfigData->st_menu.find(entry.menu_id);
    const FoodData* dish = MenuData->findFood(entry.menu_id, entry.gird_id);
    const auto [grade, recommended] = dish ? MenuData->getOffer(*dish) : chapters::Offer();
    row.text("Text_foodname_M").setText(recipe ? recipe->menu_name : "");
    fitWidth(row.text("Text_foodname_M"), nameWidth);
    row.image("Image_food").load(IconPath->getSmallMenuIcon(entry.menu_id));
    row["Image_foodscore"].setVisible(grade > 0);
    if (grade > 0) row.image("Image_foodscore").load(IconPath->getMenuScoreImage(grade));
    row["Text_spent"].setVisible(dish && !MenuData->findOverdue(*dish).empty());
    showPrice(grade > 0 ? std::optional(recommended) : std::nullopt);
    showAttributes(dish);
    showTastes(dish);
}

void FoodMenuCell::showPrice(std::optional<int> recommended) {
    const auto colorOf = [recommended](int gold) -> std::optional<Color> {
        const ChapterRow* chapter = ConfigData->st_chapter.find(RoleData->player_info.chapter_id);
        if (chapter && gold > chapter->gold) return tooDear;
        if (recommended && gold <= *recommended) return fair;
        return {};
    };
    // Each dish of a recipe has its own price, so the subject stands for recipe and slot.
    price.show({.subject = entry.menu_id * (MenuDataModule::slotCount + 1) + entry.gird_id,
                .stored = entry.sale_gold,
                .least = lowestPrice,
                .most = ConfigData->st_const_data.number("menu_max_price", 9999),
                .isUnderWay = NetEngine->isAwaited<wire::SSetMainMenuSale>(),
                .suggested = recommended,
                .colorOf = colorOf,
                .send = [entry = entry](int gold) { return setPrice(entry, gold); }});
}

void FoodMenuCell::showAttributes(const FoodData* dish) const {
    const auto values = PetData->getMenuDataForSkill(dish ? dish->attributes : recipes::Attributes{});
    const auto tooLow = GuestData->tooLowIn(entry.menu_id, entry.gird_id);
    for (std::size_t i = 0; i < values.size(); ++i) {
        Label& text = map().text(attributeTexts[i]);
        text.setText(dish ? std::to_string(values[i]) : "");
        text.setColor(tooLow[i] ? failed : usual);
    }
    const auto best = std::ranges::max_element(values) - values.begin();
    map()["Image_best"].setPosition(map()[attributeTexts[best]].position());
    map()["Image_best"].setVisible(dish && !tooLow[best]);
}

void FoodMenuCell::showTastes(const FoodData* dish) const {
    for (std::size_t i = 0; i < std::size(tasteBars); ++i) {
        const int points = dish ? dish->tastes[i] : 0;
        const LayoutMap bar = QVutil->createMap(map()[tasteBars[i]]);
        bar.get<LoadingBar>("LoadingBar_1").setPercent(tasteBarPercent(points));
        bar.text("Text_points").setText(std::to_string(points));
        bar.root->setOpacity(points > 0 ? 255 : absentTaste);
    }
    const auto strongest = dish ? std::ranges::max_element(dish->tastes) - dish->tastes.begin() : 0;
    map()["Image_strongest"].setPosition(map()[tasteBars[strongest]].position());
    map()["Image_strongest"].setVisible(dish && dish->tastes[strongest] > 0);
}
