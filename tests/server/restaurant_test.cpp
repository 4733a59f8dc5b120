// The first day of a restaurant, as the guide leads a new player through it. The game runs without a network, and time
// passes when the test says so.
#include <gmock/gmock.h>

#include <algorithm>

#include "LocalServer.h"
#include "activity.pb.h"
#include "chat.pb.h"
#include "engine/TemporaryFolder.h"
#include "friend.pb.h"
#include "mail.pb.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Tutorial.h"
#include "server/activities.h"
#include "server/friends_save.pb.h"
#include "server/guests.h"
#include "server/guests_save.pb.h"
#include "server/mails.h"
#include "server/missions.h"
#include "server/neighbours.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/world.h"
#include "shop.pb.h"

using namespace testing;

namespace {

class TestPeer : public Peer {
public:
    void send(const net::Frame& frame) override { frames.push_back(frame); }
    void close() override {}
    std::vector<net::Frame> frames;
};

class RestaurantTest : public Test {
protected:
    RestaurantTest() {
        ask<wire::SLogin>(wire::CLogin());
        wire::CCreatePlayer creation;
        creation.set_name("멍멍이");
        EXPECT_EQ(ask<wire::SLogin>(creation).ret(), wire::SUCCESS);
    }

    // Sends the request and returns the reply. Afterwards, `messages()` names all that the server has sent
    // since the request, in order.
    template <class Reply>
    Reply ask(const google::protobuf::Message& request) {
        peer.frames.clear();
        game.receive(peer, {std::uint16_t(wire::numberOf(*request.GetDescriptor())), 0, request.SerializeAsString()});
        return last<Reply>();
    }
    template <class Message>
    Message last() {
        Message message;
        for (const auto& frame : peer.frames) {
            if (frame.number == wire::numberOf<Message>()) message.ParseFromString(frame.body);
        }
        return message;
    }
    std::vector<std::string> messages() {
        std::vector<std::string> names;
        for (const auto& frame : peer.frames)
            names.push_back(wire::game_cmd::Id_Name(wire::game_cmd::Id(frame.number)));
        return names;
    }

    int setPet(int gird_id, int pet_id) {
        wire::CSetPet request;
        request.set_gird_id(gird_id);
        request.set_pet_id(pet_id);
        return ask<wire::SSetPet>(request).ret();
    }
    // Hires a manager, a chef and a waiter.
    void hireStaff() {
        for (const auto& [slot, pet] : {std::pair(1, 6001), {2, 6005}, {3, 6007}})
            EXPECT_EQ(setPet(slot, pet), wire::SUCCESS);
    }
    int sell(int menu_id, int gird_id, int price) {
        wire::CAddMainMenu request;
        request.mutable_main_menu()->set_menu_id(menu_id);
        request.mutable_main_menu()->set_gird_id(gird_id);
        request.mutable_main_menu()->set_sale_gold(price);
        return ask<wire::SAddMainMenu>(request).ret();
    }
    void touch() {
        wire::CHeartBeat beat;
        beat.set_touched(true);
        ask<wire::SHeartBeat>(beat);
    }
    void open(bool business = true) {
        wire::CSetBusiness request;
        request.set_business(business);
        ask<wire::SSetBusiness>(request);
    }
    wire::SNewCustomer nextTeam() {
        peer.frames.clear();
        now += 15;
        game.tick();
        return last<wire::SNewCustomer>();
    }
    wire::SUpdateCustomer report(const wire::CustomerRecord& guest, int state, int score = 8) {
        wire::CUpdateCustomer request;
        auto& report = *request.add_customer_datas();
        report.set_id(guest.id());
        report.set_group_id(guest.group_id());
        report.set_state(state);
        report.set_gjs(score);
        return ask<wire::SUpdateCustomer>(request);
    }

    save::Finance books() {
        save::Finance finance;
        game.happen(peer.player_id, [&](Visit& visit) { finance = visit.saved<save::Finance>(); });
        return finance;
    }

    std::int64_t now = 1'700'000'000;
    TestPeer peer;
    const engine::TemporaryFolder folder;
    World game{{folder.path, PROJECT_ROOT, [this] { return now; }}};
};

TEST_F(RestaurantTest, TheGuideLeadsToALevelTwoRestaurant) {
    hireStaff();
    EXPECT_EQ(sell(20002, 1, 50), wire::SUCCESS);

    wire::CGiveMission mission;
    mission.set_mission_class(1);
    mission.set_mission_id(10001);
    EXPECT_EQ(ask<wire::SGiveMission>(mission).ret(), wire::SUCCESS);
    EXPECT_THAT(messages(), ElementsAre("SPropChange", "SGiveMission", "SAddNewMission"));
    EXPECT_EQ(ask<wire::SGiveMission>(mission).ret(), wire::ALREADY_DONE);

    wire::CUnlockGird slot;
    slot.set_menu_id(20002);
    EXPECT_EQ(ask<wire::SUnlockGird>(slot).menu_data().unlock_num(), 2);
    wire::CDevelopmentMenu development;
    development.set_menu_id(20002);
    development.set_gird_id(2);
    for (const int material : {800031, 800201}) development.add_material_data()->set_material_id(material);
    const auto plain = ask<wire::SDevelopmentMenu>(development);
    EXPECT_EQ(plain.food_data().score(), 557);
    for (const int seasoning : {850011, 850021, 850041, 850071}) {
        auto& relish = *development.add_relish_data();
        relish.set_material_id(seasoning);
        relish.set_num(1);
    }
    const auto seasoned = ask<wire::SDevelopmentMenu>(development).food_data();
    EXPECT_THAT(seasoned.score(), AllOf(Ge(652), Lt(757)));  // the grade that sells at 240
    EXPECT_EQ(messages().front(), "SPropChange");
    EXPECT_EQ(messages().back(), "SDevelopmentMenu");
    EXPECT_EQ(sell(20002, 2, 210), wire::SUCCESS);  // in place of the plain dish

    open();
    EXPECT_TRUE(last<wire::SSetBusiness>().business());
    for (int guest = 1; guest <= 3; ++guest) {
        const auto team = nextTeam();
        ASSERT_EQ(team.customer_datas_size(), 1);
        EXPECT_EQ(team.customer_datas(0).gird_id(), 2);
        const auto paid = report(team.customer_datas(0), 1).customer_datas(0);
        EXPECT_EQ(paid.ret(), wire::SUCCESS);
        EXPECT_EQ(paid.add_main_scene_exp(), 1);
        EXPECT_GT(paid.add_gold(), 100);
        EXPECT_EQ(messages().front(), "SUpdateCustomer");
    }
    // The third guest brings the next level: a larger room, and a place for one more pet.
    EXPECT_THAT(messages(), Contains("SSceneChangeLevel"));
    EXPECT_EQ(last<wire::SSceneChangeLevel>().width(), 9);
    EXPECT_EQ(last<wire::SUnlockTeamGird>().pet_jobs(0).gird_id(), 4);
    EXPECT_EQ(last<wire::SFinshMission>().mission_data().mission_id(), 10002);
    const auto scene = ask<wire::SGetMainSceneInfo>(wire::CGetMainSceneInfo());
    const auto door = std::ranges::find(scene.cell_datas(), 1010801, &wire::AdornData::config_id);
    EXPECT_EQ(std::pair(door->m(), door->n()), std::pair(8, 4));

    // New furniture goes straight to its place; both pieces come in one message, after the money and before the reply.
    wire::CShopping shopping;
    for (const auto& [goods, m, n] : {std::tuple(1001, 7, 1), {1003, 4, 7}}) {
        auto& line = *shopping.add_buy_items();
        line.set_shop_id(1);
        line.set_index(goods);
        line.set_buy_num(1);
        line.set_m(m);
        line.set_n(n);
        line.set_direction(2);
        line.set_state(1);
    }
    EXPECT_EQ(ask<wire::SShopping>(shopping).ret(), wire::SUCCESS);
    EXPECT_THAT(messages(), ElementsAre("SPropChange", "SNewAdorn", "SShopping"));
    const auto pieces = last<wire::SNewAdorn>();
    ASSERT_EQ(pieces.adorn_datas_size(), 2);
    EXPECT_EQ(pieces.adorn_datas(1).config_id(), 1010202);
    EXPECT_EQ(pieces.adorn_datas(1).n(), 7);

    wire::CAdornLevelUp levelUp;
    levelUp.add_id(pieces.adorn_datas(0).id());
    EXPECT_EQ(ask<wire::SAdornLevelUp>(levelUp).adorn_data(0).level(), 2);
    EXPECT_EQ(ask<wire::SAdornLevelUp>(levelUp).ret(), wire::LEVEL_TOO_LOW);
}

constexpr int tip = 18;  // from each guest, with a happy staff of three

TEST_F(RestaurantTest, TheTutorialsGiftsComeOnceAlsoWhenTheirStepsAreLeftOut) {
    const auto reach = [this](int step) {
        const auto before = game.players.load(peer.player_id);
        wire::CSetGuide request;
        request.set_guide(step);
        ask<wire::SSetGuide>(request);
        const auto after = game.players.load(peer.player_id);
        return std::pair(after.info().gold() - before.info().gold(), after.pets_size() - before.pets_size());
    };
    constexpr std::pair<std::int64_t, int> nothing{0, 0}, gold{188888, 0}, pet{0, 1};
    EXPECT_EQ(reach(800), nothing);
    EXPECT_EQ(reach(1090), gold);
    EXPECT_EQ(reach(1000), nothing) << "late news";
    const ServedEdition japan("Japan");
    EXPECT_EQ(reach(10000), pet);

    const auto treats = [this] {
        std::int64_t count = 0;
        game.happen(peer.player_id, [&](Visit& visit) { count = owned(visit, tutorial::lessonTreat); });
        return count;
    };
    const auto comeIn = [this] { game.happen(peer.player_id, [](Visit& visit) { visit.tell(happened::LoggedIn{}); }); };
    EXPECT_EQ(treats(), tutorial::lessonTreats);
    game.happen(peer.player_id, [](Visit& visit) { give(visit, tutorial::lessonTreat, -tutorial::lessonTreats); });
    comeIn();
    EXPECT_EQ(treats(), 0) << "they are eaten";
    game.happen(peer.player_id, [](Visit& visit) { visit.player.clear_props(); });
    comeIn();
    EXPECT_EQ(treats(), tutorial::lessonTreats) << "from a time when who left the step out got none";
}

TEST_F(RestaurantTest, AGuestPaysOnce) {
    hireStaff();
    sell(20002, 1, 50);
    open();
    const auto guest = nextTeam().customer_datas(0);
    now += 3600;  // the device has slept
    game.tick();
    const auto first = report(guest, 1).customer_datas(0);
    EXPECT_EQ(first.ret(), wire::SUCCESS);
    const auto again = report(guest, 1).customer_datas(0);
    EXPECT_EQ(again.ret(), wire::NPC_STATE_ERROR);
    EXPECT_EQ(again.add_gold(), first.add_gold());
    EXPECT_THAT(messages(), ElementsAre("SUpdateCustomer"));
    EXPECT_EQ(books().turnover(), 50 + tip);

    wire::CustomerRecord stranger;
    stranger.set_id(99);
    EXPECT_EQ(report(stranger, 1).customer_datas(0).ret(), wire::NOT_FIND_NPC_ID);
    touch();
    const auto leaving = nextTeam().customer_datas(0);
    EXPECT_EQ(report(leaving, 2).customer_datas(0).ret(), wire::SUCCESS);
    EXPECT_EQ(report(leaving, 1).customer_datas(0).ret(), wire::NOT_FIND_NPC_ID);
}

TEST_F(RestaurantTest, TheLedgerExpectsTheDayToGoOnAsItHasBegun) {
    const auto midnight = game.dayOf(now) * secondsADay - game.settings.zone * secondsAnHour;
    game.happen(peer.player_id, [this](Visit& visit) {
        auto& finance = visit.saved<save::Finance>();
        finance.set_day(game.dayOf(now));
        finance.set_turnover(900);
        finance.set_cost(1200);
    });
    for (const auto& [hour, income] : {std::pair(1, 3600), {12, 1800}, {18, 1200}}) {
        now = midnight + hour * secondsAnHour;
        const auto day = ask<wire::SGetFianace>(wire::CGetFianace());
        EXPECT_EQ(std::pair(day.turnover(), day.profit()), std::pair(1.0 * income, -income / 3.0)) << hour;
    }
    now = midnight + secondsADay;
    EXPECT_EQ(ask<wire::SGetFianace>(wire::CGetFianace()).turnover(), 0);
}

TEST_F(RestaurantTest, ADaysGuestsAreNotAllRemembered) {
    hireStaff();
    sell(20002, 1, 50);
    open();
    const auto waiting = nextTeam().customer_datas(0);
    wire::CustomerRecord latest;
    for (int paid = 0; paid < 300; ++paid) {
        touch();
        report(latest = nextTeam().customer_datas(0), 1);
    }
    game.happen(peer.player_id, [](Visit& visit) { EXPECT_LE(visit.passing<save::Guests>().known_size(), 101); });
    EXPECT_EQ(report(latest, 1).customer_datas(0).ret(), wire::NPC_STATE_ERROR);
    EXPECT_EQ(report(waiting, 1).customer_datas(0).ret(), wire::SUCCESS);
}

TEST_F(RestaurantTest, GuestsStillComeWhenTheClockIsSetBack) {
    hireStaff();
    sell(20002, 1, 50);
    open();
    EXPECT_EQ(nextTeam().customer_datas_size(), 1);
    now -= 5 * 3600;
    EXPECT_EQ(nextTeam().customer_datas_size(), 1);
}

TEST_F(RestaurantTest, VipsComeEveryFiveMinutesWhileAnyWait) {
    hireStaff();
    sell(20002, 1, 50);
    wire::CSetGuide guide;
    guide.set_guide(10000);
    ask<wire::SSetGuide>(guide);
    open();
    const auto begun = now;
    std::vector<std::int64_t> minutes;
    std::vector<wire::CustomerReply> bills;
    while (now < begun + 64 * 60) {
        touch();
        const auto guest = nextTeam().customer_datas(0);
        if (guest.is_vip()) minutes.push_back((now - begun) / 60);
        if (!guest.is_vip() || minutes.size() == 1) {  // the first VIP finds no table
            report(guest, 2);
            continue;
        }
        bills.push_back(report(guest, 1, bills.empty() ? 10 : 3).customer_datas(0));
        EXPECT_EQ(report(guest, 1).customer_datas(0).vip_gold(), bills.back().vip_gold());
        EXPECT_THAT(messages(), ElementsAre("SUpdateCustomer"));
    }
    EXPECT_THAT(minutes, ElementsAre(5, 10, 15, 20, 60));
    ASSERT_EQ(bills.size(), 4u);
    EXPECT_EQ(bills[0].vip_gold(), 5000);
    EXPECT_EQ(bills[0].rewards(0).number(), 5);
    EXPECT_EQ(bills[1].vip_gold(), 450);
    EXPECT_EQ(bills[1].rewards_size(), 0);

    for (int vips = 0; vips < 30;) {
        game.happen(peer.player_id, [](Visit& visit) { visit.saved<save::Vips>().set_stock(1); });
        touch();
        const auto guest = nextTeam().customer_datas(0);
        report(guest, 1);
        if (!guest.is_vip()) continue;
        ++vips;
        EXPECT_THAT(guest.model_id(), AllOf(Ne(6001), Ne(6002))) << "his portrait is that of one of the staff";
    }
}

TEST_F(RestaurantTest, FewGuestsComeWhereNobodyIsAtHand) {
    hireStaff();
    sell(20002, 1, 50);
    open();
    const auto teamsInHalfAnHour = [this] {
        int teams = 0;
        for (const auto end = now + 30 * 60; now < end;) {
            const auto team = nextTeam();
            for (const auto& guest : team.customer_datas()) report(guest, 2), ++teams;
        }
        return teams;
    };
    const int usual = teamsInHalfAnHour(), alone = teamsInHalfAnHour();
    EXPECT_GT(usual, 100);
    EXPECT_THAT(alone, AllOf(Gt(0), Lt(usual / 10)));
    touch();
    EXPECT_NEAR(teamsInHalfAnHour(), usual, 2);
}

TEST_F(RestaurantTest, FairPricesAndFairPayEarnMost) {
    constexpr int waiter = 6007, plain = 552, fine = 652;  // scores of the grades that sell at 50 and at 240
    for (const auto& [slot, pet] : {std::pair(1, 6001), {2, 6005}, {3, waiter}}) setPet(slot, pet);
    const auto earnedAt = [&](int price, int score, int pay = 12) {
        game.happen(peer.player_id, [=](Visit& visit) {
            visit.player.mutable_recipes(0)->mutable_food_datas(0)->set_score(score);
            visit.player.mutable_restaurant()->set_chapter_id(5);  // where wallets hold enough
            visit.player.mutable_info()->set_guide(tutorial::finished);
            visit.player.mutable_info()->set_level(60);   // with a purse that holds it all
            visit.saved<save::Vips>().set_counted_at(1);  // long ago, so that as many VIPs wait as can
            visit.passing<save::Guests>().Clear();
            auto& pet = ownPet(visit.player, waiter);
            pet.set_cur_capacity(pay);
            pet.set_fidelity(pay ? pets::maxLoyalty : 0);
        });
        sell(20002, 1, price);
        open();
        const auto before = game.players.load(peer.player_id).info().gold();
        for (const auto end = now + 30 * 60; now < end; ++now) {
            peer.frames.clear();
            game.tick();
            const auto team = last<wire::SNewCustomer>();
            for (const auto& guest : team.customer_datas()) report(guest, 1);
        }
        return game.players.load(peer.player_id).info().gold() - before;
    };
    const auto modest = earnedAt(50, plain), best = earnedAt(240, fine);
    EXPECT_GT(modest, 0);
    EXPECT_GT(best, 2 * modest) << "a better grade";
    for (const int price : {30, 100, 500}) EXPECT_LT(earnedAt(price, plain), modest) << price;
    for (const int price : {160, 300, 500}) EXPECT_LT(earnedAt(price, fine), best) << price;
    EXPECT_LT(earnedAt(240, fine, 0), best) << "without pay";
    now += 60;
    game.tick();
    EXPECT_EQ(last<wire::SChangeFidelity>().data_size(), 1) << "the player is reminded that somebody is still unhappy";
}

// The first street's guests carry 216 to 264 gold: none of them has what such dishes are worth elsewhere.
TEST_F(RestaurantTest, ABetterDishOnSaleEarnsMoreWithoutANewPriceOfItsOwners) {
    constexpr int rice = 800031, egg = 800201, finest = 4, notes = 59002;
    hireStaff();
    game.happen(peer.player_id, [](Visit& visit) {
        visit.player.mutable_info()->set_level(60);  // with a purse that holds it all
        give(visit, PROP_GOLD_ID, 1'000'000);
        give(visit, notes, 1000);
        for (const int material : {rice, egg}) grant(visit, RW_MATERIALS, material + finest, -1);
    });
    const auto goldOf = [this] { return game.players.load(peer.player_id).info().gold(); };
    const auto earned = [&] {
        open();
        const auto before = goldOf();
        for (int team = 0; team < 40; ++team) {
            const auto guests = nextTeam();
            for (const auto& guest : guests.customer_datas()) report(guest, 1);
        }
        return goldOf() - before;
    };
    wire::CDevelopmentMenu finer;
    finer.set_menu_id(20002);
    finer.set_gird_id(1);
    for (const int material : {rice, egg}) finer.add_material_data()->set_material_id(material + finest);
    wire::CUseChipByLevel study;
    study.set_menu_id(20002);
    study.set_num(200);

    for (const google::protobuf::Message* improvement :
         std::initializer_list<const google::protobuf::Message*>{&finer, &study}) {
        game.happen(peer.player_id,
                    [](Visit& visit) { *visit.player.mutable_recipes(0) = newRecipe(visit.game.tables, 20002); });
        sell(20002, 1, 50);
        const auto plain = earned();
        ask<wire::SDevelopmentMenu>(*improvement);
        EXPECT_EQ(last<wire::SGetAllMainMenu>().main_menus(0).sale_gold(), 216);
        EXPECT_GT(earned(), plain) << improvement->GetTypeName();
    }
}

TEST_F(RestaurantTest, PricesFollowTheirOwnerToOtherPurses) {
    constexpr int home = 2, market = 13, fine = 20002, cheap = 20005;
    hireStaff();
    game.happen(peer.player_id, [](Visit& visit) {
        visit.player.mutable_restaurant()->set_level(6);
        visit.player.mutable_restaurant()->set_chapter_id(home);
        visit.player.mutable_recipes(0)->mutable_food_datas(0)->set_score(1604);  // worth 650
    });
    const auto prices = [this] {
        std::vector<int> prices;
        const auto menu = ask<wire::SGetAllMainMenu>(wire::CGetAllMainMenu());
        for (const auto& dish : menu.main_menus()) prices.push_back(dish.sale_gold());
        return prices;
    };
    const auto moveTo = [this](int chapter_id) {
        wire::CSetChapter request;
        request.set_chapter_id(chapter_id);
        EXPECT_EQ(ask<wire::SSetChapter>(request).ret(), wire::SUCCESS);
    };
    sell(fine, 1, 345);
    sell(cheap, 1, 90);
    const auto isOffered = [&] {
        bool offered = false;
        game.happen(peer.player_id, [&](Visit& visit) { offered = isChapterOffered(visit, market); });
        return offered;
    };
    while (!isOffered()) now += secondsADay;
    moveTo(market);
    EXPECT_THAT(prices(), ElementsAre(650, 90)) << "as he would ask if he could, and as he has chosen";
    moveTo(1);
    EXPECT_THAT(prices(), ElementsAre(216, 90));
    moveTo(home);
    moveTo(market);
    sell(fine, 1, 800);
    while (isOffered()) now += secondsADay;
    ask<wire::SActiveList>(wire::CActiveList());
    EXPECT_EQ(last<wire::SSetChapter>().chapter_id(), home) << "the market has closed";
    EXPECT_THAT(prices(), ElementsAre(345, 90));
    sell(fine, 1, 420);
    moveTo(home + 1);
    moveTo(home);
    EXPECT_THAT(prices(), ElementsAre(420, 90)) << "some can pay what he wants";

    const int cost = 20 * game.tables.st_menu_material.at(800035).cost;  // more than the guests have
    game.happen(peer.player_id, [](Visit& visit) {
        auto& rice = *visit.player.mutable_recipes(0)->mutable_food_datas(0)->add_materials();
        rice.set_material_id(800035);
        rice.set_num(20);
        grant(visit, RW_MATERIALS, 800035, -1);
    });
    sell(fine, 1, 800);
    moveTo(1);
    EXPECT_THAT(prices(), ElementsAre(cost, 90)) << "nothing is sold at a loss";
}

TEST_F(RestaurantTest, AGuestPaysWhatWasAskedWhenHeOrdered) {
    hireStaff();
    const auto demand = [this](int price) {
        wire::CSetMainMenuSale request;
        request.mutable_main_menu()->set_menu_id(20002);
        request.mutable_main_menu()->set_sale_gold(price);
        ask<wire::SSetMainMenuSale>(request);
    };
    game.happen(peer.player_id, [](Visit& visit) {  // a dish too good for this street
        visit.player.mutable_recipes(0)->mutable_food_datas(0)->set_score(1604);
    });
    sell(20002, 1, 650);
    open();
    const auto guest = nextTeam().customer_datas(0);
    for (const int price : {300, 210, 200, 650}) demand(price);
    sell(20005, 1, 20);
    wire::CDelMainMenu removal;
    removal.mutable_main_menu()->set_menu_id(20002);
    ask<wire::SDelMainMenu>(removal);
    EXPECT_EQ(report(guest, 1).customer_datas(0).ret(), wire::SUCCESS);
    EXPECT_EQ(books().turnover(), 210 + tip) << "the first price that he could pay";
}

TEST_F(RestaurantTest, AGuestWhoTakesAnotherDishIsBilledForThatOne) {
    constexpr int fine = 20002, cheap = 20005;
    hireStaff();
    game.happen(peer.player_id,
                [](Visit& visit) { visit.player.mutable_recipes(0)->mutable_food_datas(0)->set_score(1604); });
    sell(fine, 1, 650);
    open();
    const auto guest = nextTeam().customer_datas(0);
    sell(cheap, 1, 90);
    wire::CDelMainMenu request;
    request.mutable_main_menu()->set_menu_id(fine);
    ask<wire::SDelMainMenu>(request);
    EXPECT_EQ(report(guest, 1).customer_datas(0).ret(), wire::SUCCESS);
    const auto finance = books();
    game.happen(peer.player_id, [&](Visit& visit) {
        const auto costOf = [&](int menu_id) { return materialCost(visit.game.tables, visit.player, menu_id, 1); };
        EXPECT_NE(costOf(fine), costOf(cheap));
        EXPECT_EQ(std::tuple(finance.turnover(), finance.cost()), std::tuple(90 + tip, costOf(cheap)));
    });
}

TEST_F(RestaurantTest, NobodyComesWhereNobodyServes) {
    sell(20002, 1, 50);
    setPet(1, 6001);
    setPet(2, 6005);
    open();
    EXPECT_EQ(nextTeam().customer_datas_size(), 0);
    setPet(3, 6007);
    EXPECT_EQ(nextTeam().customer_datas_size(), 1);
    open(false);
    EXPECT_EQ(nextTeam().customer_datas_size(), 0);
}

TEST_F(RestaurantTest, WhoGetsATakenPlaceChangesPlacesWithItsOwner) {
    hireStaff();
    const auto team = [this] {
        std::vector<int> pets;
        const auto reply = ask<wire::SGetTeam>(wire::CGetTeam());
        for (const auto& place : reply.pet_jobs())
            if (place.job()) pets.push_back(place.pet_data().pet_id());
        return pets;
    };
    EXPECT_EQ(setPet(1, 6005), wire::SUCCESS);
    EXPECT_THAT(team(), ElementsAre(6005, 6001, 6007)) << "the only cook becomes manager, and somebody still cooks";
    setPet(3, 0);
    setPet(3, 6001);
    EXPECT_THAT(team(), ElementsAre(6005, 0, 6001)) << "nobody was there";
}

TEST_F(RestaurantTest, WhereOnlyLargerTablesStandAGuestComesAllTheSame) {
    hireStaff();
    sell(20002, 1, 50);
    game.happen(peer.player_id, [](Visit& visit) {
        constexpr int tableFor1 = 1010201, tableFor4 = 1010203;
        for (auto& adorn : *visit.player.mutable_adorns())
            if (adorn.config_id() == tableFor1) adorn.set_config_id(tableFor4);
    });
    open();
    EXPECT_EQ(nextTeam().customer_datas_size(), 1);
}

TEST_F(RestaurantTest, NoPartyIsLargerThanTheTables) {
    hireStaff();
    sell(20002, 1, 50);
    game.happen(peer.player_id, [](Visit& visit) {
        constexpr int stove = 1010401, stoveForTwo = 1010402;
        for (auto& adorn : *visit.player.mutable_adorns())
            if (adorn.config_id() == stove) adorn.set_config_id(stoveForTwo);
        visit.player.mutable_restaurant()->set_chapter_id(5);  // where up to four come together
    });
    open();
    for (int teams = 0; teams < 20; ++teams) {
        const auto team = nextTeam();
        EXPECT_LE(team.customer_datas_size(), 1);
        for (const auto& guest : team.customer_datas()) report(guest, 2);
    }
}

TEST_F(RestaurantTest, PartiesThatFindNoTableForThemComeAndSaySo) {
    hireStaff();
    sell(20002, 1, 50);
    constexpr int partiesOnly = 11;  // nobody comes alone there, and all tables have one seat
    game.happen(peer.player_id, [](Visit& visit) { visit.player.mutable_restaurant()->set_chapter_id(partiesOnly); });
    open();
    EXPECT_GE(nextTeam().customer_datas_size(), 2);
}

TEST_F(RestaurantTest, FriendsTakeADishEveryThirdDay) {
    std::vector<int> hosts;
    game.happen(peer.player_id, [&](Visit& visit) {
        hosts = neighbours(visit.transaction);
        for (const int id : hosts) visit.saved<save::Friends>().add_friends(id);
    });
    const auto leave = [&](int menu_id, int host) {
        wire::CAddFoodSale sale;
        sale.set_menu_id(menu_id);
        sale.set_gird_id(1);
        sale.set_friend_id(hosts[host]);
        return ask<wire::SAddFoodSale>(sale).ret();
    };
    EXPECT_EQ(leave(20002, 0), wire::SUCCESS);
    for (const auto wait : {wire::SALE_IN_THREE_DAYS, wire::SALE_IN_TWO_DAYS, wire::SALE_TOMORROW}) {
        EXPECT_EQ(leave(20005, 1), wait);
        now += 86400;
        game.tick();
    }
    EXPECT_EQ(leave(20005, 1), wire::SUCCESS);
}

TEST_F(RestaurantTest, AFullMenuSaysSo) {
    int answer = wire::SUCCESS, dishes = 0;
    for (int menu_id = 20001; answer == wire::SUCCESS; ++menu_id) {
        game.happen(peer.player_id, [=](Visit& visit) { grant(visit, RW_MENU, menu_id, 1); });
        answer = sell(menu_id, 1, 50);
        dishes += answer == wire::SUCCESS;
    }
    EXPECT_EQ(answer, wire::MENU_FULL);
    EXPECT_EQ(dishes, game.tables.st_res_lv.at(1).menu_max);
}

TEST_F(RestaurantTest, GoldThatWasPaidForWaitsWhenThePurseIsFull) {
    game.happen(peer.player_id, [](Visit& visit) {
        give(visit, PROP_GOLD_ID, roomFor(visit, PROP_GOLD_ID) - 50'000);
        give(visit, PROP_BLUE_DIAMOND_ID, 100);
    });
    wire::CBuyMall pot;
    pot.set_shop_id(3);
    pot.set_gift_id(3106);
    EXPECT_EQ(ask<wire::SBuyMall>(pot).ret(), wire::SUCCESS);
    const auto waiting = [this] {
        const auto list = ask<wire::SMailList>(wire::CMailList()).mail_list();
        return list.begin()->rewards(0).number();
    };
    EXPECT_EQ(waiting(), 150'000);
    game.happen(peer.player_id,
                [](Visit& visit) { sendMail(visit, {"선물", "", {reward(RW_PROP, PROP_BLUE_DIAMOND_ID, 5)}}); });

    hireStaff();
    sell(20002, 1, 50);
    open();
    const auto paid = report(nextTeam().customer_datas(0), 1).customer_datas(0).add_gold();
    EXPECT_GT(paid, 0);
    EXPECT_EQ(waiting(), 150'000 + paid) << "in the same letter, which is the newest again";
}

TEST_F(RestaurantTest, TheMarketIsRefreshedForTheGoodsThatThePlayerSaw) {
    game.happen(peer.player_id, [](Visit& visit) { give(visit, PROP_BLUE_DIAMOND_ID, 100); });
    wire::CGetShopData look;
    look.set_shop_id(Material_Type);
    const auto seen = ask<wire::SGetShopData>(look).shop_datas();
    wire::CRefreshShop request;
    request.set_shop_id(Material_Type);
    EXPECT_EQ(ask<wire::SRefreshShop>(request).ret(), wire::SUCCESS) << "an older client doesn't say what it saw";
    for (const auto& goods : seen) request.add_goods_ids(goods.goods_id());
    EXPECT_EQ(ask<wire::SRefreshShop>(request).ret(), wire::GOODS_CHANGED);
}

TEST_F(RestaurantTest, ManyWishesCallOneNeighbour) {
    constexpr int fineRice = 800032;
    wire::CAddNeedMaterial wish;
    wish.set_material_id(fineRice);
    for (int i = 0; i < 100; ++i) ASSERT_EQ(ask<wire::SAddNeedMaterial>(wish).ret(), wire::SUCCESS);
    EXPECT_EQ(game.database.run("SELECT id FROM calendar WHERE player_id = ?", {peer.player_id}).size(), 1u);
}

TEST_F(RestaurantTest, WhoHasNoNoteForAMissionsDishGetsSome) {
    constexpr int dishOfGradeSS = 10037, itsNotes = 59016;
    game.happen(peer.player_id, [](Visit& visit) { startMission(visit, dishOfGradeSS); });
    const auto notesInTheMail = [&] {
        now += 86400;
        game.tick();
        const auto list = ask<wire::SMailList>(wire::CMailList());
        return std::ranges::count_if(list.mail_list(), [](const auto& mail) {
            return mail.rewards_size() && mail.rewards(0).item_id() == itsNotes;
        });
    };
    EXPECT_EQ(notesInTheMail(), 1);
    game.happen(peer.player_id, [](Visit& visit) { give(visit, itsNotes, 1); });
    EXPECT_EQ(notesInTheMail(), 1) << "none while any are left";
}

TEST_F(RestaurantTest, WhatADaysMissionsHaveEarnedComesByMailWhenNobodyClaimsIt) {
    const auto goldOfNextMorning = [this] {
        now += 86400;
        game.tick();
        const auto list = ask<wire::SMailList>(wire::CMailList());
        int gold = 0;
        for (const auto& mail : list.mail_list())
            if (mail.time() == now && mail.title().starts_with("미션 선물")) gold += mail.rewards(0).number();
        return gold;
    };
    game.happen(peer.player_id, [](Visit& visit) { finishMission(visit, 30002); });
    EXPECT_EQ(goldOfNextMorning(), 5000 + 8000) << "with that of the first, which finishes by itself";
    wire::CGiveMission claim;
    claim.set_mission_id(30001);
    EXPECT_EQ(ask<wire::SGiveMission>(claim).ret(), wire::SUCCESS);
    EXPECT_EQ(goldOfNextMorning(), 0);
}

TEST_F(RestaurantTest, ALetterThatComesWithTheNewDayBearsItsDate) {
    game.happen(peer.player_id, [](Visit& visit) { finishMission(visit, 30002); });
    const int yesterday = game.today();
    while (game.today() == yesterday) ++now;
    game.tick();
    EXPECT_EQ(game.dayOf(last<wire::SNewMail>().mail_info().time()), yesterday + 1);
}

TEST_F(RestaurantTest, LikedTastesBringAsManyMoreGuestsAsTheChapterPromises) {
    hireStaff();
    sell(20002, 1, 50);
    open();
    int teams = 0;
    for (const auto end = now + 100 * 15; now < end; ++now) {
        peer.frames.clear();
        game.tick();
        const auto team = last<wire::SNewCustomer>();
        for (const auto& guest : team.customer_datas()) report(guest, 2), ++teams;
    }
    EXPECT_NEAR(teams, 104, 1) << "salt and savour, 2 % each";
}

TEST_F(RestaurantTest, SkillsAtWorkBringMoreGuestsWhoWaitLongerPayMoreAndPraiseMore) {
    constexpr int firstPlayer = 100001, manager = 6001, chef = 6005, waiter = 6007;
    struct Skill {
        int pet_id, skill_id, value;
    };
    static constexpr Skill skills[] = {
        {waiter, 11, 20},   // seconds of patience
        {waiter, 12, 100},  // percent more patience
        {waiter, 13, 150},  // the chance of a good review
        {manager, 14, 10},  // more gold for a dish
        {manager, 15, 50},  // percent more gold for a dish
        {manager, 18, 96},  // percent more guests, beside the 4 for their tastes
        {chef, 14, 1000},   // a manager's skill does nothing at the stove
    };
    for (const auto& [slot, pet] : {std::pair(1, manager), {2, chef}, {3, waiter}}) setPet(slot, pet);
    game.happen(firstPlayer, [](Visit& visit) {
        for (const Skill& skill : skills) {
            auto& learned = *ownPet(visit.player, skill.pet_id).add_skill_datas();
            learned.set_skill_id(skill.skill_id);
            learned.set_x(skill.value);
        }
    });
    sell(20002, 1, 50);
    open();
    int guests = 0, rating = 0;
    for (const auto end = now + 50 * 15; now < end; ++now) {
        peer.frames.clear();
        game.tick();
        const auto team = last<wire::SNewCustomer>();
        for (const auto& guest : team.customer_datas()) {
            EXPECT_GE(guest.patience_time(), (10 + 20) * 2);
            report(guest, 1, 0);
            rating = last<wire::SChangeGjs>().gjs();
            ++guests;
        }
    }
    EXPECT_NEAR(guests, 100, 1);
    EXPECT_EQ(books().turnover(), guests * (90 + tip));
    EXPECT_NEAR(rating, 150, 30);
}

// A refused request leaves everything as it was, also when the fault is in its last piece.
TEST_F(RestaurantTest, OnlyOwnPiecesAreMoved) {
    const auto before = ask<wire::SGetMainSceneInfo>(wire::CGetMainSceneInfo());
    wire::CSetAdorns request;
    auto& moved = *request.add_cell_adorn_datas() = before.cell_datas(0);
    moved.set_n(2);
    auto& other = *request.add_cell_adorn_datas() = before.cell_datas(1);
    const std::pair<const char*, void (*)(wire::AdornData&)> cases[] = {
        {"somebody else's", [](wire::AdornData& piece) { piece.set_id(12345); }},
        {"outside", [](wire::AdornData& piece) { piece.set_m(9); }},
        {"nowhere", [](wire::AdornData& piece) { piece.set_state(7); }},
        {"no direction", [](wire::AdornData& piece) { piece.set_direction(0); }},
    };
    for (const auto& [what, spoil] : cases) {
        other = before.cell_datas(1);
        spoil(other);
        EXPECT_NE(ask<wire::SSetAdorns>(request).ret(), wire::SUCCESS) << what;
    }
    EXPECT_EQ(ask<wire::SGetMainSceneInfo>(wire::CGetMainSceneInfo()).SerializeAsString(), before.SerializeAsString());

    other = before.cell_datas(1);
    other.set_state(2);
    EXPECT_EQ(ask<wire::SSetAdorns>(request).ret(), wire::SUCCESS);
    EXPECT_EQ(ask<wire::SGetAllAdorn>(wire::CGetAllAdorn()).adorn_datas(0).id(0), other.id());
}

TEST_F(RestaurantTest, BadgesBringAPetOnce) {
    const auto exchange = [this](int pet_id) {
        wire::CPetExchange request;
        request.set_pet_id(pet_id);
        return ask<wire::SPetExchange>(request).ret();
    };
    constexpr int cheap = 6010, notOffered = 6016, firstPlayer = 100001;
    EXPECT_EQ(exchange(cheap), wire::CURRENCY_NOT_ENOUGH);
    game.happen(firstPlayer, [](Visit& visit) { give(visit, PROP_ZELK_COIN_ID, 2000); });
    EXPECT_EQ(exchange(cheap), wire::SUCCESS);
    EXPECT_EQ(last<wire::SNewPet>().pet_data().pet_id(), cheap);
    EXPECT_EQ(last<wire::SPropChange>().prop_data().num(), 1980);
    EXPECT_NE(exchange(cheap), wire::SUCCESS);
    EXPECT_NE(exchange(notOffered), wire::SUCCESS);
}

TEST_F(RestaurantTest, GuestsNeitherPayMoreThanTheyHaveNorHurry) {
    hireStaff();
    game.happen(peer.player_id, [](Visit& visit) {  // a dish too good for this street
        visit.player.mutable_recipes(0)->mutable_food_datas(0)->set_score(1604);
    });
    sell(20002, 1, 650);
    open();
    const auto guest = nextTeam().customer_datas(0);
    EXPECT_LT(report(guest, 1).customer_datas(0).add_gold(), guest.wallet());
    wire::CDelMainMenu removal;
    removal.mutable_main_menu()->set_menu_id(20002);
    ask<wire::SDelMainMenu>(removal);
    EXPECT_EQ(report(guest, 1).customer_datas(0).ret(), wire::BAD_REQUEST) << "nor for what is gone";
    sell(20002, 1, 650);

    open();
    ++now;
    game.tick();
    EXPECT_THAT(messages(), Not(Contains("SNewCustomer")));
    EXPECT_EQ(nextTeam().customer_datas_size(), 1);

    TestPeer elsewhere;
    const auto send = [&](const google::protobuf::Message& request) {
        game.receive(elsewhere,
                     {std::uint16_t(wire::numberOf(*request.GetDescriptor())), 0, request.SerializeAsString()});
    };
    const auto teams = [&] {
        return std::ranges::count(elsewhere.frames, wire::game_cmd::SNewCustomer, &net::Frame::number);
    };
    wire::CSetBusiness opening;
    opening.set_business(true);
    wire::CLogin again;
    again.set_user_id(peer.account.user_id);
    send(again);
    send(opening);
    ++now;
    game.tick();
    EXPECT_EQ(teams(), 0) << "nor after a new login";
    now += 60;
    game.tick();
    EXPECT_EQ(teams(), 1);
}

TEST_F(RestaurantTest, ASeasoningIsListedOnce) {
    game.happen(peer.player_id, [](Visit& visit) {
        give(visit, 59002, 10);
        grant(visit, RW_MATERIALS, 850012, -1);
    });
    for (const auto& [second, code] :
         {std::pair(850011, wire::BAD_REQUEST), {850012, wire::BAD_REQUEST}, {850021, wire::SUCCESS}}) {
        wire::CDevelopmentMenu development;
        development.set_menu_id(20002);
        development.set_gird_id(1);
        for (const int material : {800031, 800201}) development.add_material_data()->set_material_id(material);
        for (const int seasoning : {850011, second}) {
            auto& relish = *development.add_relish_data();
            relish.set_material_id(seasoning);
            relish.set_num(1);
        }
        EXPECT_EQ(ask<wire::SDevelopmentMenu>(development).ret(), code) << second;
    }
}

TEST_F(RestaurantTest, ADishComesOnTheMenuOnlyWhileItsMaterialsKeep) {
    const auto sellWith = [this](int secondsLeft) {
        game.happen(peer.player_id, [&](Visit& visit) {
            for (auto& stock : *visit.player.mutable_materials()) {
                stock.set_time(game.now() - 60);
                stock.set_num(60 + secondsLeft);
            }
        });
        return sell(20002, 1, 50);
    };
    EXPECT_EQ(sellWith(0), wire::MATERIAL_NOT_ENOUGH);
    EXPECT_EQ(sellWith(1), wire::SUCCESS);
}

TEST_F(RestaurantTest, NothingIsKeptOrPassedOnAtAnySize) {
    wire::CSendToGuild line;
    for (int count = 0; count < 120; ++count) *line.mutable_chat_message()->mutable_talk() += "멍";
    EXPECT_EQ(ask<wire::SSendToGuild>(line).chat_message().talk(), line.chat_message().talk());
    *line.mutable_chat_message()->mutable_talk() += "!";
    EXPECT_FALSE(ask<wire::SSendToGuild>(line).has_chat_message());

    wire::CAddMainMenu padded;
    auto& entry = *padded.mutable_main_menu();
    entry.set_menu_id(20002);
    entry.set_gird_id(1);
    entry.GetReflection()->MutableUnknownFields(&entry)->AddLengthDelimited(99, std::string(100'000, 'x'));
    EXPECT_EQ(ask<wire::SAddMainMenu>(padded).ret(), wire::SUCCESS);
    EXPECT_LT(game.players.load(peer.player_id).menu(0).ByteSizeLong(), 20u);

    wire::CUpdateCustomer crowd;
    for (int count = 0; count < 5000; ++count) crowd.add_customer_datas();
    EXPECT_EQ(ask<wire::SUpdateCustomer>(crowd).customer_datas_size(), 0);

    Session& session = *game.session(peer.player_id);
    for (int count = 0; count < 20; ++count) session.send(wire::game_cmd::SMailList, std::string(1 << 20, 'x'));
    EXPECT_THAT(session.outbox.unacknowledged(), SizeIs(Lt(10u)));
    for (int count = 0; count < 5000; ++count) session.send(wire::game_cmd::SMailList, std::string(300, 'x'));
    EXPECT_THAT(session.outbox.unacknowledged(), SizeIs(Lt(1000u)));
}

TEST_F(RestaurantTest, IconsComeWithPetsAndSkinsAndEndInTime) {
    const auto wear = [&](int icon) {
        wire::CSetIcon request;
        request.set_icon(icon);
        return ask<wire::SSetIcon>(request).ret();
    };
    game.happen(peer.player_id, [](Visit& visit) {
        grant(visit, RW_ICON_RIM, 600101, 1);
        for (int times = 0; times < 2; ++times) grant(visit, RW_ICON, 30001, 60);
    });
    for (const int icon : {6005, 6007, 600101, 30001}) EXPECT_EQ(wear(icon), wire::SUCCESS) << icon;
    now += 60;
    game.tick();
    EXPECT_THAT(messages(), Not(Contains("SChangeIcon")));
    now += 60;
    game.tick();
    EXPECT_EQ(last<wire::SChangeIcon>().icon_id(), 6001);
    EXPECT_EQ(game.players.load(peer.player_id).info().icon_id(), 6001);
    EXPECT_EQ(wear(30001), wire::NOT_OWNED);
}

}  // namespace
