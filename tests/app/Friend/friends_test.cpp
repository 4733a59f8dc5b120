#include <gmock/gmock.h>

#include "Played.h"
#include "adorn.pb.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/EscapeKey.h"
#include "app/Friend/FDSearchCenter.h"
#include "app/Friend/FDSearchPath.h"
#include "app/Friend/FriendActions.h"
#include "app/Friend/FriendCellLayer.h"
#include "app/MapTile/MainMapListener.h"
#include "app/Ways.h"
#include "app/net/ErrorText.h"
#include "app/net/NetEngine.h"
#include "app/texts/ChatTexts.h"
#include "app/texts/FriendTexts.h"
#include "chat.pb.h"
#include "engine/scene/Loop.h"
#include "friend.pb.h"
#include "mail.pb.h"
#include "menu.pb.h"
#include "scene.pb.h"
#include "server/adorns.h"
#include "server/chat.h"
#include "server/friends_save.pb.h"
#include "server/levels.h"
#include "server/lists.h"
#include "server/neighbours.h"
#include "server/newplayer.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace testing;

namespace {

constexpr int fineRice = 800032;

template <class Request>
Request about(int player_id) {
    Request request;
    if constexpr (requires { request.add_player_id(0); }) request.add_player_id(player_id);
    if constexpr (requires { request.add_friend_ids(0); }) request.add_friend_ids(player_id);
    if constexpr (requires { request.add_player_ids(0); }) request.add_player_ids(player_id);
    if constexpr (requires { request.set_friend_id(0); }) request.set_friend_id(player_id);
    return request;
}

struct FriendsTest : Played {
    const texts::Friends& words() const { return Language->friend_; }

    std::vector<int> village() {
        std::vector<int> ids;
        server.happen(playerId(), [&](Visit& visit) { ids = neighbours(visit.transaction); });
        return ids;
    }
    // Returns a change that gives a player a running restaurant: a copy of this neighbour's.
    std::function<void(save::Player&)> takesOver(int neighbour) {
        return [copy = server.record(neighbour)](save::Player& player) {
            const auto info = player.info();
            *(player = copy).mutable_info() = info;
        };
    }
    void befriend(const std::vector<int>& neighbours) {
        askFriendship(neighbours);
        settle();
        ASSERT_TRUE(playUntil([&] { return FriendData->friend_list.size() >= neighbours.size(); }, 60));
    }
    void answer(bool yes) {
        tap(yes ? "Button_YES" : "Button_NO");
        pass(1);
    }
    void search(const std::string& key) {
        type("TextField_1", key);
        tap("Button_add");
        settle();
    }
    void openCardOf(const std::string& name) { tap(within(rowWith("ScrollView_5", name), "Image_head")); }
    void visitFromCard() {
        tap("Image_friendship/Button_visit");
        settle();
        ASSERT_TRUE(playUntil([] { return FDSearchCenter->isOpen(); }));
    }
    static void openCard(int friend_id) {
        ScreenLayer::open<FriendCellLayer>(*FriendData->getFriendData(friend_id), FriendDataModule::friendsTab);
    }
    void visit(int friend_id) {
        openCard(friend_id);
        visitFromCard();
    }
    void goHome() {
        tap("Node_top_friendr/Button_visit");
        ASSERT_TRUE(playUntil([] { return CTSearchCenter->isOpen(); }));
    }
    const MailDataModule::Mail* mailFrom(const std::string& sender) {
        const auto mail = std::ranges::find(MailData->mail_list, sender, &MailDataModule::Mail::sender);
        return mail == MailData->mail_list.end() ? nullptr : &*mail;
    }
};

TEST_F(FriendsTest, TwoPlayersFromFindingEachOtherToParting) {
    Player& mia = join("미아네");
    server.edit(mia.id, takesOver(village()[2]));
    server.happen(playerId(), [](Visit& visit) { grant(visit, RW_MATERIALS, fineRice, -1); });

    tap("Button_friend");
    tap("Image_add2");
    search("미아네");
    tap("Button_friendadd");
    settle();
    EXPECT_EQ(mia.next<wire::SNewVerifyFriend>().friend_data().name(), restaurantName);
    wire::CVerifyFriends yes;
    yes.add_verify_datas()->set_player_id(playerId());
    yes.mutable_verify_datas(0)->set_state(friendship::accepted);
    ASSERT_EQ(mia.ask<wire::SVerifyFriends>(yes).ret(), wire::SUCCESS);

    // Mia writes to the player, and sends him a friendship point.
    wire::CSendToPlayer hello;
    hello.set_chat_player_id(playerId());
    hello.mutable_chat_message()->set_talk("안녕!");
    hello.mutable_chat_message()->set_player_name("이장님");
    mia.ask<wire::SSendToPlayer>(hello);
    mia.ask<wire::SSendFriendPoint>(about<wire::CSendFriendPoint>(playerId()));
    waitFor("Image_friend_dot");
    tap("Image_friend2");
    tap("ScrollView_5/Button_chat");
    EXPECT_EQ(text("FileNode_player/Text_name") + text("FileNode_player/Text_wenzi"), "미아네안녕!");
    type("TextField_1", "hi");
    tap("Button_unlock");
    waitFor("FileNode_me");
    EXPECT_EQ(mia.next<wire::SSendToPlayer>().chat_message().talk(), "hi");
    tap("Node_window/Button_guanbi");
    EXPECT_FALSE(shows("ScrollView_5/Button_chat")) << "it is read";

    openCardOf("미아네");
    for (int claimThenGive = 0; claimThenGive < 2; ++claimThenGive) tap("Image_friendship/Button_friendgold"), settle();
    EXPECT_EQ(RoleData->player_info.friend_point, 1);
    EXPECT_EQ(mia.next<wire::SNewGiveFriendPoint>().friend_id(), playerId());
    EXPECT_FALSE(FriendData->checkHomeSceneRedPoint());

    // A visit to her restaurant: she wishes for a material, and sells a dish.
    wire::CAddNeedMaterial wish;
    wish.set_material_id(fineRice);
    ASSERT_EQ(mia.ask<wire::SAddNeedMaterial>(wish).ret(), wire::SUCCESS);
    visitFromCard();
    EXPECT_EQ(text("Text_namefd"), "미아네");
    tap("sButton_give");
    EXPECT_TRUE(shows("Image_wantitemicon"));
    tap("Image_giveitembg");
    tap("Image_pinzhi1");
    pressEscape();
    EXPECT_FALSE(shows("Image_chosen")) << "Escape takes the choice back";
    tap("Image_pinzhi1");
    tapAt({5, 5});  // only its button closes the list
    tap("Button_sure");
    settle();
    EXPECT_FALSE(shows("Image_wantitemicon"));
    EXPECT_EQ(mia.next<wire::SNewMail>().mail_info().sender(), restaurantName);
    tap("Button_close");

    tap("sButton_sale");
    tap("Image_itemaddMe");
    tap("Button_onsale");
    EXPECT_THAT(dialogs.back(), HasSubstr("친구네에")) << "not on the own menu";
    answer(true);
    settle();
    ASSERT_THAT(sent<wire::CAddFoodSale>(), SizeIs(1)) << toasts.back();
    const int menu_id = sent<wire::CAddFoodSale>().at(0).menu_id();
    const auto amount = [this](const char* name) {
        std::string digits = text(name);
        std::erase(digits, ',');
        return std::stoll(digits);
    };
    const auto income = amount("Text_foodprofit_M") + amount("Text_shopadd_M");
    EXPECT_TRUE(MenuData->findMenu(menu_id)->consignor);
    tap("Button_close");
    goHome();
    MailData->setMailList({});
    jump(hour + 1);
    ASSERT_TRUE(playUntil([&] { return mailFrom("미아네"); }));
    EXPECT_EQ(mailFrom("미아네")->rewards.at(0), (Reward{RW_PROP, PROP_GOLD_ID, income}));
    EXPECT_FALSE(MenuData->findMenu(menu_id)->consignor);

    // Once the friendship has ended and she is blocked, nothing from her comes through.
    openCard(mia.id);
    tap("Image_friendship/Button_del");
    answer(true);
    answer(true);
    settle();
    EXPECT_THAT(FriendData->friend_list, IsEmpty());
    EXPECT_EQ(mia.next<wire::SReleiveFriend>().friend_id(), playerId());
    EXPECT_EQ(mia.ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId())).ret(), wire::HAS_PLAYER_BLACK_LIST);
    EXPECT_EQ(mia.ask<wire::SGetFriendScene>(about<wire::CGetFriendScene>(playerId())).ret(), wire::NOT_FRIENDS);
    mia.send(hello);
    restartClient();
    EXPECT_EQ(FriendData->black_list.at(0).name, "미아네");
    Ways::friendChat(mia.id);
    EXPECT_FALSE(showsText("안녕!"));
}

TEST_F(FriendsTest, WhatComesDuringAVisitBelongsToTheOwnRestaurant) {
    constexpr int plant = 1010703;
    const int host = village()[1];
    befriend({host});
    const auto own = CTAdornData->OnMap_Adorn_Data;
    visit(host);
    const auto shown = CTAdornData->OnMap_Adorn_Data;
    const int newId = own.rbegin()->first + 1;
    ASSERT_TRUE(shown.contains(newId) && shown.contains(newId + 1)) << "each restaurant counts its pieces by itself";
    server.happen(playerId(), [](Visit& visit) {
        wire::SNewAdorn arrival;
        *arrival.add_adorn_datas() = newAdorn(visit.player, plant);
        put(visit.player, {plant, 3, 1, 1});
        *arrival.add_adorn_datas() = *visit.player.adorns().rbegin();
        visit.push(arrival);
    });
    pass(1);
    EXPECT_EQ(CTAdornData->OnMap_Adorn_Data.size(), shown.size());
    EXPECT_EQ(CTAdornData->OnMap_Adorn_Data.at(newId + 1).config_id, shown.at(newId + 1).config_id);
    goHome();
    EXPECT_EQ(CTAdornData->OnMap_Adorn_Data.size(), own.size() + 1);
    EXPECT_THAT(CTAdornData->getBagsId(plant, 1), ElementsAre(newId));
}

TEST_F(FriendsTest, TenVisitsLeaveTheOwnRestaurantAsItWas) {
    const auto room = [] {
        std::vector<std::array<int, 4>> pieces{
            {CTTileData->Tile_M, CTTileData->Tile_N, int(CTTileData->Prop_info.size())}};
        for (const auto& [id, adorn] : CTAdornData->OnMap_Adorn_Data)
            pieces.push_back({id, adorn.config_id, adorn.m, adorn.n});
        return pieces;
    };
    editRecord(takesOver(village()[1]));
    ASSERT_TRUE(playUntil([] { return !CTSearchCenter->teams().empty(); }));
    const auto before = room();
    const auto hosts = village();
    befriend(hosts);
    toasts.clear();
    for (int i = 0; i < 10; ++i) {
        visit(hosts[i]);
        EXPECT_FALSE(CTSearchCenter->isOpen());
        EXPECT_EQ(FDSearchPath->staffFigures().size(), FriendData->Home_MsgData->friend_team.size());
        ASSERT_TRUE(playUntil([] { return !FDSearchCenter->teams().empty(); }));
        if (i % 4 == 1) goHome();  // the others lead from one friend straight to the next
    }
    EXPECT_THAT(toasts, IsEmpty());
    EXPECT_EQ(room(), before);
    EXPECT_TRUE(FDSearchCenter->teams().empty() && FDSearchPath->staffFigures().empty());
    const int sold = RoleData->player_info.sale_food_num;
    EXPECT_TRUE(playUntil([&] { return RoleData->player_info.sale_food_num > sold; }, 180));
}

TEST_F(FriendsTest, TheListComesUpAgainAndAgainOnAVisitAndNothingOfTheVisitComesHome) {
    const auto hosts = village();
    befriend({hosts[0], hosts[1]});
    tap("Button_friend");
    CTJianBaoData->addJianBaoLayer();
    const auto announced = [&](const char* news) {
        server.happen(playerId(), [=](Visit& visit) { announce(visit, chats::shout, news); });
        pass(1);
        return shows("FileNode_announcement");
    };
    EXPECT_TRUE(announced("abc"));
    visit(hosts[0]);
    EXPECT_FALSE(announced("def")) << "it waits at home";
    EXPECT_FALSE(shows("CTJianBaoLayer")) << "the own restaurant's report";

    tap("Image_showenvironment");
    tap("Node_bottom_friend/Button_up");
    tap("Button_guanbi");
    waitUntilGone("ScrollView_5");
    tap("Node_bottom_friend/Button_up");
    visit(hosts[1]);
    waitFor("Node_bottom_friend/Button_up");

    EXPECT_TRUE(CTTileData->cell(CTWallData->entryCell())->Nature_Gird->isVisible());
    tap("Image_showcomfort");
    tap("Image_showwall");
    EXPECT_TRUE(shows("HJ") && shows("SS") && CTWallData->Down_Wall_See);
    tap("Node_top_friendr/Button_visit");
    pass(3);
    ASSERT_TRUE(canTap("Button_friend"));
    EXPECT_FALSE(shows("HJ") || shows("SS") || CTWallData->Down_Wall_See);
    EXPECT_EQ(text("Text_announcement_M"), "    abc    def");
}

TEST_F(FriendsTest, VisitsAndGrowthLeaveThePlayersViewAlone) {
    const auto hosts = village();
    befriend({hosts[3]});
    const double first = MainMapListener->getMapScale();
    for (double x = 200; x < 1000 && MainMapListener->getMapScale() == first; x += 40)  // somebody may be in the way
        engine::Loop::current()->dispatcher.wheel({x, 250}, -2);
    const double chosen = MainMapListener->getMapScale();
    ASSERT_LT(chosen, first);
    visit(hosts[3]);
    EXPECT_EQ(MainMapListener->getMapScale(), chosen);
    goHome();
    pass(1);
    const int room = CTTileData->Tile_M;
    give(PROP_SCENE_EXP_ID, ConfigData->st_res_lv.find(RoleData->player_info.ct_level)->res_exp);
    ASSERT_TRUE(playUntil([&] { return CTTileData->Tile_M > room && CTSearchCenter->isOpen(); }));
    EXPECT_EQ(MainMapListener->getMapScale(), chosen);
}

TEST_F(FriendsTest, LevelsReachedOnAVisitAreCelebratedAtHome) {
    const int room = CTTileData->Tile_M;
    befriend({village()[3]});
    openCard(village()[3]);
    server.happen(playerId(), [](Visit& visit) { gainSceneExp(visit, 2000); });
    pass(3);
    visitFromCard();
    server.happen(playerId(), [](Visit& visit) { gainExp(visit, 2000); });
    pass(3);
    EXPECT_FALSE(shows("Button_OK") || shows("AtlasLabel_newLevel"));
    goHome();
    EXPECT_GT(CTTileData->Tile_M, room) << "it has grown meanwhile, and not before his eyes";
    waitFor("Button_OK");
    tap("Button_OK");
    waitFor("AtlasLabel_newLevel");
}

TEST_F(FriendsTest, AFriendsGuestsEatAndLeaveWithoutAWordToTheServer) {
    befriend({village()[3]});
    visit(village()[3]);
    const auto reports = sent<wire::CUpdateCustomer>().size();
    int id = 0;
    const auto somebodyPays = [&] {
        for (const auto& [group_id, team] : FDSearchCenter->teams())
            if (team.anyIs(Customer::paying, Customer::paying)) id = group_id;
        return id != 0;
    };
    ASSERT_TRUE(playUntil(somebodyPays, 120));
    EXPECT_TRUE(playUntil([&] { return !FDSearchCenter->findGuest(id); }, 60));
    EXPECT_EQ(sent<wire::CUpdateCustomer>().size(), reports);
}

TEST_F(FriendsTest, WhereAWaiterHasNoPlaceToStandGuestsWaitInTheDoor) {
    const int host = village()[3];
    befriend({host});
    server.edit(host, [](save::Player& player) {
        eraseIf(*player.mutable_adorns(), [](const auto& piece) {
            return ConfigData->st_res_furniture.at(piece.config_id()).furniture_type == FURNITURE_STOVE;
        });
    });
    visit(host);
    EXPECT_EQ(toasts.back(), words().friend_err_adorn);
    tap("Button_OK");
    const auto somebodyIs = [](Customer::Stage stage) {
        return std::ranges::any_of(FDSearchCenter->teams(),
                                   [=](const auto& entry) { return entry.second.anyIs(stage, stage); });
    };
    ASSERT_TRUE(playUntil([&] { return somebodyIs(Customer::entering); }, 60));
    pass(20);
    EXPECT_FALSE(somebodyIs(Customer::ordered));
    goHome();
}

TEST_F(FriendsTest, AVisitThatIsRefusedKeepsTheHost) {
    const auto hosts = village();
    befriend({hosts[0], hosts[1]});
    server.edit(hosts[1], [](save::Player& player) { player.clear_menu(); });
    visit(hosts[0]);
    for (const int asked : {hosts[0], hosts[1]}) {
        openCard(asked);
        tap("Image_friendship/Button_visit");
        settle();
        EXPECT_EQ(toasts.back(), asked == hosts[0] ? words().is_on_friend_home : words().friend_not_open);
        tapAt({20, 400});
    }
    tap("Button_friendgold");
    settle();
    EXPECT_THAT(sent<wire::CSendFriendPoint>().at(0).friend_ids(), ElementsAre(hosts[0]));
    EXPECT_TRUE(FDSearchCenter->isOpen());

    tap("Button_del");
    answer(true);
    answer(false);
    settle();
    EXPECT_FALSE(shows("sButton_sale") || shows("Button_friendgold"));
    pressBack();
    EXPECT_TRUE(playUntil([] { return CTSearchCenter->isOpen(); })) << "Escape leads home";
}

TEST_F(FriendsTest, WhoHasToWaitForHisNextSaleHearsItBeforeHeChoosesADish) {
    const auto hosts = village();
    befriend({hosts[0]});
    server.happen(playerId(), [](Visit& visit) { visit.saved<save::Host>().set_sent_dish_on(visit.game.today() - 2); });
    visit(hosts[0]);
    tap("sButton_sale");
    tap("Image_itemaddMe");
    EXPECT_EQ(dialogs.back(), *error_message_string(wire::SALE_TOMORROW));
    tap("Button_OK");
    jump(day);
    tap("Image_itemaddMe");
    EXPECT_TRUE(shows("Button_onsale"));
}

TEST_F(FriendsTest, AGivenMaterialComesOnTopOfTheStock) {
    Player& mia = join("미아네");
    mia.ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    answerRequests({mia.id}, friendship::accepted);
    settle();
    server.happen(mia.id, [](Visit& visit) { grant(visit, RW_MATERIALS, fineRice, -1); });
    server.happen(playerId(), [](Visit& visit) { grant(visit, RW_MATERIALS, fineRice, 5 * day); });
    auto gift = about<wire::CGiveMaterial>(playerId());
    gift.set_material_id(fineRice);
    for (const auto answer : {wire::SUCCESS, wire::MATERIAL_GIVEN})
        EXPECT_EQ(mia.ask<wire::SGiveMaterial>(gift).ret(), answer);
    tap("Button_mail");
    tap("Button_sure");
    settle();
    EXPECT_NEAR(MenuData->getMaterialUseLimitTime(fineRice), 6 * day, 60);
}

TEST_F(FriendsTest, TenPointsADayEachWay) {
    befriend(village());
    tap("Button_friend");
    const auto press = [&](const char* button) { tap(button), settle(); };
    press("Button_receive");
    EXPECT_EQ(toasts.back(), words().not_get_point);
    for (const int points : {10, 20}) {
        press("Button_giveback");
        toasts.clear();
        pass(10);
        EXPECT_THAT(toasts, SizeIs(AllOf(Gt(0u), Lt(4u)))) << "each neighbour answers in his own time";
        pass(35);
        press("Button_receive");
        EXPECT_EQ(RoleData->player_info.friend_point, points);
        EXPECT_THAT(texts("Text_num1"), ElementsAre("12", "10", "10"));
        press("Button_giveback");
        EXPECT_EQ(toasts.back(), words().seed_max_point);
        NetEngine->sendMessage(about<wire::CSendFriendPoint>(village().back()));
        settle();
        EXPECT_EQ(FriendData->My_Seed_Num, 10) << "the server keeps the limit too";
        EXPECT_EQ(dialogs.back(), words().seed_max_point);
        tap("Button_OK");
        jump(day);
        settle();
        EXPECT_THAT(texts("Text_num1"), ElementsAre("12", "0", "0"));
    }
}

TEST_F(FriendsTest, ThanksThatComeAfterMidnightTakeNothingFromTheNewDay) {
    befriend(village());
    jumpTo({2024, 5, 15, 23, 59, 50});
    settle();
    tap("Button_friend");
    for (const int points : {10, 20}) {
        tap("Button_giveback");
        settle();
        pass(45);  // beyond midnight
        EXPECT_EQ(server.world().players.saved<save::Friends>(playerId()).points_waiting_size(), points);
    }
}

TEST_F(FriendsTest, EveryPointThatWasSentArrivesTenADay) {
    Player &mia = join("미아네"), &nabi = join("나비네"), &coco = join("코코네");
    for (Player* asker : {&mia, &nabi, &coco}) asker->ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    answerRequests({mia.id, nabi.id, coco.id}, friendship::accepted);
    settle();
    for (int sent = 0; sent < 22; ++sent) {
        EXPECT_EQ(mia.ask<wire::SSendFriendPoint>(about<wire::CSendFriendPoint>(playerId())).ret(), wire::SUCCESS);
        jump(day);
        settle();
    }
    tap("Button_friend");
    const auto claim = [this] {
        tap("Button_receive");
        settle();
        return RoleData->player_info.friend_point;
    };
    EXPECT_EQ(claim(), 10);
    EXPECT_THAT(texts("Text_num1"), ElementsAre("3", "10", "0"));
    jump(day);
    settle();
    EXPECT_EQ(claim(), 20);

    mia.ask<wire::SDelFriends>(about<wire::CDelFriends>(playerId()));
    settle();
    EXPECT_EQ(RoleData->player_info.friend_point, 20) << "no way round the ten";
    jump(day);
    settle();
    for (Player* giver : {&nabi, &coco}) giver->ask<wire::SSendFriendPoint>(about<wire::CSendFriendPoint>(playerId()));
    settle();
    claimPoints({nabi.id});
    settle();
    EXPECT_EQ(RoleData->player_info.friend_point, 21) << "the old friend's keep out of the others' way";
    EXPECT_EQ(claim(), 24) << "what the old friend had sent comes along";
    EXPECT_THAT(texts("Text_num1"), ElementsAre("2", "4", "0"));
}

TEST_F(FriendsTest, ARealFriendGetsAPointBeforeTheNeighbours) {
    befriend(village());
    Player& mia = join("미아네");
    mia.ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    tap("Button_friend");
    answerRequests({mia.id}, friendship::accepted);
    settle();
    tap("Button_giveback");
    settle();
    EXPECT_EQ(mia.next<wire::SNewGiveFriendPoint>().friend_id(), playerId());
}

TEST_F(FriendsTest, ARequestWhoseSenderHasBlockedOneIsGone) {
    Player &mia = join("미아네"), &nabi = join("나비네");
    for (Player* asker : {&mia, &nabi}) asker->ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    tap("Button_friend");
    tap("Image_apply2");
    ASSERT_THAT(texts("ScrollView_5/Text_name_M"), SizeIs(2));
    const auto block = [&](Player& asker) {
        wire::CAddBlackList request;
        request.add_black_datas()->set_player_id(playerId());
        asker.ask<wire::SAddBlackList>(request);
    };
    block(mia);
    pass(1);
    EXPECT_THAT(texts("ScrollView_5/Text_name_M"), ElementsAre("나비네"));

    // The player refuses the request while the news of the block is still on its way.
    network.holdsReplies = true;
    block(nabi);
    tap("Button_reject");
    network.holdsReplies = false;
    settle();
    EXPECT_THAT(FriendData->verify_list, IsEmpty());
    EXPECT_THAT(dialogs, IsEmpty());
}

TEST_F(FriendsTest, TheRequestThatAFullListDropsLeavesTheScreen) {
    server.happen(playerId(), [](Visit& visit) {
        for (int asker = 1; asker <= 200; ++asker)
            visit.saved<save::Friends>().add_askers(
                newPlayer(visit.transaction, "손님" + std::to_string(asker)).player_id);
    });
    restartClient();
    EXPECT_EQ(FriendData->verify_list.front().name, "손님1");
    join("미아네").ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    settle();
    EXPECT_EQ(FriendData->verify_list.size(), 200u);
    EXPECT_EQ(FriendData->verify_list.front().name, "손님2");
    EXPECT_EQ(FriendData->verify_list.back().name, "미아네");
}

TEST_F(FriendsTest, WhoseHostEndsTheFriendshipIsToldAndStaysAGuest) {
    Player& mia = join("미아네");
    server.edit(mia.id, takesOver(village()[2]));
    mia.ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    answerRequests({mia.id}, friendship::accepted);
    settle();
    visit(mia.id);
    tap("sButton_give");
    waitFor("Image_giveitembg");
    mia.ask<wire::SDelFriends>(about<wire::CDelFriends>(playerId()));
    waitUntilGone("Image_giveitembg");
    EXPECT_EQ(toasts.back(), words().host_left("미아네"));
    EXPECT_FALSE(shows("sButton_give") || shows("sImage_headkuang"));
    EXPECT_TRUE(FDSearchCenter->isOpen());
    goHome();
}

TEST_F(FriendsTest, AFriendWhoPartsEndsOnlyTheTalkWithHim) {
    Player &mia = join("미아네"), &nabi = join("나비네");
    for (Player* asker : {&mia, &nabi}) asker->ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    answerRequests({mia.id, nabi.id}, friendship::accepted);
    settle();
    tap("Button_friend");
    openCardOf("미아네");
    tap("Image_friendship/Button_chat");
    type("TextField_1", "점심");
    nabi.ask<wire::SDelFriends>(about<wire::CDelFriends>(playerId()));
    settle();
    EXPECT_EQ(text("TextField_1"), "점심");
    mia.ask<wire::SDelFriends>(about<wire::CDelFriends>(playerId()));
    settle();
    EXPECT_FALSE(shows("TextField_1"));
    EXPECT_EQ(toasts.back(), Language->chatui.not_friends);
}

TEST_F(FriendsTest, ANeighbourBringsWhatIsWishedForAndAFriendsNewNameAndLevelShowAtOnce) {
    Player &mia = join("미아네"), &nabi = join("나비네");
    for (Player* asker : {&mia, &nabi}) asker->ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    answerRequests({mia.id}, friendship::accepted);
    befriend({village()[0], village()[1]});
    server.give(mia.id, PROP_PINK_DIAMOND_ID, 1000);
    wire::CSetName name;
    name.set_name("새미아네");
    ASSERT_EQ(mia.ask<wire::SSetName>(name).ret(), wire::SUCCESS);
    settle();
    EXPECT_EQ(FriendData->getFriendData(mia.id)->name, "새미아네");
    server.give(mia.id, PROP_EXP_ID, 5000);
    server.give(nabi.id, PROP_PINK_DIAMOND_ID, 1000);
    name.set_name("새나비네");
    ASSERT_EQ(nabi.ask<wire::SSetName>(name).ret(), wire::SUCCESS);
    settle();
    EXPECT_GT(FriendData->getFriendData(mia.id)->level, 1);
    ASSERT_THAT(FriendData->verify_list, SizeIs(1));
    EXPECT_EQ(FriendData->verify_list[0].name, "새나비네") << "who still waits for an answer";

    MailData->setMailList({});
    for (const int material : {fineRice, fineRice + 10, fineRice + 20}) {
        wire::CAddNeedMaterial wish;
        wish.set_material_id(material);
        NetEngine->sendMessage(wish);
        settle();
    }
    const auto brought = [] {
        return std::ranges::count_if(MailData->mail_list, [](const auto& mail) {
            return !mail.rewards.empty() && mail.rewards[0].reward_type == RW_MATERIALS;
        });
    };
    jump(hour);
    pass(2);
    EXPECT_EQ(brought(), 2) << "one from each neighbour a day";
    jump(day);
    pass(2);
    EXPECT_EQ(brought(), 3);
}

TEST_F(FriendsTest, ATypedKeyNeverMeansTheWrongPlayer) {
    tap("Button_friend");
    tap("Image_blacklist2");
    const std::pair<std::string, std::string> cases[] = {
        {"", words().text_nil},
        {restaurantName, words().not_add_self},
        {"0" + std::to_string(playerId()), words().not_add_self},
        {std::to_string((1LL << 32) + village()[0]), words().not_find_friend},
        {"아무도없는이름입니다", words().not_find_black},
    };
    for (const auto& [typed, toast] : cases) {
        search(typed);
        EXPECT_EQ(toasts.back(), toast) << typed;
    }
    for (int twice = 0; twice < 2; ++twice) search(std::to_string(village()[0]));
    EXPECT_THAT(texts("ScrollView_5/Text_name_M"), ElementsAre("콩콩분식"));
    tap("Button_blacklistdel");
    answer(true);
    settle();
    EXPECT_THAT(FriendData->black_list, IsEmpty());

    join("Mia");
    tap("Image_add2");
    search("mIA");
    EXPECT_EQ(text("Image_bg2/Text_name_M"), "Mia");
}

TEST_F(FriendsTest, RequestsAreAnsweredAndTickedFriendsDeleted) {
    Player &first = join("하나"), &second = join("둘"), &third = join("셋");
    for (Player* asker : {&first, &second, &third}) asker->ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId()));
    EXPECT_EQ(first.ask<wire::SAddFriend>(about<wire::CAddFriend>(playerId())).ret(), wire::HAS_VERIFY_FRIEND);
    waitFor("Image_friend_tip");
    tap("Button_friend");
    tap("Image_apply2");
    openCardOf("둘");
    tap("Button_friendreject");
    tap("Button_sure");
    tap("Image_friend2");
    EXPECT_THAT(texts("ScrollView_5/Text_name_M"), ElementsAre("하나", "셋"));

    tap("Button_add");
    tap(within(rowWith("ScrollView_5", "셋"), "Image_chosen"));
    first.ask<wire::SDelFriends>(about<wire::CDelFriends>(playerId()));
    pass(1);
    EXPECT_TRUE(shows("Image_gou")) << "the tick stays with its friend";
    tap("Button_giveback");
    answer(true);
    pressEscape();
    pass(1);
    EXPECT_TRUE(FriendData->getFriendData(third.id) && !shows("Button_NO")) << "the player thought better of it";
    tap("Button_giveback");
    answer(true);
    answer(false);
    settle();
    EXPECT_EQ(third.next<wire::SReleiveFriend>().friend_id(), playerId());
    EXPECT_TRUE(FriendData->friend_list.empty() && FriendData->black_list.empty());
}

}  // namespace
