// The management window, played against the real server.
#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PropData.h"
#include "app/Define.h"
#include "app/Menu/MenuStateView.h"
#include "app/PetManage/CustomerCell.h"
#include "app/PetManage/ManageTalkLayer.h"
#include "app/PetManage/PetChooseLayer.h"
#include "app/PetManage/PetManageLayer.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Ways.h"
#include "app/events/StaffEvents.h"
#include "app/net/NetEngine.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/PetTexts.h"
#include "app/texts/StaffTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "pet.pb.h"
#include "reward.pb.h"
#include "rules/formulas/Pets.h"
#include "server/guests_save.pb.h"
#include "server/visit.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int bori = 6001, gamja = 6005, yuja = 6007, spare = 6003;
constexpr int eggRice = 20002, stew = 20005;
constexpr int waiter = 3;
constexpr int cheapPotatoes = 19;  // a note of the chef
constexpr Color red{255, 0, 0};

void offer(save::Player& player, int menu_id, int price) {
    auto& dish = *player.add_menu();
    dish.set_menu_id(menu_id);
    dish.set_gird_id(1);
    dish.set_sale_gold(price);
}

// Three pets at work, a free place, and a pet for it. Without dishes, no guests come to disturb the test.
void withStaff(save::Player& player) {
    for (int slot = 0; slot < 3; ++slot) {
        player.mutable_staff(slot)->set_pet_id(player.pets(slot).pet_id());
        player.mutable_pets(slot)->set_state(1);
    }
    auto& idle = *player.add_pets() = player.pets(2);
    idle.set_pet_id(spare);
    idle.set_state(0);
    auto& place = *player.add_staff();
    place.set_gird_id(4);
    place.set_job(waiter);
}

struct Managing : Played {
    using Played::Played;

    static const std::string& nameOf(int pet_id) { return ConfigData->st_pet.find(pet_id)->pet_name; }
    static const std::string& dishOf(int menu_id) { return ConfigData->st_menu.find(menu_id)->menu_name; }
    template <class Screen>
    static Screen& screen() {
        for (const auto& child : Loop::current()->scene()->children())
            if (auto* found = dynamic_cast<Screen*>(child.get())) return *found;
        throw std::runtime_error("the screen is not open");
    }

    void open(const char* tab = nullptr) {
        tap("Button_operate");
        settle();
        if (tab) tap(tab);
    }
    void closeWindow() {
        settle();
        tap("Button_closeSign");
        EXPECT_EQ(PetManagerData->UpdataTip, 0);
    }
    Target ofPet(int pet_id, const char* widget) { return within(rowWith("ScrollView_1", nameOf(pet_id)), widget); }
    Target ofDish(int menu_id, const char* widget) { return within(rowWith("ScrollView_1", dishOf(menu_id)), widget); }
    void choose(int pet_id) { tap(within(rowWith("ScrollView_pet", nameOf(pet_id)), "Image_kuang1")); }
    void appoint(int pet_id) {
        tap("Button_Add");
        choose(pet_id);
        tap("Button_YES");
        settle();
    }
    void replace(int pet_id, int successor) {
        tap(ofPet(pet_id, "Image_head"));
        choose(successor);
        tap("Button_YES");
        waitUntilGone("Button_YES");
        settle();
    }
    void expectRefusal(const std::string& why) {
        EXPECT_THAT(std::exchange(dialogs, {}), ElementsAre(why));
        tap("Button_OK");
    }
    Color colorOf(const Target& label) { return find<Label>(label).style().color; }
    int salaryOf(int pet_id) const {
        const save::Player player = record();
        return std::ranges::find(player.pets(), pet_id, &wire::PetData::pet_id)->cur_capacity();
    }
};

// ---- from the beginning ----

struct NewOwner : Managing {
    NewOwner()
        : Managing(
              {.player = [](save::Player& player) { player.mutable_pets(1)->add_notes(cheapPotatoes); }, .pace = 3}) {
        longFrame = 0.25;
    }
    void putOnMenu(int menu_id, bool further) {
        tap("Button_Add");
        pass(0.5);
        if (further) tap(within(*rowsOf("ScrollView_list").at(1), "CheckBox_cailiao1"));
        tap("Button_onsale");
        tap("Button_YES");
        settle();
        if (shows("Button_onsale") || shows("Button_offsale")) tap("Button_guanbi");
        EXPECT_TRUE(MenuData->mainMenuData.contains(menu_id));
    }
    // Runs the restaurant up to this level, and confirms whatever pops up. Returns how often a new level was
    // celebrated.
    int runUntilLevel(int level) {
        int celebrated = 0;
        for (int second = 0; second < 1200 && celebrated < level - 1; ++second) {
            pass(1);
            if (canTap("Button_OK")) {
                celebrated += shows("Image_qiqiu");
                tap("Button_OK");
            } else if (canTap("Button_sure")) {
                tap("Button_sure");
            } else if (shows("AtlasLabel_newLevel")) {
                tapAt({600, 5});
            }
        }
        return celebrated;
    }
    std::int64_t digits(const char* label) {
        std::string shown = find<DigitLabel>(label).text();
        std::erase_if(shown, [](char glyph) { return glyph < '0'; });
        return std::stoll(shown);
    }
};

TEST_F(NewOwner, StaffsTheRestaurantAndRunsItToLevelThreeWithTheAccountsRight) {
    open();
    for (const int pet_id : {bori, gamja, yuja}) appoint(pet_id);
    tap("CheckBox_menu");
    putOnMenu(eggRice, false);
    putOnMenu(stew, true);
    for (const int menu_id : {eggRice, stew}) hold(ofDish(menu_id, "Button_plus"), 2.2);
    closeWindow();

    EXPECT_EQ(runUntilLevel(3), 2);
    ASSERT_EQ(RoleData->player_info.ct_level, 3);
    open("CheckBox_finance");
    save::Finance books;
    server.happen(playerId(), [&](Visit& visit) { books = visit.saved<save::Finance>(); });
    const std::int64_t profit = books.turnover() - books.cost() - books.pay();
    EXPECT_GT(profit, 0);
    EXPECT_THAT(GuestData->BuysMenuCellData, SizeIs(record().restaurant().sale_food_num()));
    EXPECT_EQ(text("Image_geban/Text_price_num"), std::to_string(books.turnover()));
    EXPECT_EQ(text("Image_geban/Text_cost_num"), std::to_string(books.cost()));
    EXPECT_EQ(text("Image_geban/Text_salary_num"), std::to_string(books.pay()));
    EXPECT_EQ(digits("AtlasLabel_add"), profit);
    EXPECT_GT(digits("AtlasLabel_income"), books.turnover()) << "the day is not over";
    EXPECT_GT(digits("AtlasLabel_profit_plus"), profit);
    EXPECT_EQ(RoleData->player_info.gold, record().info().gold());
    tap("CheckBox_employee");
    EXPECT_TRUE(shows("Button_Add")) << "the fourth place has opened";
}

TEST_F(NewOwner, TheTutorialFindsWhatItPointsAt) {
    open();
    auto& window = screen<PetManageLayer>();
    EXPECT_EQ(window.CheckGuide(7), rowsOf("ScrollView_1").at(1));
    EXPECT_EQ(window.CheckGuide(13), nullptr) << "the menu has not been shown";
    window.employeeRow(2)->openChoosePetLayer();
    EXPECT_EQ(screen<PetChooseLayer>().CheckGuide(2), &rowWith("ScrollView_pet", nameOf(gamja)));
    tap("Button_guanbi");

    window.SetLeftGroupSelect(ManageTab::menu);
    EXPECT_EQ(window.CheckGuideForMenu(eggRice), nullptr);
    putOnMenu(eggRice, false);
    EXPECT_EQ(&window.CheckGuideForMenu(eggRice)->node(), window.CheckGuide(13));
    window.CheckGuideForMenu(eggRice)->GuideSubCallfun();
    settle();
    EXPECT_EQ(record().menu(0).sale_gold(), 220);
}

// ---- the window ----

struct Staffed : Managing {
    Staffed() : Managing({.player = withStaff}) {}
};

TEST_F(Staffed, AStartTabOpensWithTheFiguresOfTheDayOrAMomentLaterWithoutThem) {
    Ways::management(ManageTab::customers);
    EXPECT_EQ(PetManagerData->UpdataTip, 0);
    settle();
    EXPECT_EQ(PetManagerData->UpdataTip, ManageTab::customers);
    tapAt(middleOf("Image_biaoti"));
    EXPECT_TRUE(shows("CheckBox_menu")) << "a tap on the frame leaves it open";
    closeWindow();

    network.holdsReplies = true;
    Ways::management(ManageTab::finances);
    pass(1.5);
    EXPECT_EQ(PetManagerData->UpdataTip, ManageTab::finances);
    EXPECT_THAT(dialogs, ElementsAre(Language->petui.too_time_conn));
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(find<DigitLabel>("AtlasLabel_income").text(), "/0");
}

TEST_F(Staffed, PagesBelongToTheirTabAndLockedPlacesNameTheirLevel) {
    open();
    tap("Button_fanye2");
    EXPECT_EQ(text(ofPet(gamja, "FileNode_skill4/Text_word_lvl")), "40");
    tap("CheckBox_menu");
    EXPECT_TRUE(shows("Button_fanye2"));
    EXPECT_THAT(texts("Text_level"), testing::IsSupersetOf({"2", "4"}));
    tap("CheckBox_employee");
    EXPECT_TRUE(shows("Button_fanye1"));
    EXPECT_FALSE(shows("Text_pricenum"));
}

// ---- staff ----

TEST_F(Staffed, NobodyLeavesAJobThatNobodyElseDoes) {
    const auto& text = Language->petManage;
    open();
    tap(ofPet(yuja, "Image_chef"));
    expectRefusal(text.need_one_fuwu);
    tap(ofPet(gamja, "Image_waiter"));
    expectRefusal(text.need_one_cook);
    for (const auto& [pet_id, why] :
         {std::pair{bori, text.manage_not_leave}, {gamja, text.need_one_cook}, {yuja, text.need_one_fuwu}}) {
        tap(ofPet(pet_id, "Image_head"));
        tap("Button_exchange");
        expectRefusal(why);
        tap("Button_guanbi");
    }
    tap("Button_Add");
    for (const auto& [pet_id, why] :
         {std::pair{bori, text.need_one_manage}, {gamja, text.need_one_cook}, {yuja, text.need_one_fuwu}}) {
        choose(pet_id);
        expectRefusal(why);
    }
    choose(spare);
    tap("Button_NO");
    EXPECT_THAT(sent<wire::CSetPet>(), IsEmpty());
    EXPECT_THAT(sent<wire::CChangeJob>(), IsEmpty());
}

TEST_F(Staffed, TheOnlyChefBecomesManagerAndTheManagerCooks) {
    open();
    replace(bori, gamja);
    EXPECT_EQ(PetManagerData->getCashID(), gamja);
    ASSERT_THAT(PetManagerData->getCookTeam(), SizeIs(1));
    EXPECT_EQ(PetManagerData->getCookTeam().front()->pet_data->pet_id, bori);
}

TEST_F(Staffed, AnOldManagerWhomTheNewOneCannotLeadRestsWhereOthersDoTheJob) {
    editRecord([](save::Player& player) { player.mutable_pets(0)->set_level(60); });
    open();
    appoint(spare);
    dialogs.clear();
    replace(bori, gamja);
    EXPECT_EQ(dialogs.back(), Language->petui.manager_leader_not_enough) << "nobody else cooks";
    tap("Button_OK");
    replace(bori, yuja);
    EXPECT_EQ(PetManagerData->getCashID(), yuja);
    EXPECT_EQ(record().staff(2).pet_id(), 0);
}

TEST_F(Staffed, ASecondWaiterNeedsAStoveToCookAndCanBeDismissed) {
    open();
    appoint(spare);
    dialogs.clear();
    tap(ofPet(spare, "Image_chef"));
    expectRefusal(Language->adorn.not_kitchen);

    tap(ofPet(spare, "Image_head"));
    for (const char* order : {"Button_guide", "Button_rare"}) {
        tap("Button_paixu2");
        tap(order);
        EXPECT_EQ(texts("Text_petname").front(), nameOf(spare));
    }
    tap("Button_exchange");
    settle();
    EXPECT_EQ(record().staff(3).pet_id(), 0);
    EXPECT_FALSE(showsText(nameOf(spare)));
}

TEST_F(Staffed, ASalaryGoesFasterWhileHeldAndIsSentOnce) {
    open();
    tap(ofPet(gamja, "Button_minus"));
    settle();
    EXPECT_EQ(salaryOf(gamja), 11);
    EXPECT_EQ(colorOf(ofPet(gamja, "Text_pricenum")), red);
    tap("Image_suggest");
    settle();
    EXPECT_EQ(salaryOf(gamja), 12);
    EXPECT_NE(colorOf(ofPet(gamja, "Text_pricenum")), red);

    hold(ofPet(gamja, "Button_plus"), 4, [] { QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView); });
    settle();
    EXPECT_EQ(salaryOf(gamja), 99);
    tap(ofPet(gamja, "Button_plus"));
    EXPECT_THAT(sent<wire::CSetPetCapacity>(), SizeIs(3));

    tap(ofPet(gamja, "Text_foodname_M"));
    EXPECT_FALSE(shows("Image_suggest") || shows("Button_guanbi")) << "the first tap only puts the bubble away";
}

TEST_F(Staffed, QuickTapsAllCountThoughNoAnswerHasComeYet) {
    give(ITEM_DOG_LOYALTY, 9);
    editRecord([](save::Player& player) { player.mutable_pets(1)->set_fidelity(1); });
    open();
    network.holdsReplies = true;
    tapQuickly(ofPet(gamja, "Button_plus"), 10);
    QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);  // as after a sale
    tapQuickly(ofPet(gamja, "Button_plus"), 2);
    EXPECT_EQ(text(ofPet(gamja, "Text_pricenum")), "24");
    EXPECT_THAT(sent<wire::CSetPetCapacity>(), SizeIs(12));
    tap(ofPet(gamja, "Button_loyaltyplus"));
    tapQuickly("Image_icon", 3);
    EXPECT_EQ(toasts.back(), Language->petui.fidelity_Max) << "the third is not needed";
    EXPECT_EQ(text("Image_bg/Text_num") + " " + text(ofPet(gamja, "Text_loyalty")), "9 1")
        << "until the server answers";
    tapAt({600, 5});
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(salaryOf(gamja), 24);
    EXPECT_EQ(text(ofPet(gamja, "Text_pricenum")) + " " + text(ofPet(gamja, "Text_loyalty")), "24 100");
    EXPECT_EQ(PropData->getPropNums(ITEM_DOG_LOYALTY), 7);
}

TEST_F(Staffed, ASwipeThatBeganOnPlusChangesNoSalary) {
    open();
    drag(ofPet(gamja, "Button_plus"), {0, 120});
    EXPECT_EQ(text(ofPet(gamja, "Text_pricenum")), "12");
    EXPECT_THAT(sent<wire::CSetPetCapacity>(), IsEmpty());
}

TEST_F(Staffed, ASuggestionTakesNoTapFromTheNextRow) {
    open();
    tap(ofPet(yuja, "Image_pricebg"));
    for (const double aside : {-20, 20}) tapAt(middleOf(ofPet(gamja, "Button_plus")) + Vec2{0, aside});
    settle();
    EXPECT_EQ(salaryOf(gamja), 14);
    EXPECT_TRUE(shows(ofPet(yuja, "Image_suggest")));
    pass(8);
    EXPECT_FALSE(shows("Image_suggest"));
}

TEST_F(Staffed, AHeldSalaryIsDroppedWhenAnotherPetComesIntoTheRow) {
    open();
    hold(ofPet(gamja, "Button_plus"), 1.5, [] {
        auto& team = PetManagerData->PetTeam;
        if (team[1].pet_data->pet_id == gamja) std::swap(team[1].pet_data, team[2].pet_data);
        QvEventCenter->DispichEvent(QvEvent::updatePetManageScrollView);
    });
    EXPECT_THAT(sent<wire::CSetPetCapacity>(), IsEmpty());
    EXPECT_EQ(text(ofPet(yuja, "Text_pricenum")), "12");
}

TEST_F(Staffed, ARefusedSalaryIsTakenBack) {
    open();
    server.edit(playerId(), [](save::Player& player) { player.mutable_pets(1)->set_pet_id(6004); });
    tap(ofPet(gamja, "Button_plus"));
    settle();
    EXPECT_THAT(dialogs, SizeIs(1));
    EXPECT_EQ(text(ofPet(gamja, "Text_pricenum")), "12");
}

TEST_F(Staffed, ATreatOfItsKindRaisesAPetsLoyalty) {
    editRecord([](save::Player& player) { player.mutable_pets(2)->set_fidelity(15); });
    open();
    EXPECT_TRUE(shows(ofPet(yuja, "TX_glygbuzu")));
    tap(ofPet(yuja, "Button_loyaltyplus"));
    give(ITEM_DOG_LOYALTY, 1);
    tap("Image_icon");
    EXPECT_EQ(toasts.back(), Language->petui.not_enought_prop) << "she is a cat";
    give(ITEM_CAT_LOYALTY, 2);
    tap("Image_icon");
    settle();
    EXPECT_EQ(text("Image_bg/Text_num"), "1");
    EXPECT_EQ(text(ofPet(yuja, "Text_loyalty")), "65") << "the row stays in sight";

    const std::string salary = text(ofPet(gamja, "Text_pricenum"));
    tapQuickly(ofPet(gamja, "Button_plus"), 2);
    settle();
    EXPECT_FALSE(shows("Text_favor_num"));
    EXPECT_EQ(text(ofPet(gamja, "Text_pricenum")), salary) << "a double click beside the treats";
    EXPECT_FALSE(shows("TX_glygbuzu"));
    tap(ofPet(gamja, "Button_loyaltyplus"));
    tap("Image_icon");
    EXPECT_EQ(toasts.back(), Language->petui.fidelity_Max);
    EXPECT_THAT(sent<wire::CUseProp>(), SizeIs(1));
}

TEST_F(Staffed, TheSuggestedSalaryKeepsAPetLoyalThoughASkillLowersIt) {
    const auto& skills = ConfigData->st_skill;
    const int modest = std::ranges::find_if(skills, [](const SkillRow& skill) {
                           return skill.skill_type == effects::OWN_SALARY && effects::worksAs(skill, waiter);
                       })->skill_id;
    editRecord([modest](save::Player& player) {
        auto& skill = *player.mutable_pets(2)->add_skill_datas();
        skill.set_skill_id(modest);
        skill.set_x(5);
    });
    open();
    tap(ofPet(gamja, "Button_minus"));
    settle();
    tap(ofPet(yuja, "Image_pricebg"));
    tap(ofPet(yuja, "Image_suggest"));
    pass(2 * minute + 5);
    EXPECT_EQ(salaryOf(yuja), 7);
    EXPECT_EQ(text(ofPet(yuja, "Text_loyalty")), "100");
    EXPECT_EQ(text(ofPet(gamja, "Text_loyalty")), "98");
}

TEST_F(Staffed, TheStaffSaysWhatIsOnItsMindEveryMinute) {
    open();
    tap(ofPet(gamja, "Text_lead"));
    EXPECT_FALSE(shows("ScrollView_1/Text_comment"));
    pass(minute + 2);
    EXPECT_THAT(texts("ScrollView_1/Text_name"), ElementsAre(nameOf(gamja)));

    for (int more = 0; more < 12; ++more) PetManagerData->addPetTalkData();
    const auto& said = PetManagerData->PetTeam[1].talkData;
    EXPECT_THAT(said, SizeIs(10));
    QvEventCenter->DispichEvent(QvEvent::UpdataTalkScrollView);
    EXPECT_EQ(texts("ScrollView_1/Text_comment").back(), said.back().comment);
}

TEST_F(Staffed, TheManagersSpareLeadershipLimitsHowFarOthersGrow) {
    // The manager can lead 100 points. The chef takes 9 of them, and 2 more with each level; the waiter takes 9.
    const std::pair<int, std::optional<int>> cases[] = {{1, 42}, {40, 42}, {41, 41}, {42, {}}};
    for (const auto& [level, limit] : cases) {
        PetData->getOwnPetData(gamja)->level = level;
        EXPECT_EQ(PetManagerData->getPetMaxLevelForTeam(gamja), limit) << level;
    }
    EXPECT_EQ(PetManagerData->getPetMaxLevelForTeam(bori), std::nullopt);
    EXPECT_EQ(PetManagerData->getPetMaxLevelForTeam(spare), std::nullopt);
}

TEST_F(Staffed, ATeamThatHasOutgrownItsManagerCanBeMadeSmallerButNotLarger) {
    editRecord([](save::Player& player) {
        // Each of these two needs more leadership than the manager has.
        for (const int member : {1, 2}) player.mutable_pets(member)->set_level(60);
    });
    const auto putIntoThirdPlace = [this](int pet_id) {
        wire::CSetPet request;
        request.set_gird_id(3);
        request.set_pet_id(pet_id);
        NetEngine->sendMessage(request);
        settle();
        return record().staff(2).pet_id();
    };
    EXPECT_EQ(putIntoThirdPlace(0), 0);
    EXPECT_EQ(putIntoThirdPlace(spare), 0);
}

// ---- menu and guests ----

struct InBusiness : Managing {
    InBusiness()
        : Managing({.player = [](save::Player& player) {
              withStaff(player);
              offer(player, eggRice, 100);
              offer(player, stew, 240);
              player.mutable_restaurant()->set_level(5);  // far from the next level
          }}) {}
};

TEST_F(InBusiness, ABillOnItsWayTakesNoTapFromThePlayer) {
    ASSERT_TRUE(playUntil([] { return !GuestData->BuysMenuData.empty(); }, 120));
    ASSERT_TRUE(playUntil([this] { return !canTap("Button_mission") || !GuestData->BuysMenuCellData.empty(); }, 120));
    EXPECT_TRUE(canTap("Button_mission"));
}

TEST_F(InBusiness, PricesAreSetAndWarnOfWhatGuestsCannotPay) {
    open("CheckBox_menu");
    hold(ofDish(eggRice, "Button_plus"), 1.35);
    settle();
    EXPECT_EQ(record().menu(0).sale_gold(), 111);
    EXPECT_NE(colorOf(ofDish(stew, "Text_pricenum")), red);
    tap(ofDish(stew, "Button_plus"));
    settle();
    EXPECT_EQ(colorOf(ofDish(stew, "Text_pricenum")), red);

    server.edit(playerId(), [](save::Player& player) { player.mutable_menu()->RemoveLast(); });
    tap(ofDish(stew, "Button_plus"));
    settle();
    EXPECT_EQ(text(ofDish(stew, "Text_pricenum")), "241") << "refused";
}

TEST_F(InBusiness, ADishShowsItsTastesAsStarsAndTheLevelsShareOfEachScore) {
    const LayoutMap panel = QVutil->createCellNode("MenuUI/Node_leida");
    MenuStateView(*panel.root).show({10, 20, 30, 40, 50}, {0, 1, 5, 10, 12}, 3);
    const auto place = [&panel](const char* taste) {
        const engine::Node &row = panel[taste], &star = *row.child("Image_2");
        const engine::Rect track = row.child("Image_1")->boundingBox();
        return star.isVisible() ? std::ceil((star.position().x - track.x) / track.width * 10) : 0;
    };
    EXPECT_THAT((std::vector{place("Image_sour"), place("Image_sweet"), place("Image_spicy"), place("Image_saulty"),
                             place("Image_fresh")}),
                ElementsAre(0, 1, 5, 10, 10));
    EXPECT_EQ(panel.text("Text_shape_M").text(), "47");
    for (const char* score : {"color", "smell", "taste", "num", "shape"})
        EXPECT_EQ(QVutil->createMap(panel[formatText("Text_%s_M", score)]).text("Text_lvlscore").text(), "+3") << score;
}

TEST_F(InBusiness, WishesShowTheTastesThatTheChapterLikes) {
    const LayoutMap panel = QVutil->createCellNode("MenuUI/Node_leida");
    MenuStateView view(*panel.root);
    const auto pips = [&panel](const char* taste) {
        std::vector<double> widths;
        for (const auto& part : panel[taste].children())
            if (part->name() == "pip") widths.push_back(part->scale().x);
        return widths;
    };
    for (int again = 0; again < 2; ++again) view.initCustomerInfoView({1, 2, 3, 4, 5});
    EXPECT_EQ(panel.text("Text_shape_M").text(), "5");
    EXPECT_THAT(pips("Image_sour"), ElementsAre(1, 1, 1, 1, 1)) << "0 to 10";
    EXPECT_THAT(pips("Image_saulty"), ElementsAre(1, 1, 1)) << "2 to 8";
    view.initFoodMenuInfoView(stew, 1);
    EXPECT_THAT(pips("Image_sour"), IsEmpty());
}

TEST_F(InBusiness, AGuestsWishesAreGreenOrRed) {
    constexpr Color green{63, 125, 54}, red{200, 56, 42};
    CustomerTalk guest{.money = 90, .pet_id = 5001};
    guest.SmellData = {.dish = {1, 2, 3, 4, 5}, .environment = 20, .comfort = 30, .patience_time = 60};
    guest.SmellData.verdict.met[customers::COMFORT] = guest.SmellData.verdict.met[customers::APPEARANCE] = true;
    const LayoutMap row = QVutil->createCellNode("ManagementUI/Node_customer_cell");
    ManageRow::in<CustomerCell>(row).init(guest);
    const std::tuple<const char*, const char*, Color> figures[] = {
        {"gold", "90", green}, {"environment", "20", red}, {"comfort", "30", green},
        {"wait", "60", red},   {"color", "1", red},        {"smell", "2", red},
        {"taste", "3", red},   {"num", "4", red},          {"shape", "5", green}};
    for (const auto& [wish, figure, color] : figures) {
        const Label& label = row.text(formatText("Text_%s", wish));
        EXPECT_EQ(label.text(), figure) << wish;
        EXPECT_EQ(label.style().color, color) << wish;
        EXPECT_EQ(row[formatText("Image_missed_%s", wish)].isVisible(), color == red) << wish;
    }
}

// A guest whose wishes were all met may still give few points, as an unhappy staff lowers them.
TEST_F(InBusiness, WhoHasPaidIsSeenByTheScoreThatHisWordsAreAbout) {
    const std::string faces = "UI/managementUI/guest/5001";
    CustomerTalk guest{.id = 9999, .pet_id = 5001, .talkData = {{customers::COMMENT_VISIT, "12:00", "...", ""}}};
    guest.SmellData.verdict.met.fill(true);
    const LayoutMap row = QVutil->createCellNode("ManagementUI/Node_customer_cell");
    const auto face = [&] {
        ManageRow::in<CustomerCell>(row).init(guest);
        return row.image("Image_face").path();
    };
    EXPECT_EQ(face(), faces + "_happy.png");
    for (const auto& [score, mood, stars] : {std::tuple{7, "_happy", 4}, {5, "", 3}, {4, "_cross", 2}}) {
        guest.SmellData.gjs = score;
        guest.SmellData.add_player_exp = 32;
        EXPECT_EQ(face(), faces + mood + ".png");
        GuestData->GukeTalkData[guest.id] = guest;
        ScreenLayer::open<ManageTalkLayer>(guest);
        EXPECT_EQ(find<Image>("Image_stars").path(), formatText("UI/managementUI/talk_stars_%d.png", stars));
        tap("Button_guanbi");
    }
}

TEST_F(InBusiness, AGuestIsListedFromTheDoorUntilHeHasGone) {
    open("CheckBox_customer");
    waitFor("Text_foodeating_M", 180);
    const CustomerTalk guest = GuestData->GukeTalkData.begin()->second;
    EXPECT_EQ(text("Text_foodname_M"), guest.NameStr);
    EXPECT_EQ(text("Text_wait"), std::to_string(guest.SmellData.patience_time));
    tap("Text_foodname_M");
    EXPECT_FALSE(shows("Image_stars"));
    ASSERT_TRUE(playUntil([&] { return GuestData->findTalk(guest.id)->SmellData.add_player_exp.has_value(); }, 120));
    const auto said = GuestData->findTalk(guest.id)->talkData;
    EXPECT_EQ(text("Text_customer_comment"), said.back().comment);
    EXPECT_TRUE(shows("Image_stars"));
    EXPECT_EQ(texts("ScrollView_1/Text_comment").back(), said[said.size() - 2].comment);
    tap("Button_guanbi");
    EXPECT_EQ(text("Text_foodexp_M"), "+" + std::to_string(*GuestData->findTalk(guest.id)->SmellData.add_player_exp));
    tap("Text_foodname_M");

    waitUntilGone("ScrollView_1/Text_comment", 120);
    tap("Button_guanbi");
    tap("CheckBox_menu");
    tap(ofDish(guest.menu_id, "Text_color"));
    EXPECT_EQ(texts("ScrollView_1/Text_name").front(), guest.NameStr) << "his word on the taste stays with the recipe";
}

}  // namespace
