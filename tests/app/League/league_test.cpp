#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/DataCenter/MailData.h"
#include "app/Language.h"
#include "app/Ways.h"
#include "app/texts/LeagueTexts.h"
#include "engine/ui/Bars.h"
#include "league.pb.h"
#include "server/recipes.h"
#include "server/world.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// The first day's theme asks for this recipe in slot 4, and likes sweet from 4 to 6.
constexpr int wanted = 20002, wantedSlot = 4, bestScore = 99998;  // the grade above would earn no stars

struct Cook : Played {
    explicit Cook(Beginning beginning = {}) : Played(std::move(beginning)) {
        editRecord([this](save::Player& player) {
            player.mutable_restaurant()->set_level(8);
            player.clear_recipes();
            auto& recipe = *player.add_recipes() = newRecipe(server.world().tables, wanted);
            recipe.set_unlock_num(2);
            recipe.mutable_food_datas(0)->set_sweet(0);
            recipe.mutable_food_datas(0)->set_salty(0);
            auto& best = *recipe.add_food_datas() = recipe.food_datas(0);
            best.set_gird_id(2);
            best.set_name("걸작");
            best.set_score(bestScore);
            best.set_sweet(6);
        });
    }
    void submit(const std::string& dish) {
        tap("FileNode_add4/Image_add");
        tap(within(rowWith("ScrollView_1", dish), "Button_add"));
        tap("Button_sure");
        waitFor("AtlasLabel_score");
    }
    std::vector<std::string> prizes() const {
        std::vector<std::string> found;
        for (const auto& mail : MailData->mail_list) {
            if (mail.title == "요리 대회") found.push_back(mail.context);
        }
        return found;
    }
};

struct CookAnywhere : Cook, testing::WithParamInterface<const char*> {
    CookAnywhere() : Cook({.timeZone = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(League, CookAnywhere, testing::Values("KST-9", "HST10"));

TEST_P(CookAnywhere, TheDaysBestTryIsRankedAndPaidOnceInTheEvening) {
    tap("Button_more");
    tap("Button_msls");
    EXPECT_FALSE(shows("Text_rank_M"));
    submit("걸작");
    EXPECT_EQ(find<engine::DigitLabel>("AtlasLabel_score").text(), "149/997");
    EXPECT_EQ(text("FileNode_item/Text_add_M"), "+50%");
    tap("Button_sure");
    EXPECT_EQ(text("Text_starnum_M"), "5");
    EXPECT_EQ(text("Text_rank_M"), "1");
    EXPECT_GT(DyLeague->infoData.rank_count, 1);

    submit(ConfigData->st_menu.at(wanted).menu_name);
    tap("Button_sure");
    EXPECT_EQ(text("Text_score_M"), "149,997");
    tap("Button_guanbi");

    jumpTo({2024, 5, 15, 21, 0, 5});
    restartClient();
    EXPECT_THAT(prizes(), testing::UnorderedElementsAre(HasSubstr("1위"), HasSubstr("별 5개")));
    Ways::league();
    EXPECT_EQ(toasts.back(), Language->leagueui.not_open_league);

    jumpTo({2024, 5, 16, 22, 0, 0});
    server.restart();
    restartClient();
    EXPECT_EQ(prizes().size(), 2u);
    EXPECT_EQ(DyLeague->infoData.score, 0);
}

TEST_F(Cook, WhatTheJudgesLikeShowsInPipsOfTwoLevels) {
    Ways::league();
    std::vector<double> widths;
    for (const auto& part : find<engine::Node>("Image_condition1").children()) {
        if (part->name() == "pip") widths.push_back(part->scale().x);
    }
    EXPECT_THAT(widths, ElementsAre(0.5, 1)) << "4 to 6";
}

TEST_F(Cook, WhoStaysPastMidnightGetsTheNewTheme) {
    jumpTo({2024, 5, 15, 23, 59, 50});
    restartClient();
    const int before = DyLeague->infoData.theme_id;
    pass(15);
    EXPECT_EQ(DyLeague->infoData.theme_id, before + 1);
}

TEST_F(Cook, APageLeftOpenOvernightShowsTheNewThemeAndTakesDishesForIt) {
    constexpr int tomorrowsDish = 20004;  // in slot 3
    editRecord([&](save::Player& player) { *player.add_recipes() = newRecipe(server.world().tables, tomorrowsDish); });
    Ways::league();
    tap("FileNode_add4/Image_add");
    const std::string before = text("Text_tittle_M");
    jumpTo({2024, 5, 16, 9, 30, 0});
    settle();
    EXPECT_FALSE(shows("ScrollView_1")) << "the dishes for yesterday's slot";
    EXPECT_NE(text("Text_tittle_M"), before);
    tap("FileNode_add3/Image_add");
    tap("Button_add");
    tap("Button_sure");
    waitFor("AtlasLabel_score");
    EXPECT_GT(DyLeague->infoData.score, 0);
}

TEST_F(Cook, WhoIsOvertakenReadsHisNewPlace) {
    Player& rival = join("맞수");
    server.edit(rival.id, [&](save::Player& player) {
        player.mutable_restaurant()->set_level(8);
        *player.mutable_recipes() = record().recipes();
    });
    Ways::league();
    submit(ConfigData->st_menu.at(wanted).menu_name);
    tap("Button_sure");
    const int place = std::stoi(text("Text_rank_M"));
    wire::CThemeLeagueSubmit best;
    best.add_food_datas()->set_menu_id(wanted);
    best.mutable_food_datas(0)->set_gird_id(2);
    best.mutable_food_datas(0)->set_pos(wantedSlot);
    EXPECT_EQ(rival.ask<wire::SThemeLeagueSubmit>(best).rank(), 1);
    pass(1);
    EXPECT_EQ(text("Text_rank_M"), std::to_string(place + 1));
    submit("걸작");
    tap("Button_sure");
    EXPECT_EQ(text("Text_rank_M"), "2") << "the rival had this score first";
}

TEST_F(Cook, WhatCannotBeServedIsSaidAndNothingIsSent) {
    editRecord([](save::Player& player) { player.clear_materials(); });
    toasts.clear();
    Ways::league();
    tap("Button_sure");
    tap("FileNode_add1/Image_add");
    tap("FileNode_add4/Image_add");
    EXPECT_TRUE(shows("Text_spent"));
    tap("Button_add");
    const auto& words = Language->leagueui;
    EXPECT_THAT(toasts, ElementsAre(words.not_select_menu, words.not_make_menu, HasSubstr("쌀·C급, 달걀·C급")));
    EXPECT_TRUE(sent<wire::CThemeLeagueSubmit>().empty());
}

TEST_F(Cook, ADishWhoseIngredientsRunOutOnTheTableLeavesItToTheOthers) {
    constexpr int dumplings = 20009;  // the theme asks for them in slot 3
    const auto now = server.now();
    editRecord([&](save::Player& player) {
        *player.add_recipes() = newRecipe(server.world().tables, dumplings);
        for (auto& stock : *player.mutable_materials()) {
            if (stock.material_id() != 800041 && stock.material_id() != 800071) continue;
            stock.set_num(int(hour));
            stock.set_time(now);
        }
    });
    Ways::league();
    for (const char* slot : {"FileNode_add3/Image_add", "FileNode_add4/Image_add"}) {
        tap(slot);
        tap("Button_add");
    }
    jump(hour);
    tap("Button_sure");
    EXPECT_THAT(dialogs.back(), HasSubstr("군만두: 밀가루·C급, 배추·C급"));
    EXPECT_THAT(dialogs.back(), Not(HasSubstr("간장계란밥")));
    tap("Button_OK");
    EXPECT_TRUE(shows("FileNode_add3/Image_add"));
    EXPECT_TRUE(shows("FileNode_add4/Image_munu"));
    tap("Button_sure");
    waitFor("AtlasLabel_score");
    EXPECT_GT(DyLeague->infoData.score, 0);
}

TEST_F(Cook, WhoEntersTooLateReadsTheHours) {
    Ways::league();
    tap("FileNode_add4/Image_add");
    tap("Button_add");
    jumpTo({2024, 5, 15, 21, 0, 5});
    tap("Button_sure");
    EXPECT_EQ(toasts.back(), Language->leagueui.not_open_league);
    EXPECT_EQ(sent<wire::CThemeLeagueSubmit>().size(), 1u);
    EXPECT_TRUE(shows("FileNode_add4/Image_munu"));
}

struct CookAtNine : Cook, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(League, CookAtNine, testing::Bool());

TEST_P(CookAtNine, TheLastSecondCountsUnlessTheLineIsSlow) {
    const bool isSlow = GetParam();
    Ways::league();
    tap("FileNode_add4/Image_add");
    tap("Button_add");
    jumpTo({2024, 5, 15, 20, 59, 58});
    network.holdsRequests = isSlow;
    tap("Button_sure");
    pass(4);
    network.holdsRequests = false;
    settle();
    EXPECT_EQ(sent<wire::CThemeLeagueSubmit>().size(), 1u);
    EXPECT_EQ(std::ranges::count(toasts, Language->leagueui.not_open_league), isSlow);
    EXPECT_EQ(prizes().empty(), isSlow);
}

TEST_F(Cook, TheServerChecksEveryDish) {
    Player& cheat = join("꼼수");
    const auto answer = [&](std::vector<std::array<int, 3>> dishes) {
        wire::CThemeLeagueSubmit request;
        for (const auto& [menu_id, gird_id, pos] : dishes) {
            auto& food = *request.add_food_datas();
            food.set_menu_id(menu_id);
            food.set_gird_id(gird_id);
            food.set_pos(pos);
        }
        return cheat.ask<wire::SThemeLeagueSubmit>(request).ret();
    };
    const std::array good{wanted, 1, wantedSlot};
    EXPECT_EQ(answer({good}), wire::LEVEL_TOO_LOW);
    server.edit(cheat.id, [&](save::Player& player) {
        player.mutable_restaurant()->set_level(8);
        *player.mutable_recipes() = record().recipes();
    });
    EXPECT_EQ(answer({}), wire::BAD_REQUEST);
    EXPECT_EQ(answer({{wanted, 1, 1}}), wire::BAD_REQUEST);
    EXPECT_EQ(answer({{wanted, 1, 6}}), wire::BAD_REQUEST);
    EXPECT_EQ(answer({good, {wanted, 2, wantedSlot}}), wire::BAD_REQUEST);
    EXPECT_EQ(answer({{wanted, 3, wantedSlot}}), wire::NOT_OWNED);
    EXPECT_EQ(answer({good}), wire::SUCCESS);
    server.edit(cheat.id, [](save::Player& player) { player.clear_materials(); });
    EXPECT_EQ(answer({good}), wire::MATERIAL_NOT_ENOUGH);
    jump(9 * hour);
    EXPECT_EQ(answer({good}), wire::NOT_OPEN);
}

struct CookInJapan : Cook {
    CookInJapan() : Cook({.edition = Country::Japan}) {}
};

TEST_F(CookInJapan, AnySlotTakesAnyRecipeButOnlyOneDishOfIt) {
    Ways::league();
    tap("FileNode_add2/Image_add");
    tap("Button_onsale");
    EXPECT_EQ(text("Text_starnum_M"), "1");
    tap("FileNode_add5/Image_add");
    tap(within(rowWith("ScrollView_choosetosell", "걸작"), "Button_onsale"));
    EXPECT_THAT(dialogs, Contains(Language->leagueui.add_own_alert));
    tap("Button_YES");
    waitUntilGone("ScrollView_choosetosell");
    EXPECT_TRUE(shows("FileNode_add5/Image_add"));
    EXPECT_EQ(text("Text_starnum_M"), "7");

    tap("FileNode_add2/Image_munu");
    tap("Button_offsale");
    tap("Button_YES");
    waitUntilGone("ScrollView_choosetosell");
    EXPECT_EQ(text("Text_starnum_M"), "0");
    tap("FileNode_add2/Image_add");
    tap(within(rowWith("ScrollView_choosetosell", "걸작"), "Button_onsale"));

    tap("Button_sure");
    waitFor("AtlasLabel_score");
    EXPECT_EQ(DyLeague->infoData.star, 7);
    EXPECT_EQ(DyLeague->infoData.score, bestScore);
}

TEST_F(CookInJapan, PrizesCountWithoutMarksBetweenTheThousands) {
    Ways::league();
    tap("Button_reward");
    EXPECT_THAT(texts("ScrollView_1/Text_num_M"), Contains("100000"));
}

}  // namespace
