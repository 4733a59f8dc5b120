// The running restaurant against a scripted server: what guests and staff do, and what the server is told.
#include <set>

#include "ClientTest.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/StoryData.h"
#include "app/Define.h"
#include "app/EscapeKey.h"
#include "app/MapTile/MainMapLayer.h"
#include "app/MapTile/MainMapListener.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/public/Announcements.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/StaffTexts.h"
#include "engine/Random.h"
#include "engine/ui/Bars.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int manager = 1, chef = 2, waiter = 3;
constexpr int paid = 1, gone = 2;
constexpr int stew = 20001, price = 200;  // the stew takes ten seconds to cook
using Ids = std::vector<int>;

struct BusinessTest : ClientTest {
    BusinessTest() {
        seedRandom(7);
        useGameFiles();
        Language.load();
        ConfigData->init();
        MenuData->init();
        StoryData->init();
        logIn();
        player.guide = 10000;
        player.chapter_id = player.ct_level = 1;
        auto opened = std::make_shared<wire::SSetBusiness>();
        opened->set_business(true);
        server.answers["CSetBusiness"] = opened;
        server.afterHandling = [this](const net::Frame& frame) {
            if (frame.number == wire::numberOf<wire::CUpdateCustomer>()) settle(sent<wire::CUpdateCustomer>().back());
        };
        furnish();
        offerStew();
        employ({manager, chef, waiter});
        loop.enterScene(make<MainMapLayer>());
        pass(3);
        MainMapListener->UpdataPosMap();
    }
    ~BusinessTest() override {
        for (const std::string& line : log.lines) EXPECT_THAT(line, testing::Not(testing::HasSubstr("error in")));
        loop.clear();
        files = Files();
    }

    // A room of 8 × 8 cells with two stoves, and a table each for one, two and four guests.
    static void furnish() {
        CTTileData->Tile_M = CTTileData->Tile_N = 8;
        int id = 0;
        const auto put = [&id](int config_id, int m, int n, int direction = 1) {
            ++id;
            CTAdornData->OnMap_Adorn_Data[id] = {
                .id = id, .config_id = config_id, .m = m, .n = n, .direction = direction};
        };
        for (int cell = 0; cell < 64; ++cell) put(1010101, cell / 8 + 1, cell % 8 + 1);
        put(1010801, 9, 5, 4);
        put(1010402, 1, 1);
        put(1010401, 1, 5);
        put(1010301, 6, 1);
        put(1010203, 4, 4, 2);
        put(1010202, 3, 8, 2);
        put(1010201, 4, 1);
    }
    static void offerStew() {
        wire::UnlockMenuData recipe;
        recipe.set_menu_id(stew);
        recipe.set_level(1);
        recipe.set_unlock_num(1);
        auto& dish = *recipe.add_food_datas();
        dish.set_menu_id(stew);
        dish.set_gird_id(1);
        dish.set_colour(50);
        dish.set_score(50);
        MenuData->addUnlockMenuData(recipe);
        MenuData->mainMenuData[stew] = {stew, 1, price};
    }
    // Gives these jobs to the pets 6001, 6002 and so on. A 0 leaves a place empty.
    void employ(const std::vector<int>& jobs) {
        std::vector<wire::PetJob> places;
        for (const int job : jobs) {
            wire::PetJob& place = places.emplace_back();
            place.set_gird_id(int(places.size()));
            place.set_job(job);
            if (!job) continue;
            place.mutable_pet_data()->set_pet_id(6000 + place.gird_id());
            place.mutable_pet_data()->set_own_id(player.player_id);
            place.mutable_pet_data()->set_cur_capacity(10);
        }
        PetManagerData->initPetTeam(places);
        CTSearchPath->UpdataHeroTeam();
    }

    using Change = std::function<void(wire::CustomerRecord&)>;
    Ids arrive(int size, const Change& change = {}) {
        wire::SNewCustomer party;
        Ids ids;
        for (const int group_id = last_id + 1; std::ssize(ids) < size;) {
            auto& guest = *party.add_customer_datas();
            guest.set_id(ids.emplace_back(++last_id));
            guest.set_group_id(group_id);
            guest.set_model_id(5001);
            guest.set_menu_id(stew);
            guest.set_gird_id(1);
            guest.set_wallet(price);
            guest.set_patience_time(300);
            if (change) change(guest);
        }
        receive(party);
        return ids;
    }
    void settle(const wire::CUpdateCustomer& request) {
        wire::SUpdateCustomer answer;
        for (const auto& report : request.customer_datas()) {
            auto& reply = *answer.add_customer_datas();
            reply.set_id(report.id());
            reply.set_state(report.state());
            if (report.state() != paid) continue;
            reply.set_ret(paymentCode);
            reply.set_gjs(report.gjs());
            reply.set_add_gold(takings);
        }
        server.push(answer);
    }
    // The ids of the guests in each report of this state.
    std::vector<Ids> reportsOf(int state) const {
        std::vector<Ids> all;
        for (const auto& request : sent<wire::CUpdateCustomer>()) {
            if (request.customer_datas(0).state() != state) continue;
            all.emplace_back();
            for (const auto& report : request.customer_datas()) all.back().push_back(report.id());
        }
        return all;
    }

    static Customer& guest(int id) { return *CTSearchCenter->findGuest(id); }
    testing::AssertionResult reaches(int id, Customer::Stage stage) {
        return playUntil([=] { return CTSearchCenter->findGuest(id) && guest(id).stage >= stage; }, 120);
    }
    // Waits until all guests have gone, and checks that nothing is left of them.
    testing::AssertionResult allGo() {
        auto went = playUntil([] { return GuestData->GukeTeamMsg.empty() && CTSearchCenter->teams().empty(); }, 240);
        pass(0.5);
        EXPECT_EQ(tablesHeld(), 0);
        EXPECT_THAT(GuestData->GukeTalkData, IsEmpty());
        EXPECT_THAT(GuestData->BuysMenuData, IsEmpty());
        EXPECT_FALSE(CTSearchPath->checkSonForSound());
        EXPECT_EQ(figures(), CTSearchPath->staffFigures().size());
        EXPECT_FALSE(shows("Image_dish"));
        return went;
    }
    static CTPropNode& tableOf(int id) {
        return *std::ranges::find(CTSearchPath->tables(), guest(id).team.group_id(), &TableSlot::index)->node;
    }
    static int tablesHeld() { return int(std::ranges::count_if(CTSearchPath->tables(), &TableSlot::index)); }
    static std::size_t figures(const Node& node = *CTTileData->TileMapUI) {
        std::size_t count = dynamic_cast<const CTPersonNode*>(&node) != nullptr;
        for (const auto& child : node.children()) count += figures(*child);
        return count;
    }
    static CTPersonNode& staff(std::size_t number) { return *CTSearchPath->staffFigures().at(number); }
    void touch(const CTPersonNode& figure) { tapAt(figure.toWorld({0, 70})); }

    decltype(RoleData->player_info)& player = RoleData->player_info;
    int last_id = 0, paymentCode = wire::SUCCESS, takings = 80;
};

TEST_F(BusinessTest, AGuestTakesALargerTableWhereNoneHasHisSize) {
    for (const auto& item : std::vector(CTTileData->Prop_info)) {
        if (item->node->type_id == FURNITURE_TABLE && item->node->prop_id != 1010203) item->node->removeProp();
    }
    arrive(1);
    ASSERT_TRUE(reaches(1, Customer::finished));
    EXPECT_EQ(tableOf(1).size_type, 4);
    EXPECT_TRUE(allGo());
}

TEST_F(BusinessTest, APartyIsSeatedServedBilledTogetherAndReportedGone) {
    ASSERT_TRUE(player.business);
    const Ids party = arrive(3, [](auto& guest) {
        if (guest.id() == 2) guest.set_colour(51), guest.set_comfort(9999);
        if (guest.id() == 3) guest.set_colour(50), guest.set_patience_time(5);
    });
    ASSERT_TRUE(reaches(3, Customer::ordered));
    EXPECT_EQ(tableOf(1).size_type, 4);
    pass(6);
    EXPECT_EQ(staff(1).actName(), "cook");
    EXPECT_EQ(guest(2).sitter->bubble(), GuestBubble::waiting);
    EXPECT_EQ(guest(2).sitter->actName(), "sithappy01");
    EXPECT_EQ(guest(3).sitter->actName(), "sitangry02");
    ASSERT_TRUE(playUntil([] { return staff(2).actName().starts_with("serve"); }));
    ASSERT_TRUE(reaches(1, Customer::finished));
    EXPECT_EQ(tablesHeld(), 1) << "he waits for the others";

    ASSERT_TRUE(reaches(1, Customer::leaving));
    EXPECT_EQ(tablesHeld(), 0);
    std::vector<std::pair<int, int>> scores;
    const auto checkout = sent<wire::CUpdateCustomer>().at(0);
    for (const auto& report : checkout.customer_datas()) scores.emplace_back(report.gjs(), report.vip_range());
    EXPECT_EQ(scores, (std::vector<std::pair<int, int>>{{10, 8}, {7, 6}, {9, 7}}));
    EXPECT_EQ(checkout.speed(), 6);
    Ids comments;
    for (const auto& entry : GuestData->findTalk(1)->talkData) comments.push_back(entry.talk_type);
    EXPECT_EQ(comments, (Ids{2, 3, 4, 5, 6, 7}));
    EXPECT_TRUE(GuestData->MenuSXData[stew][1][0]);
    const auto report = CTJianBaoData->getValueForNum();
    EXPECT_EQ(report[customers::ENVIRONMENT], 10);
    EXPECT_NEAR(report[customers::WAITING], 6.67, 0.01);
    EXPECT_EQ(dynamic_cast<DigitLabel&>(waitFor("AtlasLabel_gold")).text(), "/80");

    ASSERT_TRUE(allGo());
    EXPECT_THAT(reportsOf(paid), ElementsAre(party));
    EXPECT_THAT(reportsOf(gone), ElementsAre(party));
    EXPECT_THAT(GuestData->MenuTalkData[stew], SizeIs(3));
    ASSERT_THAT(GuestData->BuysMenuCellData, SizeIs(3));
    const SoldDish& sale = GuestData->BuysMenuCellData.front();
    EXPECT_EQ(std::tuple(sale.sale_gold, sale.all_people_Money, sale.add_gold), std::tuple(price, 30, 80));
    EXPECT_GT(sale.cb_gold, 0);
}

TEST_F(BusinessTest, GuestsCallNoPriceTooDearThatTheOwnerIsAdvisedToAsk) {
    struct {
        int mushrooms, score, asked;  // a mushroom costs 40 gold
        bool isTooDear;
    } const cases[] = {
        {1, 50, 72, false},    {1, 50, 73, true},    // 72 is the price for its grade
        {9, 50, 360, false},   {9, 50, 361, true},   // the ingredients cost more than the price for the grade
        {1, 1025, 220, false}, {1, 1025, 431, true}  // the dish is worth 430, though not every guest has that much
    };
    const auto complaints = ConfigData->st_customer_comment.find(5001, customers::COMMENT_PRICE, 1);
    for (const auto& [mushrooms, score, asked, isTooDear] : cases) {
        FoodData& dish = MenuData->unlockMenuData.at(stew).food_datas.at(1);
        dish.materials = {{800285, mushrooms}};
        dish.score = score;
        MenuData->mainMenuData.at(stew).sale_gold = asked;
        arrive(1, [&](auto& guest) { guest.set_wallet(asked); });
        ASSERT_TRUE(reaches(last_id, Customer::ordered));
        const auto& said = GuestData->findTalk(last_id)->talkData;
        const auto onPrice = std::ranges::find(said, customers::COMMENT_PRICE, &CustomerTalkEntry::talk_type);
        ASSERT_NE(onPrice, said.end());
        EXPECT_EQ(std::ranges::count(complaints, onPrice->comment, &CustomerCommentRow::comment) > 0, isTooDear)
            << asked;
        ASSERT_TRUE(allGo());
    }
}

TEST_F(BusinessTest, WhatIsPaidBeyondTheMenuCountsAsPrice) {
    takings = price;
    arrive(1);
    ASSERT_TRUE(allGo());
    const SoldDish& sale = GuestData->BuysMenuCellData.at(0);
    EXPECT_EQ(sale.sale_gold - sale.cb_gold - sale.all_people_Money, takings);
}

// The server charges what was on the menu when it sent the guest.
TEST_F(BusinessTest, AGuestOnHisWayGetsWhatHeCameFor) {
    for (const int instead : {price - 1, price + 1}) {
        arrive(1);
        const auto menu = std::exchange(MenuData->mainMenuData, {{20002, {20002, 1, instead}}});
        ASSERT_TRUE(reaches(last_id, Customer::ordered));
        EXPECT_EQ(std::tuple(guest(last_id).menu_id, guest(last_id).food_gold), std::tuple(stew, price));
        MenuData->mainMenuData = menu;
        ASSERT_TRUE(allGo());
        EXPECT_THAT(reportsOf(paid).back(), ElementsAre(last_id));
    }
}

// The guest orders at the first price that he can pay, as the server expects.
TEST_F(BusinessTest, WhoIsExpectedWithTooLittleOrdersOnceTheMenuHasSomethingForHim) {
    const auto offer = [this](int price) {
        wire::SSetMainMenuSale sale;
        sale.set_ret(wire::SUCCESS);
        sale.mutable_main_menu()->set_menu_id(stew);
        sale.mutable_main_menu()->set_gird_id(1);
        sale.mutable_main_menu()->set_sale_gold(price);
        receive(sale);
    };
    offer(price + 50);
    arrive(1);
    for (const int asked : {price + 20, price - 10, price - 20, price + 50}) offer(asked);
    ASSERT_TRUE(reaches(1, Customer::ordered));
    EXPECT_EQ(guest(1).food_gold, price - 10);
}

TEST_F(BusinessTest, TheEarningsOfAPartyDoNotStartOnTopOfEachOther) {
    arrive(4);
    ASSERT_TRUE(reaches(1, Customer::paying));
    std::set<const Node*> risen;
    EXPECT_TRUE(playUntil([&] {
        std::vector<const Node*> lines;
        for (const auto& overhead : CTTileData->TileMapUI->fields.get<Node*>("Overheads", nullptr)->children()) {
            for (const auto& part : overhead->children())
                if (part->name() == "Node_earnings") lines.push_back(part.get());
        }
        for (const Node* line : lines) {
            if (!risen.insert(line).second) continue;
            for (const Node* other : lines) {
                const Vec2 apart = line->worldPosition() - other->worldPosition();
                EXPECT_TRUE(other == line || std::abs(apart.x) > 90 || std::abs(apart.y) > 22);
            }
        }
        return risen.size() == 12;
    }));
}

TEST_F(BusinessTest, APartyWalksInLineHoweverLongFramesAre) {
    const Ids party = arrive(4);
    do step(1);
    while (!CTSearchCenter->findGuest(party.back()) || !guest(party.back()).walker->isVisible());
    constexpr double cell = 44.7;
    for (std::size_t i = 1; i < party.size(); ++i) {
        const Vec2 apart = guest(party[i - 1]).walker->position() - guest(party[i]).walker->position();
        EXPECT_NEAR(apart.length(), cell, 1) << "behind guest " << i;
    }
}

TEST_F(BusinessTest, WhoIsTurnedAwaySaysWhyAndIsReportedOnce) {
    const auto turnedAway = [&](int size, GuestBubble why) {
        server.handled.clear();
        const Ids party = arrive(size);
        ASSERT_TRUE(reaches(party.back(), Customer::leaving));
        EXPECT_EQ(guest(party.back()).walker->bubble(), why);
        ASSERT_TRUE(allGo());
        EXPECT_THAT(reportsOf(gone), ElementsAre(party));
        EXPECT_THAT(reportsOf(paid), IsEmpty());
    };
    turnedAway(8, GuestBubble::noTable);
    player.chapter_id = 10;  // its guests expect charm, which this staff lacks
    turnedAway(2, GuestBubble::refused);
    EXPECT_THAT(dialogs, IsEmpty());
    player.chapter_id = 1;
    employ({manager, chef});
    turnedAway(2, GuestBubble::refused);
    EXPECT_THAT(dialogs, IsEmpty()) << "nobody is interrupted";
    Announcements->showNext();
    MenuData->mainMenuData.clear();
    turnedAway(1, GuestBubble::refused);
    Announcements->showNext();
    ASSERT_THAT(dialogs, SizeIs(2));
    EXPECT_EQ(dialogs[0].msg, Language->petManage.manage_not_staff);
    EXPECT_EQ(dialogs[1].msg, Language->petManage.manage_not_menu);
}

TEST_F(BusinessTest, APartyDoesWithoutThoseWhoCannotPay) {
    for (const Ids& penniless : {Ids{0}, Ids{2}, Ids{0, 1, 2}}) {
        server.handled.clear();
        Ids paying;
        const Ids party = arrive(3, [&](auto& guest) {
            if (std::ranges::count(penniless, guest.id() - guest.group_id())) return guest.set_wallet(price - 1);
            guest.set_menu_id(20002);  // not on the menu: he takes what is
            paying.push_back(guest.id());
        });
        if (!paying.empty()) {
            ASSERT_TRUE(reaches(paying.back(), Customer::eating));
            EXPECT_EQ(tablesHeld(), 1);
            EXPECT_THAT(reportsOf(gone), IsEmpty());
            EXPECT_FALSE(GuestData->findTalk(party[penniless[0]])->SmellData.is_gold_OK);
        }
        ASSERT_TRUE(allGo());
        EXPECT_EQ(reportsOf(paid), std::vector<Ids>(paying.empty() ? 0 : 1, paying));
        EXPECT_THAT(reportsOf(gone), ElementsAre(party));
    }
}

TEST_F(BusinessTest, RefusedPaymentsAndSenselessPartiesBlockNobody) {
    paymentCode = wire::NOT_FIND_NPC_ID;
    const Ids refused = arrive(2), crowd = arrive(9), faceless = arrive(1, [](auto& guest) { guest.set_model_id(0); });
    arrive(0);
    arrive(1, [](auto& guest) { guest.set_id(2), guest.set_group_id(2); });  // he is here already
    ASSERT_TRUE(allGo());
    EXPECT_THAT(reportsOf(gone), ElementsAre(crowd, faceless, refused));
    EXPECT_THAT(GuestData->BuysMenuCellData, IsEmpty());
}

TEST_F(BusinessTest, NoDishIsLostWithThePetThatHadIt) {
    const auto leavesWhile = [&](std::size_t pet, const char* pose, const std::vector<int>& rest) {
        const Ids party = arrive(2);
        ASSERT_TRUE(playUntil([&] { return staff(pet).actName().starts_with(pose); }, 60));
        employ(rest);
        EXPECT_THAT(CTSearchPath->staffFigures(), SizeIs(2));
        pass(60);
        EXPECT_EQ(guest(party[0]).stage, rest[0] ? Customer::ordered : Customer::paying);
        employ({manager, chef, waiter});
        ASSERT_TRUE(allGo());
        EXPECT_EQ(reportsOf(paid).back(), party);
    };
    leavesWhile(1, "cook", {manager, 0, waiter});
    leavesWhile(2, "serve", {manager, chef});
    leavesWhile(2, "serve", {0, chef, waiter});
}

TEST_F(BusinessTest, GuestsWaitForAWayAndStayOnATableThatIsTurned) {
    const int id = arrive(1).front();
    ASSERT_TRUE(reaches(id, Customer::ordered));
    CTPropNode& table = tableOf(id);
    table.changeMyFix();
    pass(3);
    EXPECT_TRUE(guest(id).sitter->isShown());
    EXPECT_EQ(guest(id).sitter->bubble(), GuestBubble::waiting);

    const auto around = table.getWrapToAbs();
    for (const TilePoint cell : around) CTTileData->cell(cell)->index = 1;
    pass(40);
    EXPECT_EQ(guest(id).stage, Customer::ordered);
    for (const TilePoint cell : around) CTTileData->cell(cell)->index = 0;
    ASSERT_TRUE(allGo());
    EXPECT_THAT(reportsOf(paid), SizeIs(1));
}

TEST_F(BusinessTest, AGuestWhoseTableIsPutAwayStaysInSight) {
    const int id = arrive(1).front();
    ASSERT_TRUE(reaches(id, Customer::ordered));
    EXPECT_FALSE(guest(id).walker->isShown());
    tableOf(id).removeFromParent();
    pass(0.1);
    EXPECT_TRUE(guest(id).walker->isShown());
    ASSERT_TRUE(allGo());
    EXPECT_THAT(reportsOf(paid), SizeIs(1));
}

TEST_F(BusinessTest, ClosingLeavesNothingAndOpeningAgainReportsWhoWasThere) {
    const auto fill = [&] {
        server.handled.clear();
        const int id = arrive(2).front();
        ASSERT_TRUE(reaches(id, Customer::eating));
        arrive(1);
        pass(2);
        arrive(1);
    };
    fill();
    CTSearchCenter->OpenSearchPath();
    ASSERT_TRUE(allGo());
    EXPECT_THAT(reportsOf(paid), ElementsAre(Ids{1})) << "his dish stands before him";
    EXPECT_THAT(reportsOf(gone), ElementsAre(Ids{2, 3, 4}));
    EXPECT_THAT(sent<wire::CSetBusiness>(), IsEmpty());
    EXPECT_THAT(toasts, ElementsAre(Language->is_on_open));

    auto refusal = std::make_shared<wire::SSetBusiness>();
    refusal->set_ret(wire::BAD_REQUEST);
    const auto opened = std::exchange(server.answers["CSetBusiness"], refusal);
    CTSearchCenter->CloseSearchPath(true);
    CTSearchCenter->OpenSearchPath();
    EXPECT_EQ(figures(), 3u);
    pass(1);
    EXPECT_EQ(figures(), 0u);
    EXPECT_FALSE(CTSearchCenter->isOpen());

    server.answers["CSetBusiness"] = opened;
    CTSearchCenter->OpenSearchPath();
    fill();
    player.business = false;  // as long as the server hasn't confirmed the opening
    receive(wire::SKickOff());
    EXPECT_EQ(figures(), 0u);
    ASSERT_TRUE(allGo());
    EXPECT_THAT(server.handled, IsEmpty());
}

TEST_F(BusinessTest, WhoHasHisDishPaysOnceHoweverTheRoomIsTornDown) {
    const std::function<void()> ways[] = {
        [] { CTSearchCenter->OpenSearchPath(); },                             // the room is built anew
        [] { QvEventCenter->DispichEvent(QvEvent::CloseBusiness, false); }};  // before the room grows, or for a visit
    Ids verdicts;
    QvEventCenter->RegisterEvent(QvEvent::addGukeVipLayer, this, [&] {
        const int id = verdicts.emplace_back(GuestData->GukeVipData.value().id());
        EXPECT_EQ(GuestData->findTalk(id)->talkData.back().talk_type, customers::COMMENT_VISIT);
    });
    for (const auto& tearDown : ways) {
        for (int stage = Customer::ordered; stage <= Customer::billed; ++stage) {
            if (!CTSearchCenter->isOpen()) CTSearchCenter->OpenSearchPath();
            pass(1);
            server.handled.clear();
            verdicts.clear();
            const int sold = player.sale_food_num;
            const Ids party = arrive(2, [](auto& guest) { guest.set_is_vip(true); });
            ASSERT_TRUE(reaches(party.back(), Customer::Stage(stage)));
            Ids owing;
            for (const int id : party)
                if (guest(id).stage >= Customer::eating) owing.push_back(id);
            for (int beforeTheAnswer = 0; beforeTheAnswer < 2; ++beforeTheAnswer) tearDown();
            pass(1);
            EXPECT_EQ(reportsOf(paid), std::vector<Ids>(owing.empty() ? 0 : 1, owing)) << "at stage " << stage;
            EXPECT_EQ(player.sale_food_num - sold, std::ssize(owing));
            EXPECT_TRUE(owing.empty() || GuestData->BuysMenuCellData.front().id == owing.back());
            EXPECT_EQ(verdicts, owing);
            EXPECT_THAT(GuestData->GukeTalkData, IsEmpty());
        }
    }
}

TEST_F(BusinessTest, ARestaurantWhoseDoorIsBlockedStaysClosed) {
    CTTileData->cell({8, 5})->index = 1;
    CTSearchCenter->OpenSearchPath();
    EXPECT_FALSE(player.business);
    const int id = arrive(1).front();
    EXPECT_THAT(toasts, ElementsAre(Language->open_lose));
    EXPECT_FALSE(sent<wire::CSetBusiness>().back().business());
    EXPECT_THAT(CTSearchPath->staffFigures(), IsEmpty());
    ASSERT_TRUE(reaches(id, Customer::leaving));
    EXPECT_EQ(guest(id).walker->bubble(), GuestBubble::noTable);
}

TEST_F(BusinessTest, TheReportComesEveryFiveMinutesWithThePeriodThatHasEnded) {
    std::vector<int> counted;
    QvEventCenter->RegisterEvent(QvEvent::addJianBaoLayer, this, [&] { counted.push_back(CTJianBaoData->Guke_Num); });
    arrive(2);
    pass(305);
    EXPECT_THAT(counted, IsEmpty());
    pass(320);
    EXPECT_THAT(counted, ElementsAre(2, 0));
}

TEST_F(BusinessTest, AGuestCommentsTellsHisStoryOnceAndAVipShowsHisBill) {
    watch(QvEvent::addGukeVipLayer);
    takings = -35;
    server.answers["CCurTalkNpc"] = std::make_shared<wire::SCurTalkNpc>();
    arrive(1, [](auto& guest) { guest.set_story_id(2001), guest.set_is_vip(true); });
    ASSERT_TRUE(reaches(1, Customer::ordered));
    pass(3);
    EXPECT_EQ(guest(1).sitter->bubble(), GuestBubble::story);
    tap("Image_bg");
    EXPECT_EQ(StoryNode->last_story_id, 2001);
    EXPECT_EQ(StoryNode->last_npc_id, 1);
    StoryNode->clearStory();
    touch(*guest(1).sitter);
    EXPECT_EQ(text("Text_1_M"), GuestData->findTalk(1)->talkData.back().comment);

    ASSERT_TRUE(reaches(1, Customer::leaving));
    EXPECT_EQ(guest(1).walker->bubble(), GuestBubble::paying);
    EXPECT_THAT(events, SizeIs(1));
    EXPECT_EQ(GuestData->GukeVipData.value().id(), 1);
    EXPECT_EQ(dynamic_cast<DigitLabel&>(waitFor("AtlasLabel_gold")).text(), ".35");
}

TEST_F(BusinessTest, AWorkersWordsStandBesideTheRingRoundHim) {
    PetManagerData->PetTeam.front().talkData.push_back({"11:45", "배고파요", 1});
    touch(staff(0));
    const auto placeOf = [this](const char* name) { return find(name).toWorld().apply(find(name).area()); };
    pass(0.5);
    const Rect words = placeOf("Text_1_M");
    for (const char* button : {"Image_managerbg", "Image_cookbg", "Image_waiterbg", "Button_sure"})
        EXPECT_FALSE(words.intersects(placeOf(button))) << button;
    EXPECT_TRUE((Rect{0, 0, loop.screenSize().width, loop.screenSize().height}.contains({words.x, words.top()})));
}

TEST_F(BusinessTest, APiecesRingTakesThePlaceOfTheStaffs) {
    touch(staff(0));
    ASSERT_TRUE(shows("Button_leave"));
    CTTileData->Prop_info.front()->node->addCircleNode();  // as the prompt does when a piece can be upgraded
    EXPECT_FALSE(shows("Button_leave"));

    CTTileData->closeRing();
    touch(staff(0));
    ASSERT_TRUE(shows("Button_leave"));
    const FurnitureRow& plant = ConfigData->st_res_furniture.at(1010703);
    FurnitureData->setSavePre({plant.furniture_type, plant.furniture_id, 1, 0});
    QvEventCenter->DispichEvent(QvEvent::AddPreviewNode);
    EXPECT_FALSE(shows("Button_leave"));
}

TEST_F(BusinessTest, TheMapIsDraggedByWhoeverStandsThereAndATapMeansTheOneInFront) {
    CTPersonNode &desk = staff(0), &server = staff(2);
    Node& map = *CTTileData->TileMapUI;
    const Vec2 before = map.worldPosition(), start = server.toWorld({0, 40});
    dragAt(start, start + Vec2{60, 0});
    EXPECT_NE(map.worldPosition(), before);
    EXPECT_FALSE(shows("Button_leave"));

    server.setPosition(map.fromWorld(desk.worldPosition()));
    server.setZ(desk.parent()->z() + 10'000);
    touch(server);
    EXPECT_TRUE(shows("Image_waiterbg/Image_chosen"));
    EXPECT_FALSE(shows("Image_managerbg/Image_chosen"));

    server.setPosition(server.position() + Vec2{30, -10});
    step();
    EXPECT_EQ(CTTileData->CirclePerson->position(), (server.position() + Vec2{0, 50})) << "it follows him";
}

TEST_F(BusinessTest, TheRingKeepsTheRulesOfTheStaff) {
    const auto& say = Language->petManage;
    const auto answerTo = [&](std::size_t pet, const char* control, Vec2 beside = {}) {
        toasts.clear();
        dialogs.clear();
        tapAt({5, 5});
        touch(staff(pet));
        tapAt(middleOf(control) + beside);
        return !toasts.empty() ? toasts.back() : !dialogs.empty() ? dialogs.back().msg : "";
    };
    EXPECT_EQ(answerTo(0, "Image_managerbg"), say.on_was_job);
    EXPECT_EQ(answerTo(0, "Image_cookbg"), say.manager_not_change);
    EXPECT_EQ(answerTo(0, "Button_leave"), say.manage_not_leave);
    EXPECT_EQ(answerTo(1, "Image_waiterbg"), say.need_one_cook);
    EXPECT_EQ(answerTo(1, "Button_leave"), say.need_one_cook);
    EXPECT_EQ(answerTo(2, "Image_cookbg"), say.need_one_fuwu);
    employ({manager, chef, waiter, waiter});
    EXPECT_EQ(answerTo(1, "Image_waiterbg"), say.need_one_cook);
    employ({manager, chef, waiter, chef, waiter});
    EXPECT_EQ(answerTo(4, "Image_cookbg"), say.not_enough_cook);
    EXPECT_THAT(sent<wire::CChangeJob>(), IsEmpty());

    auto changed = std::make_shared<wire::SChangeJob>();
    changed->set_gird_id(2);
    changed->set_job(waiter);
    server.answers["CChangeJob"] = changed;
    EXPECT_EQ(answerTo(1, "Image_waiterbg"), say.is_put_fuwu(ConfigData->st_pet.find(6002)->pet_name));
    dialogs.back().callback(true);
    pass(0.5);
    EXPECT_EQ(sent<wire::CChangeJob>().at(0).gird_id(), 2);
    EXPECT_FALSE(shows("Button_leave"));
    EXPECT_EQ(staff(1).employee().pet_id, 6004) << "the other chef has taken the larger stove";

    for (int step = 0; step < 20; ++step) Loop::current()->dispatcher.wheel({100, 600}, -0.5);
    EXPECT_EQ(answerTo(0, "Button_leave", {-28, 0}), say.manage_not_leave) << "small, but large enough for a finger";
    touch(staff(0));
    ASSERT_TRUE(shows("Button_leave"));
    pressEscape();
    EXPECT_FALSE(shows("Button_leave"));
    touch(staff(0));
    ASSERT_TRUE(shows("Button_leave"));
    CTSearchCenter->CloseSearchPath();
    step();
    EXPECT_FALSE(shows("Button_leave"));
}

TEST(Service, TimesAndChances) {
    using namespace customers;
    EXPECT_EQ(secondsOfService(10, 60, 180, 0, 3), 9);
    EXPECT_EQ(secondsOfService(10, 60, 180, 20, 3), 7);
    EXPECT_EQ(secondsOfService(10, 0, 0, 0, 3), 10);
    EXPECT_EQ(secondsOfService(3, 120, 205, 0, 1), 1);
    EXPECT_EQ((Ids{percentPutOff(30, 100), percentPutOff(99.5, 100), percentPutOff(0, 100), percentPutOff(0, 0)}),
              (Ids{70, 0, 100, 0}));
    EXPECT_EQ((std::vector{guestStep(80), staffStep(100), staffStep(101)}), (std::vector{0.25, 0.0, 0.5}));
}

}  // namespace
