#include <random>

#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Menu/MenuDetailLayer.h"
#include "app/Menu/MenuLayer.h"
#include "app/Menu/MenuProduceLayer.h"
#include "app/Menu/MenuProduceSaveLayer.h"
#include "app/Menu/ResultPopups.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "app/texts/FriendTexts.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/RecipeTexts.h"
#include "engine/animation/Armature.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "friend.pb.h"
#include "menu.pb.h"
#include "server/pets.h"
#include "server/save.pb.h"
#include "server/world.h"
#include "shop.pb.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr int eggRice = 20002, eggRiceChips = 59002;
constexpr int rice = 800031, egg = 800201, sugar = 850011, salt = 850021;  // of the plainest quality

struct Kitchen : Played {
    explicit Kitchen(Beginning beginning = {}) : Played(std::move(beginning)) {
        give(eggRiceChips, 100 - chips());
        give(PROP_GOLD_ID, 1'000'000);
    }

    static std::int64_t chips() { return PropData->getPropNums(eggRiceChips); }
    static std::int64_t gold() { return RoleData->player_info.gold; }
    static std::string shown(std::int64_t number) { return QVutil->getNumString(number); }

    void stockUp(const std::vector<std::pair<int, int>>& secondsOfMaterial) {
        const auto now = ServerTime->getTime();
        editRecord([&](save::Player& player) {
            for (const auto& [id, seconds] : secondsOfMaterial) {
                auto& stocks = *player.mutable_materials();
                const auto old = std::ranges::find(stocks, id, &wire::MaterialData::material_id);
                auto& stock = old == stocks.end() ? *stocks.Add() : *old;
                stock.set_material_id(id);
                stock.set_num(seconds);
                stock.set_time(now);
            }
        });
    }

    void answer(bool yes) {
        tap(yes ? "Button_YES" : "Button_NO");
        pass(0.5);
        settle();
    }
    void openKitchen() { Ways::recipeDevelopment(eggRice); }
    void pick(const std::string& seasoning) {
        tap(within(rowWith("ScrollView_cailiao", seasoning), "CheckBox_cailiao1"));
    }
    void season(const std::string& seasoning, int amount) {
        pick(seasoning);
        tap("Text_" + std::to_string(amount));
        answer(true);
    }
    void cook() {
        tap("Button_sure");
        waitFor("Node_left/Button_save");
        pass(8);
        while (shows("Button_OK") || shows("Image_wordtip")) tap(shows("Button_OK") ? "Button_OK" : "Button_sure");
    }
    Target slot(int number, std::string_view widget) const {
        return within(*CellList::of(find("ScrollView_1")).bringIntoSight(number - 1).root, widget);
    }

    // The place on the shelves of goods that are `wanted`. The market draws new goods until it has some.
    int findOnShelves(const std::function<bool(const ShopRow&)>& wanted) {
        for (int draw = 0; draw < 100; ++draw) {
            for (const auto& [index, goods] : ShopData->offerOf(Material_Type)) {
                if (wanted(*ConfigData->st_shop.find(Material_Type, goods.goods_id))) return index;
            }
            give(PROP_BLUE_DIAMOND_ID, 10);
            tap("Button_refresh");
            answer(true);
        }
        throw std::runtime_error("the market never has such goods");
    }
    static std::string shelf(int place, const std::string& widget) {
        return "FileNode_" + std::to_string(place) + "/" + widget;
    }
};

TEST_F(Kitchen, ABoughtIngredientMakesABetterDishThatIsOnTheMenuAfterARestart) {
    tap("Button_market");
    const int place = findOnShelves([](const ShopRow& row) { return row.item_id == rice + 1; });
    const auto goldBefore = gold();
    tap(shelf(place, "Image_icon"));
    answer(true);
    EXPECT_EQ(gold(), goldBefore - 8000);
    EXPECT_TRUE(shows(shelf(place, "Image_buy3")));
    tap("Button_guanbi");

    openKitchen();
    season("설탕", 1);
    const std::string cost = text("Text_chengbennum");
    cook();
    const std::string score = find<engine::DigitLabel>("Image_scorebg/AtlasLabel_score").text();
    const std::string colour = text("Text_color_M");
    EXPECT_EQ(text("Text_recommend_M"), "216") << "of the 240 that its grade is worth";
    EXPECT_THAT(sent<wire::CDevelopmentMenu>(), testing::IsEmpty());

    tap("Button_save");
    tap(slot(2, "Image_bg"));
    answer(true);
    tap(slot(2, "Panel_name"));
    type("TextField_name", "Rice of the day");
    answer(true);
    const auto goldBeforeSaving = gold();
    tap(slot(2, "Image_bg"));
    answer(true);
    EXPECT_FALSE(shows("Button_save"));
    EXPECT_EQ(shown(goldBeforeSaving - gold()), cost);
    EXPECT_EQ(chips(), 100 - 10 - 1);
    tap("Button_guanbi");

    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = eggRice});
    tap(within(rowWith("ScrollView_choosetosell", "Rice of th"), "Button_onsale"));
    EXPECT_THAT(text("Text_msg"), testing::HasSubstr("Rice of th"));
    answer(true);
    restartClient();

    const FoodData* dish = MenuData->findFood(eggRice, 2);
    ASSERT_TRUE(dish);
    EXPECT_EQ(dish->name, "Rice of th");
    EXPECT_EQ(std::to_string(dish->score), score);
    EXPECT_EQ(std::to_string(dish->attributes[0] - 1), colour);
    EXPECT_EQ(dish->materials[0].id, rice + 1);
    EXPECT_GT(dish->score, MenuData->findFood(eggRice, 1)->score);
    EXPECT_TRUE(MenuData->isMainMenuGridId(eggRice, 2));
    EXPECT_EQ(MenuData->mainMenuData[eggRice].sale_gold, 216) << "which all guests of this street can pay";
}

// The restaurant is in the first street, where every guest can pay 216 gold.
TEST_F(Kitchen, WhoReplacesADishOnSaleHearsItsNewPriceAndFirstOfALoss) {
    const std::string name = MenuData->getFoodName(*MenuData->findFood(eggRice, 1));
    stockUp({{rice + 1, -1}, {egg + 1, -1}, {rice + 4, -1}, {egg + 4, -1}});
    const auto replaceWith = [this](int finer) {
        dialogs.clear();
        ScreenLayer::open<MenuProduceSaveLayer>(
            DevelopmentSelection{eggRice, {{rice + finer, 3}, {egg + finer, 1}}, {}});
        tap(slot(1, "Button_onsale"));
        answer(true);
        answer(true);
    };
    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = eggRice});
    tap(within(rowWith("ScrollView_choosetosell", name), "Button_onsale"));
    answer(true);
    tap("Button_guanbi");
    EXPECT_EQ(MenuData->mainMenuData.at(eggRice).sale_gold, 50);

    replaceWith(1);
    EXPECT_EQ(dialogs.at(0), Language->menuui.replace_main_menu);
    EXPECT_EQ(toasts.back(), Language->menuui.new_price(name, 216));
    EXPECT_EQ(MenuData->mainMenuData.at(eggRice).sale_gold, 216);

    replaceWith(4);
    EXPECT_EQ(dialogs.at(0), Language->menuui.replace_earns_less(216 - 50, 216 - 125));
}

// The dish's ingredients cost more than the guests of the first street have.
TEST_F(Kitchen, ADishHasOneRecommendedPriceWhereverItIsSeen) {
    stockUp({{rice + 4, -1}, {egg + 4, -1}});
    MenuData->unlockMenuData.at(eggRice).food_datas.at(1).materials = {{rice + 4, 9}, {egg + 4, 3}};
    const std::string cost = "375";
    ScreenLayer::open<MenuDetailLayer>(eggRice, std::vector{eggRice});
    EXPECT_EQ(text("Text_gold_num"), cost);
    EXPECT_EQ(text("Text_price_num"), cost);
    tap("Button_guanbi");
    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = eggRice});
    EXPECT_EQ(text("Text_suggestprice_num_M"), cost);
    tap("Button_onsale");
    answer(true);
    tap("Button_guanbi");
    EXPECT_EQ(std::to_string(MenuData->mainMenuData.at(eggRice).sale_gold), cost);
    Ways::management(ManageTab::menu);
    settle();
    tap("Image_pricebg");
    EXPECT_EQ(text("Text_suggestnum_M"), cost);
}

TEST_F(Kitchen, PreviewAndServerAgreeOnHundredsOfChoices) {
    std::vector<std::pair<int, int>> everything;
    for (const MaterialRow& row : ConfigData->st_menu_material) everything.emplace_back(row.config_id, -1);
    stockUp(everything);
    // Notes of the staff make two qualities of ingredients cheaper, and the plain potatoes. The note of pet 6003 must
    // not count, as this pet isn't at work.
    editRecord([this](save::Player& player) {
        *player.add_pets() = newPet(server.world().tables, player, 6008);
        *player.add_pets() = newPet(server.world().tables, player, 6003);
        for (const auto& [pet_id, note_id] : {std::pair(6001, 9), {6005, 19}, {6008, 30}, {6003, 14}})
            ownPet(player, pet_id).add_notes(note_id);
        for (int slot = 0; const int pet_id : {6001, 6005, 6008}) player.mutable_staff(slot++)->set_pet_id(pet_id);
    });
    const recipes::Amount betterRice[] = {{rice + 1, 2}};
    ASSERT_EQ(MenuData->getMaterialCost(betterRice), 2 * (ConfigData->st_menu_material.find(rice + 1)->cost - 1));
    std::vector<const MenuRow*> menus;
    for (const MenuRow& row : ConfigData->st_menu) {
        menus.push_back(&row);
        give(row.menu_chip_id, 500);
        wire::CUnlockMenu learn;
        learn.set_menu_id(row.menu_id);
        if (!MenuData->isUnlockMenuPass(row.menu_id)) NetEngine->sendMessage(learn);
        settle();
    }

    std::mt19937 dice(7);
    const auto below = [&](std::size_t count) { return static_cast<int>(dice() % count); };
    for (int round = 0; round < 300; ++round) {
        const MenuRow& menu = *menus[below(menus.size())];
        DevelopmentSelection chosen{menu.menu_id, recipes::mainMaterials(menu), {}};
        for (auto& material : chosen.materials) material.id += below(5);
        auto relishes = MenuData->getMenuMaterialDataForType(MenuDataModule::RELISH);
        std::ranges::shuffle(relishes, dice);
        for (int n = below(5); n > 0; --n)
            chosen.seasonings.push_back({relishes[n]->config_id + below(5), 1 + below(3)});

        const DishPreview preview(chosen);
        const auto goldAfter = gold() - chosen.cost();
        NetEngine->sendMessage(chosen.request(1, ""));
        settle();

        SCOPED_TRACE(round);
        const UnlockMenuData& recipe = *MenuData->findMenu(menu.menu_id);
        const FoodData& saved = *recipe.food(1);
        ASSERT_EQ(saved.attributes, preview.dish.attributes);
        ASSERT_EQ(saved.tastes, preview.dish.tastes);
        ASSERT_EQ(saved.score, preview.scores[0] + preview.scores[1] + preview.scores[2]);
        ASSERT_EQ(MenuData->getMenuScorePassScore(menu.menu_id, saved.score), preview.dish.grade);
        ASSERT_EQ((recipes::Progress{recipe.level, recipe.exp}), preview.after);
        ASSERT_EQ(gold(), goldAfter);
    }
}

TEST_F(Kitchen, TheTrayTakesFourSeasoningsAndGivesThemBack) {
    openKitchen();
    const std::string plainCost = text("Text_chengbennum");
    pick("설탕");
    tap("Text_3");
    EXPECT_NE(text("Text_chengbennum"), plainCost);
    answer(false);
    EXPECT_EQ(text("Text_chengbennum"), plainCost);

    for (const char* seasoning : {"설탕", "소금", "식초", "간장"}) season(seasoning, 2);
    pick("후추");
    EXPECT_THAT(toasts, Contains(Language->menuui.to_spices));
    EXPECT_FALSE(shows("Slider_1"));

    const char* second = "Image_di3/Image_pinzhi2/Image_1";
    drag(second, {30, 0});
    EXPECT_TRUE(shows(second) && !shows("Slider_1"));
    holdAt(middleOf(second), 0.1, [] { engine::Loop::current()->dispatcher.cancelAll(); });
    EXPECT_FALSE(shows("Slider_1")) << "the system has taken the finger away";
    tap(second);
    EXPECT_NEAR(find<engine::Slider>("Slider_1").percent(), 66.7, 0.1);
    dragAt(middleOf("Panel_bar") - engine::Vec2{100, 0}, middleOf("Panel_bar") + engine::Vec2{400, 0});
    EXPECT_EQ(find<engine::Slider>("Slider_1").percent(), 100);
    answer(true);
    drag(second, {0, 60});
    EXPECT_FALSE(shows(second));
    pick("후추");
    tap("Button_YES");
    pick("후추");  // picks the pepper again while it still flies to the tray
    tap("Text_0");
    answer(true);
    EXPECT_FALSE(shows(second));
    season("후추", 1);
    EXPECT_TRUE(shows(second));
}

TEST_F(Kitchen, WhatHasRunOutIsNeitherCookedNorCharged) {
    stockUp({{egg + 3, 600}, {sugar + 4, 600}});
    openKitchen();
    season("설탕", 3);
    jump(hour);
    tap("Button_sure");
    EXPECT_THAT(toasts, Contains(Language->menuui.not_enought_material));

    tap("Image_di1/Image_pinzhi2");
    answer(true);
    cook();
    const std::vector<recipes::Amount> plain = recipes::mainMaterials(*ConfigData->st_menu.find(eggRice));
    EXPECT_EQ(text("Text_costing_M"), shown(MenuData->getMaterialCost(plain)));
}

TEST_F(Kitchen, ALevelAndABetterGradeAreAnnouncedAndGivingUpCostsNothing) {
    stockUp({{rice + 4, -1}, {egg + 4, -1}});
    openKitchen();
    tap("Button_sure");
    tapAt(middleOf("Button_sure"));
    waitFor("Button_OK");
    EXPECT_EQ(findAll("Button_save").size(), 1u);
    tap("Button_OK");
    EXPECT_EQ(text("Text_level2_M"), "lv.2");
    EXPECT_EQ(text("Text_color1_M"), text("Text_color_M"));
    tap("Button_sure");
    tap("Button_giveup");
    answer(true);
    EXPECT_FALSE(shows("Button_save"));
    EXPECT_EQ(chips(), 100);
}

TEST_F(Kitchen, WithoutItsEffectsTheDishStillComesOutOfThePot) {
    const auto addFile = std::exchange(engine::armatures.addFile, [](const std::string& file) {
        engine::armatures.removeFile(file);
        return false;
    });
    openKitchen();
    tap("Button_sure");
    pass(3);
    engine::armatures.addFile = addFile;
    EXPECT_THAT(log.lines, Contains(HasSubstr("TX_menu_produce")));
    log.lines.clear();

    tap("Button_sure");  // closes the window for the recipe's new level
    EXPECT_TRUE(shows("Image_class"));
    EXPECT_EQ(text("Text_foodlvl_M"), "Lv.2");
    EXPECT_TRUE(canTap("Button_save"));
}

TEST_F(Kitchen, ADishBelowTheLowestGradeHasNoLetterAndNoPrice) {
    MenuRow& recipe = const_cast<MenuRow&>(*ConfigData->st_menu.find(eggRice));
    recipe.c_score = recipe.b_score = recipe.a_score = recipe.s_score;
    openKitchen();
    cook();
    EXPECT_FALSE(shows("Image_class"));
    EXPECT_EQ(text("Text_recommend_M"), "");
    tap("Button_save");
    EXPECT_FALSE(shows(slot(1, "Image_score")));
    EXPECT_EQ(text(slot(1, "Text_suggestprice_num_M")), "0");

    ScreenLayer::open<NewRecordLayer>(eggRice, chapters::Offer(), chapters::Offer{4, 240});
    EXPECT_EQ(text("Text_smell2_M"), "+240");
}

TEST_F(Kitchen, AQualityThatIsLackingIsAskedOfFriends) {
    openKitchen();
    tap("Image_di1/Image_pinzhi1");
    tap("Image_pinzhi4/Image_1");
    EXPECT_EQ(dialogs.back(), Language->menuui.get_friend_material);
    answer(true);
    EXPECT_THAT(sent<wire::CAddNeedMaterial>(),
                ElementsAre(testing::Property(&wire::CAddNeedMaterial::material_id, rice + 3)));
    EXPECT_THAT(toasts, Contains(Language->friend_.add_need_material_alone)) << "he has no friends yet";
    EXPECT_TRUE(shows("Image_pinzhi1/Image_chosen"));
}

TEST_F(Kitchen, TheSlotThatIsAskedForIsTheOneThatIsPaid) {
    const DevelopmentSelection plain{eggRice, {{rice, 1}, {egg, 1}}, {}};
    const auto popup = ScreenLayer::open<MenuProduceSaveLayer>(plain);
    give(eggRiceChips, 10 - chips());
    tap(slot(3, "Image_bg"));
    EXPECT_EQ(dialogs.back(), Language->menuui.unlock_leaves_too_few("간장계란밥 비법", 10));
    answer(false);
    give(eggRiceChips, 100 - chips());
    tap(slot(3, "Image_bg"));
    EXPECT_THAT(dialogs.back(), HasSubstr("10"));
    answer(true);
    EXPECT_EQ(chips(), 90);
    EXPECT_TRUE(shows(slot(2, "Node_open")) && shows(slot(3, "Node_locked")));

    // The tutorial saves the dish in slot 2, which is open by now. The popup is gone before the answer.
    popup->CheckGuideSaveMenu();
    popup->removeFromParent();
    settle();
    EXPECT_EQ(chips(), 89);
    EXPECT_TRUE(MenuData->findFood(eggRice, 2));
}

TEST_F(Kitchen, TheStockIsSortedByQualityOrByTimeLeft) {
    stockUp({{sugar + 1, 9000}, {salt + 2, 400'000}, {salt + 4, -1}, {rice + 4, -1}});
    openKitchen();
    tap("Button_zuolstock");
    const auto name = [](int id) { return ConfigData->st_menu_material.find(id)->name; };
    const auto firstThree = [this] {
        auto names = texts("ScrollView_7/Text_name_M");
        names.resize(3);
        return names;
    };
    EXPECT_THAT(firstThree(), ElementsAre(name(salt + 4), name(salt + 2), name(sugar + 1)));
    tap("Button_paixu1");
    tap("Button_have");
    EXPECT_THAT(firstThree(), ElementsAre(name(sugar + 1), name(salt + 2), name(850081)));
}

struct KitchenInJapan : Kitchen {
    KitchenInJapan() : Kitchen({.edition = Country::Japan}) {}
};

TEST_F(KitchenInJapan, TheDishOnSaleIsReplacedAfterTwoQuestionsUnderATypedName) {
    wire::CAddMainMenu sell;
    sell.mutable_main_menu()->set_menu_id(eggRice);
    sell.mutable_main_menu()->set_gird_id(1);
    NetEngine->sendMessage(sell);
    settle();
    Ways::recipeBook(eggRice);
    tap(within(rowWith("ScrollView_bag", "간장계란밥"), "Button_produce"));
    cook();
    tap("Button_save");
    pressBack();
    tap("Button_save");

    type(slot(1, "TextField_inputname"), "가나다라마바사아자차카타");
    for (const double way : {-600, 600}) {  // the typed name stays while its card is out of view
        drag("ScrollView_1", {way, 0});
        pass(2);
    }
    EXPECT_FALSE(shows(slot(1, "Text_foodname")));
    for (const bool sure : {false, true}) {
        tap(slot(1, "Button_onsale"));
        answer(true);
        answer(sure);
        EXPECT_EQ(sent<wire::CDevelopmentMenu>().size(), sure ? 1u : 0u);
    }
    EXPECT_EQ(MenuData->findFood(eggRice, 1)->name, "가나다라마바사아자차");
}

// ---- the market ----

TEST_F(Kitchen, BoughtTimeComesOnTopAndWhatIsOwnedForEverIsNotSold) {
    stockUp({{rice + 1, 10 * 86400}, {egg + 1, -1}});
    tap("Button_market");
    tap(shelf(findOnShelves([](const ShopRow& row) { return row.item_id == rice + 1; }), "Image_icon"));
    answer(true);
    EXPECT_GT(MenuData->getMaterialUseLimitTime(rice + 1), 12 * day);

    tap(shelf(findOnShelves([](const ShopRow& row) { return row.item_id == egg + 1; }), "Image_icon"));
    EXPECT_THAT(toasts, Contains(Language->marketui.exists_material));
}

TEST_F(Kitchen, WhoCannotPayIsLedToTheGiftShop) {
    std::vector<int> tabs;
    const Offer spy(Ways::giftShop, [&](int tab) { tabs.push_back(tab); });
    tap("Button_market");
    const int place = findOnShelves([](const ShopRow& row) {
        return row.price_type == PROP_FRIEND_POINT && row.price > PropData->getPropNums(PROP_FRIEND_POINT);
    });
    tap(shelf(place, "Image_icon"));
    answer(true);
    EXPECT_THAT(tabs, ElementsAre(LB_FRIEND));
    EXPECT_THAT(sent<wire::CShopping>(), testing::IsEmpty());
}

struct MarketAtNight : Kitchen {
    MarketAtNight() : Kitchen({.time = at({2024, 5, 15, 2})}) {}
};

TEST_F(MarketAtNight, NewGoodsComeAtFourAndAnOpenQuestionDoesNotBuyThem) {
    tap("Button_market");
    const int place = findOnShelves([](const ShopRow& row) { return row.price_type == PROP_GOLD_ID; });
    const auto before = texts("Text_name_M");
    const std::string asked = text(shelf(place, "Text_name_M"));
    tap(shelf(place, "Image_icon"));
    jumpTo({2024, 5, 15, 4, 1});
    settle();
    pass(1);
    EXPECT_NE(texts("Text_name_M"), before);
    const bool same = text(shelf(place, "Text_name_M")) == asked;
    answer(true);
    EXPECT_EQ(sent<wire::CShopping>().size(), same ? 1u : 0u);
}

}  // namespace
