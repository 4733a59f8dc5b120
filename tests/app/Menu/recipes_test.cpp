#include <cmath>

#include "ClientTest.h"
#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/Menu/MenuDetailLayer.h"
#include "app/Menu/MenuGetLayer.h"
#include "app/Menu/MenuLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RecipeEvents.h"
#include "app/events/StaffEvents.h"
#include "app/public/FastSkipHelper.h"
#include "app/texts/RecipeTexts.h"
#include "engine/files/Files.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "reward.pb.h"
#include "rules/formulas/Pets.h"
#include "server/rewards.h"
#include "server/save.pb.h"

using namespace engine;

namespace {

constexpr int hotpot = 20001, eggRice = 20002;

struct RecipesTest : ClientTest {
    explicit RecipesTest(Country country = Country::Korea) : ClientTest(country) {
        useGameFiles();
        Language.load();
        ConfigData->init();
        MenuData->init();
        logIn();
    }
    ~RecipesTest() override {
        loop.clear();
        files = Files();
    }

    static wire::UnlockMenuData recipe(int menu_id, int level = 1, int slots = 1) {
        wire::UnlockMenuData recipe;
        recipe.set_menu_id(menu_id);
        recipe.set_level(level);
        recipe.set_unlock_num(slots);
        *recipe.add_food_datas() = dish(menu_id, 1, ConfigData->st_menu.find(menu_id)->a_score);
        return recipe;
    }
    static wire::FoodData dish(int menu_id, int slot, int score) {
        wire::FoodData dish;
        dish.set_menu_id(menu_id);
        dish.set_gird_id(slot);
        dish.set_score(score);
        return dish;
    }
    void own(const wire::UnlockMenuData& recipe) {
        wire::SUnlockMenu reply;
        *reply.mutable_menu_data() = recipe;
        receive(reply);
    }
    static void hold(int item, int number) {
        wire::PropItemData prop;
        prop.set_prop_id(item);
        prop.set_num(number);
        PropData->addProp(prop);
    }
    static wire::MainMenu onSale(int menu_id, int slot, int price = 0) {
        wire::MainMenu entry;
        entry.set_menu_id(menu_id);
        entry.set_gird_id(slot);
        entry.set_sale_gold(price);
        return entry;
    }
};

struct RecipesInJapan : RecipesTest {
    RecipesInJapan() : RecipesTest(Country::Japan) {}
};

TEST_F(RecipesInJapan, WhatTheServerSaysReachesStateScreensAndPlatform) {
    watch(QvEvent::updateMenuCallBack);
    watch(QvEvent::produceMenuGridCallBack);
    watch(QvEvent::updateMenuGirdCallBack);
    watch(QvEvent::updateMenuDetailLvelGird);
    watch(QvEvent::updateMenuLvel);
    const auto heard = [this] { return std::exchange(events, {}); };
    using Names = std::vector<std::string>;

    wire::SGetAllMenu all;
    *all.add_menu_datas() = recipe(eggRice);
    receive(all);
    EXPECT_TRUE(MenuData->isUnlockMenuPass(eggRice));
    EXPECT_TRUE(MenuData->newUnlockMenuData.empty()) << "it came with the login";

    own(recipe(hotpot));
    EXPECT_THAT(MenuData->newUnlockMenuData, testing::ElementsAre(hotpot));
    EXPECT_EQ(heard(), Names{"Menu.updateMenuCallBack"});
    EXPECT_EQ(reported(132)["recipeid"], "20001");

    wire::SUnlockMenu refused;
    refused.set_ret(wire::PROP_NOT_ENOUGH);
    *refused.mutable_menu_data() = recipe(20003);
    receive(refused);
    EXPECT_FALSE(MenuData->isUnlockMenuPass(20003));
    EXPECT_EQ(heard(), Names{});

    wire::SUnlockGird opened;
    *opened.mutable_menu_data() = recipe(hotpot, 1, 2);
    opened.mutable_menu_data()->clear_food_datas();
    receive(opened);
    EXPECT_TRUE(MenuData->isExistGrid(hotpot, 2) && !MenuData->isExistGrid(hotpot, 3));
    EXPECT_TRUE(MenuData->findFood(hotpot, 1)) << "dishes that are not sent stay";
    EXPECT_EQ(heard(), (Names{"Menu.produceMenuGridCallBack", "Menu.updateMenuGirdCallBack"}));

    wire::SChangeMenuLevel risen;
    *risen.mutable_menu_datas() = recipe(hotpot, 7, 2);
    receive(risen);
    EXPECT_EQ(MenuData->getMenuLevelScore(hotpot), 6);
    EXPECT_EQ(heard(), (Names{"Menu.updateMenuDetailLvelGird", "Menu.updateMenuLvel"}));
    EXPECT_EQ(reported(135)["recipelevel"], "7");

    wire::SChangeMenuExp gained;
    gained.set_menu_id(20009);  // not owned
    gained.set_exp(3);
    receive(gained);
    EXPECT_FALSE(MenuData->isUnlockMenuPass(20009));
}

TEST_F(RecipesInJapan, ARecipeIsOnTheMenuWithOneDish) {
    watch(QvEvent::updatePetManageScrollView);
    wire::SGetAllMainMenu all;
    *all.add_main_menus() = onSale(eggRice, 1, 50);
    *all.add_main_menus() = onSale(hotpot, 1, 180);
    receive(all);

    wire::SAddMainMenu added;
    *added.mutable_main_menu() = onSale(hotpot, 2, 430);
    *added.mutable_del_menu() = onSale(0, 0);
    receive(added);
    EXPECT_TRUE(MenuData->isMainMenuGridId(hotpot, 2) && !MenuData->isMainMenuGridId(hotpot, 1));
    EXPECT_EQ(MenuData->mainMenuData.size(), 2u);
    EXPECT_EQ(reported(122)["price"] + " at level " + reported(122)["recipelevel"], "430 at level 1");

    *added.mutable_main_menu() = onSale(20003, 1, 9);
    *added.mutable_del_menu() = onSale(eggRice, 1);
    receive(added);
    EXPECT_FALSE(MenuData->mainMenuData.contains(eggRice));

    wire::SDelMainMenu removed;
    *removed.add_main_menu() = onSale(hotpot, 1);  // another dish of this recipe is on sale
    *removed.add_main_menu() = onSale(20003, 1);
    receive(removed);
    EXPECT_EQ(MenuData->mainMenuData.size(), 1u);

    EXPECT_TRUE(events.empty()) << "the management window is closed";
    PetManagerData->UpdataTip = 2;
    wire::SSetMainMenuSale price;
    price.set_ret(wire::BAD_REQUEST);
    *price.mutable_main_menu() = onSale(hotpot, 2, 1);
    receive(price);
    EXPECT_EQ(MenuData->mainMenuData.at(hotpot).sale_gold, 430);
    EXPECT_EQ(events.size(), 1u) << "the old price shows again";
}

TEST_F(RecipesTest, DishesAreGradedPricedAndCosted) {
    const std::tuple<int, int, int> scores[] = {{924, 2, 72}, {925, 3, 180}, {1025, 4, 430}, {-100'000, 0, 0}};
    for (const auto& [score, grade, price] : scores) {
        EXPECT_EQ(MenuData->getMenuScorePassScore(hotpot, score), grade) << score;
        EXPECT_EQ(MenuData->getMenuPrice(hotpot, grade), price) << score;
    }

    wire::UnlockMenuData sent = recipe(hotpot, 6, 3);
    wire::FoodData named = dish(hotpot, 2, 1025);
    auto& mushrooms = *named.add_materials();  // the number is ignored, as the recipe itself has it
    mushrooms.set_material_id(800281);
    mushrooms.set_num(99);
    *sent.add_food_datas() = named;
    named.set_gird_id(3);
    named.set_name("산사태");
    *sent.add_food_datas() = named;
    own(sent);
    const auto& dishes = MenuData->findMenu(hotpot)->food_datas;
    EXPECT_EQ(dishes.at(2).materials.front().number, 5);
    EXPECT_EQ(MenuData->getFoodName(dishes.at(1)), "버섯전골");
    EXPECT_EQ(MenuData->getFoodName(dishes.at(2)), Language->menuui.text_grid("버섯전골", 2));
    EXPECT_EQ(MenuData->getFoodName(dishes.at(3)), "산사태");

    const auto& plain = dishes.at(1).materials;
    ASSERT_EQ(plain.size(), 2u) << "a plain dish is made of what the recipe asks for";
    const auto costOf = [](int id) { return ConfigData->st_menu_material.find(id)->cost; };
    const int full = costOf(800281) * 5 + costOf(800021) * 2;
    EXPECT_EQ(MenuData->getMaterialCost(plain), full);
    NoteRow thrift{};
    thrift.effect1 = effects::CHEAPER_MATERIAL;
    thrift.effect2 = 800021;
    PetManagerData->PetTeam_Talent_Effect = {&thrift, &thrift};
    EXPECT_EQ(MenuData->getMaterialCost(plain), full - 4);

    EXPECT_EQ(MenuData->getSaveMenuLv(hotpot), (recipes::Progress{6, 1}));
    EXPECT_EQ(MenuData->getSaveMenuLv(eggRice), (recipes::Progress{1, 0})) << "not owned";
}

TEST_F(RecipesTest, MaterialsKeepForATime) {
    const auto stock = [this](int id, std::int64_t seconds, std::int64_t age) {
        wire::SAddMaterial push;
        push.mutable_material_data()->set_material_id(id);
        push.mutable_material_data()->set_num(static_cast<int>(seconds));
        push.mutable_material_data()->set_time(ServerTime->getTime() - age);
        receive(push);
    };
    constexpr int plain = 800021, better = 800022, halfDay = 12 * 3600;
    stock(better, -1, 0);
    stock(plain, -1, 0);
    EXPECT_TRUE(MenuData->isUseLimitMaterialTwelve(better));
    stock(better, halfDay + 100, 100);
    EXPECT_EQ(MenuData->getMaterialUseLimitTime(better), halfDay);
    EXPECT_TRUE(MenuData->isUseLimitMaterialTwelve(better));
    EXPECT_FALSE(MenuData->isUseLimitMaterialTwelve(better, halfDay + 1));
    stock(better, 100, 101);
    EXPECT_EQ(MenuData->getMaterialUseLimitTime(better), 0);
    EXPECT_EQ(MenuData->foreverMaterialData.size(), 1u) << "friends get none of quality 1";
    EXPECT_TRUE(MenuData->foreverMaterialData.contains(better));
}

TEST_F(RecipesTest, OwnedRecipesComeFirstAndNewOnesCanBeLearned) {
    own(recipe(eggRice));
    auto rows = MenuData->getMenuDataForType(1);
    MenuData->menuTypeDataSort(rows);
    EXPECT_EQ(rows[0]->menu_id, eggRice);
    EXPECT_TRUE(std::is_sorted(rows.begin() + 1, rows.end(),
                               [](const auto* a, const auto* b) { return a->menu_id < b->menu_id; }));
    EXPECT_TRUE(MenuData->getMenuDataForType(99).empty());

    const MenuRow& row = *ConfigData->st_menu.find(hotpot);
    hold(row.menu_chip_id, row.menu_chip_num - 1);
    EXPECT_FALSE(MenuData->checkRedPoint());
    hold(row.menu_chip_id, row.menu_chip_num);
    EXPECT_TRUE(MenuData->checkRedPoint() && MenuData->checkRedPoint(hotpot) && MenuData->checkRedPoint({}, 1));
    EXPECT_FALSE(MenuData->checkRedPoint(eggRice) || MenuData->checkRedPoint({}, 2));
    own(recipe(hotpot));
    EXPECT_FALSE(MenuData->checkRedPoint());
}

// ---- the screens ----

struct RecipeScreens : RecipesTest {
    RecipeScreens() {
        auto scene = make<Node>();
        scene->setSize(loop.screenSize());
        loop.enterScene(scene);
    }

    void swipe(double way) {
        dragAt({600, 40}, {600 + way, 40});
        pass(1);
    }
    Node* card(const LayoutMap& book, const std::string& name) {
        for (const auto& card : book["ScrollView_bag"].children()) {
            if (card->isVisible() && QVutil->createMap(*card).text("Text_name").text() == name) return card.get();
        }
        return nullptr;
    }
};

TEST_F(RecipeScreens, ARecipeIsLearnedFromTheBook) {
    own(recipe(eggRice));
    const MenuRow& row = *ConfigData->st_menu.find(hotpot);
    hold(row.menu_chip_id, row.menu_chip_num - 1);
    FastSkipHelper->skipView(FastSkipHelperModule::UI_ID_Menu);
    const Weak<Node> screen = loop.scene()->children().back().get();
    const LayoutMap book = QVutil->createMap(*screen);
    pass(1);
    EXPECT_EQ(card(book, "간장계란밥"), book["ScrollView_bag"].children().front().get()) << "owned ones come first";
    const LayoutMap locked = QVutil->createMap(*card(book, row.menu_name));
    EXPECT_TRUE(locked["Image_unlockbar"].isShown() && !locked["Button_produce"].isShown());
    EXPECT_EQ(locked.text("Text_jindu1_M").text(), std::to_string(row.menu_chip_num - 1));

    tap(locked["Button_unlock"]);
    EXPECT_EQ(toasts, std::vector{Language->menuui.not_enought_chip});
    hold(row.menu_chip_id, row.menu_chip_num);
    tap(locked["Button_unlock"]);
    ASSERT_EQ(dialogs.size(), 1u);
    dialogs[0].callback(true);
    step();
    ASSERT_EQ(sent<wire::CUnlockMenu>().size(), 1u);

    own(recipe(hotpot));
    EXPECT_TRUE(locked["Button_produce"].isShown() && !locked["Image_unlockbar"].isShown());
    const Weak<Node> reveal = book.root->children().back().get();
    ASSERT_TRUE(dynamic_cast<MenuGetLayer*>(reveal.get()));
    tapAt(middleOf(*reveal));
    EXPECT_TRUE(reveal) << "the flash cannot be tapped away";
    pass(1);
    tap(*reveal);
    step();
    EXPECT_FALSE(reveal);

    wire::SChangeMenuExp fed;
    fed.set_menu_id(hotpot);
    fed.set_exp(1);
    receive(fed);
    EXPECT_GT(locked.get<LoadingBar>("LoadingBar_lvl").percent(), 0) << "chips that bring no new level";

    watch(QvEvent::UpdateMianSceneRedPoint);
    const Vec2 cross = middleOf(book["Button_guanbi"]);
    tapAt(cross);
    tapAt(cross);
    pass(1);
    EXPECT_EQ(events.size(), 1u);
    EXPECT_FALSE(screen && screen->isRunning());
}

TEST_F(RecipeScreens, OfTwoRecipesLearnedBeforeTheAnswerEachIsShown) {
    const int wanted[] = {hotpot, eggRice};
    for (const int menu_id : wanted) hold(ConfigData->st_menu.at(menu_id).menu_chip_id, 999);
    FastSkipHelper->skipView(FastSkipHelperModule::UI_ID_Menu);
    const LayoutMap book = QVutil->createMap(*loop.scene()->children().back());
    pass(1);
    for (const int menu_id : wanted) {
        tap(*card(book, ConfigData->st_menu.at(menu_id).menu_name)->descendant("Button_unlock"));
        dialogs.back().callback(true);
        step();
    }
    for (const int menu_id : wanted) {
        own(recipe(menu_id));
        EXPECT_TRUE(dynamic_cast<MenuGetLayer*>(book.root->children().back().get())) << menu_id;
        EXPECT_TRUE(card(book, ConfigData->st_menu.at(menu_id).menu_name)->descendant("Button_produce")->isShown());
        book.root->children().back()->removeFromParent();
    }
}

TEST_F(RecipeScreens, AHeldFingerShowsTheLevelThatItsChipsWillBringAndATapWaits) {
    RoleData->player_info.ct_level = 8;
    own(recipe(hotpot, 5));
    const int chip = ConfigData->st_menu.find(hotpot)->menu_chip_id;
    hold(chip, 10);
    const LayoutMap detail = QVutil->createMap(*ScreenLayer::open<MenuDetailLayer>(hotpot, std::vector{hotpot}));
    pass(1);
    tap(detail["Button_plus"]);
    const LayoutMap panel = QVutil->createMap(detail["FileNode_chipexp"]);
    ASSERT_TRUE(panel["Image_icon"].isShown());
    const auto rest = [&](double seconds) {
        loop.dispatcher.fingerDown(0, middleOf(panel["Image_icon"]));
        for (int i = 0; i < std::lround(seconds / 0.05); ++i) step(0.05);
    };

    rest(1.05);
    EXPECT_EQ(detail.text("Text_menulvl_M").text(), "Lv.8");
    EXPECT_EQ(panel.text("Text_num").text(), "5");
    loop.dispatcher.fingerUp(0);
    ASSERT_EQ(sent<wire::CUseChipByLevel>().size(), 1u);
    EXPECT_EQ(sent<wire::CUseChipByLevel>()[0].num(), 5);

    rest(1.05);
    loop.dispatcher.fingerMoved(0, {20, 20});
    loop.dispatcher.fingerUp(0);
    pass(1);
    EXPECT_EQ(sent<wire::CUseChipByLevel>().size(), 1u) << "the player thought better of it";
    EXPECT_EQ(detail.text("Text_menulvl_M").text() + " " + panel.text("Text_num").text(), "Lv.5 10");

    server.silent = true;
    rest(1.05);
    loop.dispatcher.fingerUp(0);
    const auto reach = [&](int level) {
        wire::SChangeMenuLevel news;
        *news.mutable_menu_datas() = recipe(hotpot, level);
        receive(news);
        receive(wire::SUseChipByLevel());
        return detail["ArmatureNode_2"].isVisible();
    };
    EXPECT_FALSE(reach(8)) << "it has been shown";
    tap(panel["Image_icon"]);
    EXPECT_EQ(detail.text("Text_menulvl_M").text() + " " + panel.text("Text_num").text(), "Lv.8 9");
    EXPECT_TRUE(reach(9));
}

TEST_F(RecipeScreens, ChipsThatAreCountedOffWhileThePageTurnsAreFedToNobody) {
    RoleData->player_info.ct_level = 8;
    for (const int menu_id : {hotpot, eggRice}) {
        own(recipe(menu_id, 5));
        hold(ConfigData->st_menu.at(menu_id).menu_chip_id, 10);
    }
    const LayoutMap detail =
        QVutil->createMap(*ScreenLayer::open<MenuDetailLayer>(hotpot, std::vector{hotpot, eggRice}));
    pass(1);
    tap(detail["Button_plus"]);
    const auto rest = [&] {
        for (int i = 0; i < 20; ++i) step(0.05);
    };
    loop.dispatcher.fingerDown(0, {600, 40});
    loop.dispatcher.fingerMoved(0, {499, 40});
    loop.dispatcher.fingerDown(1, middleOf("FileNode_chipexp/Image_icon"));
    rest();
    EXPECT_NE(detail.text("Text_menulvl_M").text(), "Lv.5");
    loop.dispatcher.fingerUp(0);
    rest();
    loop.dispatcher.fingerUp(1);
    EXPECT_EQ(detail.text("Text_foodname_M").text() + detail.text("Text_menulvl_M").text(), "간장계란밥Lv.5");
    EXPECT_TRUE(sent<wire::CUseChipByLevel>().empty());
}

TEST_F(RecipeScreens, DishesAreChosenBySlotAndRecipesBySwipe) {
    auto owned = recipe(hotpot, 1, 3);
    *owned.add_food_datas() = dish(hotpot, 2, 1025);
    own(owned);
    own(recipe(eggRice));
    const LayoutMap detail =
        QVutil->createMap(*ScreenLayer::open<MenuDetailLayer>(hotpot, std::vector{hotpot, eggRice}));
    pass(1);
    EXPECT_EQ(detail.text("Text_price_num").text(), "180");
    tap(detail["CheckBox_caigezi2"]);
    EXPECT_EQ(detail.text("Text_price_num").text(), "430");
    tap(detail["CheckBox_caigezi3"]);
    EXPECT_EQ(toasts, std::vector{Language->menuui.not_menu_grid});
    EXPECT_TRUE(detail.get<CheckBox>("CheckBox_caigezi2").isSelected()) << "there is no dish to show yet";

    const MenuRow& row = *ConfigData->st_menu.find(hotpot);
    hold(row.menu_chip_id, recipes::chipsForSlot(row, 4));
    for (const char* slot : {"CheckBox_caigezi4", "CheckBox_caigezi5"}) tap(*detail[slot].child("Image_lock"));
    ASSERT_EQ(dialogs.size(), 2u);
    EXPECT_EQ(dialogs[0].msg, dialogs[1].msg) << "the fourth opens first, and has its price";
    hold(row.menu_chip_id, recipes::chipsForSlot(row, 4) - 1);
    tap(*detail["CheckBox_caigezi4"].child("Image_lock"));
    EXPECT_EQ(toasts.back(), Language->menuui.not_enought_chip);

    const auto shown = [&] { return detail.text("Text_foodname_M").text(); };
    swipe(-100);
    EXPECT_EQ(shown(), "버섯전골");
    swipe(-101);
    EXPECT_EQ(shown(), "간장계란밥");
    swipe(-300);
    EXPECT_EQ(toasts.back(), Language->menuui.not_last);
    EXPECT_EQ(shown(), "간장계란밥");
}

TEST_F(RecipeScreens, ACardShowsAMaterialOnce) {
    auto owned = recipe(hotpot);
    for (const int number : {2, 5}) {
        auto& material = *owned.mutable_food_datas(0)->add_materials();
        material.set_material_id(800282);
        material.set_num(number);
    }
    own(owned);
    const auto picker = ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = hotpot});
    pass(1);
    const LayoutMap card = QVutil->createMap(*picker->checkGuide(hotpot, 1)->parent());
    EXPECT_EQ(QVutil->createMap(card["FileNode_1"]).text("Text_num_M").text(), "X2");
    EXPECT_FALSE(card["FileNode_2"].isVisible());
}

TEST_F(RecipeScreens, DishesGoOnTheMenuWhileTheirMaterialsAreGood) {
    RoleData->player_info.ct_level = 1;
    auto owned = recipe(hotpot, 1, 2);
    *owned.add_food_datas() = dish(hotpot, 2, 1025);
    own(owned);
    own(recipe(eggRice));
    wire::SGetAllMainMenu menu;
    *menu.add_main_menus() = onSale(eggRice, 1, 50);
    receive(menu);
    const auto picker = ScreenLayer::open<MenuLayer>(
        MenuLayer::Purpose{.menu_id = hotpot, .change_menu = MenuData->mainMenuData.at(eggRice)});
    pass(1);
    ASSERT_TRUE(picker->checkGuide(hotpot, 2));
    tap(*picker->checkGuide(hotpot, 2));
    EXPECT_EQ(toasts.size(), 1u) << "there are no mushrooms";

    for (const int material : {800281, 800021, 800031, 800201}) {
        wire::SAddMaterial stock;
        stock.mutable_material_data()->set_material_id(material);
        stock.mutable_material_data()->set_num(-1);
        receive(stock);
    }
    tap(*picker->checkGuide(hotpot, 2));
    ASSERT_EQ(dialogs.size(), 1u);
    dialogs[0].callback(true);
    step();
    ASSERT_EQ(sent<wire::CAddMainMenu>().size(), 1u);
    const wire::CAddMainMenu request = sent<wire::CAddMainMenu>()[0];
    EXPECT_EQ(request.main_menu().sale_gold(), 430);
    EXPECT_EQ(request.del_menu().menu_id(), eggRice);

    wire::SAddMainMenu done;
    *done.mutable_main_menu() = request.main_menu();
    *done.mutable_del_menu() = request.del_menu();
    receive(done);
    EXPECT_FALSE(picker->checkGuide(hotpot, 2)->isVisible()) << "now it can be taken off";
    EXPECT_TRUE(picker->checkGuide(hotpot, 1)->isVisible());

    const LayoutMap list = QVutil->createMap(*picker);
    tap(CellList::of(list["ScrollView_list"]).cellAt(1)["CheckBox_cailiao1"]);
    tap(*picker->checkGuide(eggRice, 1));
    dialogs.at(1).callback(true);
    step();
    EXPECT_FALSE(sent<wire::CAddMainMenu>().at(1).has_del_menu()) << "there is another place";

    wire::SGetAllMainMenu full;
    *full.add_main_menus() = request.main_menu();
    for (int other = 20010; full.main_menus_size() < ConfigData->st_res_lv.at(1).menu_max; ++other)
        *full.add_main_menus() = onSale(other, 1, 50);
    receive(full);
    tap(*picker->checkGuide(eggRice, 1));
    const auto name = [](int menu_id, int slot) { return MenuData->getFoodName(*MenuData->findFood(menu_id, slot)); };
    EXPECT_EQ(dialogs.at(2).msg, Language->menuui.sure_replace_menu_name(name(eggRice, 1), name(hotpot, 2)));
    dialogs.at(2).callback(true);
    step();
    EXPECT_EQ(sent<wire::CAddMainMenu>().at(2).del_menu().menu_id(), hotpot) << "in the same place";
}

TEST_F(Played, ADishOfTheFirstRecipeGoesOnTheMenu) {
    const FoodData* dish = MenuData->findFood(eggRice, 1);
    ASSERT_TRUE(dish);
    EXPECT_TRUE(MenuData->findOverdue(*dish).empty()) << "a new player has the plain materials";

    wire::CAddMainMenu request;
    request.mutable_main_menu()->set_menu_id(eggRice);
    request.mutable_main_menu()->set_gird_id(1);
    request.mutable_main_menu()->set_sale_gold(50);
    NetEngine->sendMessage(request);
    settle();
    ASSERT_TRUE(MenuData->isMainMenuGridId(eggRice, 1));
    EXPECT_EQ(MenuData->mainMenuData.at(eggRice).sale_gold, 50);

    wire::CUseChipByLevel feed;  // without a chip
    feed.set_menu_id(eggRice);
    feed.set_num(1);
    NetEngine->sendMessage(feed);
    settle();
    EXPECT_THAT(dialogs, testing::SizeIs(1));
    EXPECT_EQ(MenuData->findMenu(eggRice)->level, 1);
}

TEST_F(Played, WhoeverLosesADishThatCannotComeBackIsToldBefore) {
    constexpr int finerEggs = 800202;  // of which there are none left
    editRecord([](save::Player& player) {
        wire::UnlockMenuData& recipe = *player.mutable_recipes(0);
        recipe.set_unlock_num(2);
        *recipe.add_food_datas() = recipe.food_datas(0);
        recipe.mutable_food_datas(1)->set_gird_id(2);
        recipe.mutable_food_datas(0)->add_materials()->set_material_id(finerEggs);
        wire::MainMenu& entry = *player.add_menu();
        entry.set_menu_id(eggRice);
        entry.set_gird_id(1);
    });
    const auto& texts = Language->menuui;
    const std::string first = MenuData->getFoodName(*MenuData->findFood(eggRice, 1)),
                      second = MenuData->getFoodName(*MenuData->findFood(eggRice, 2)),
                      warning = "\n" + texts.stays_off_menu;
    ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = eggRice});
    dialogs.clear();
    for (const char* button : {"Button_onsale", "Button_offsale"}) {
        tap(button);
        tap("Button_NO");
        waitUntilGone("Button_NO");
    }
    EXPECT_THAT(dialogs, testing::ElementsAre(texts.sure_replace_menu_name(second, first) + warning,
                                              texts.sure_down_menu_nam(first) + warning));
}

TEST_F(Played, TheBooksDotGoesOutWhenTheRecipeComesAsAGift) {
    const MenuRow& wanted = *std::ranges::find_if(
        ConfigData->st_menu, [](const MenuRow& row) { return !MenuData->isUnlockMenuPass(row.menu_id); });
    give(wanted.menu_chip_id, wanted.menu_chip_num);
    settle();
    EXPECT_TRUE(shows("Image_menu_tip"));
    server.happen(playerId(), [&](Visit& visit) { grant(visit, RW_MENU, wanted.menu_id, 1); });
    settle();
    EXPECT_FALSE(shows("Image_menu_tip"));
}

}  // namespace
