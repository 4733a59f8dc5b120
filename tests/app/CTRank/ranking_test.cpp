#include "Played.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/PropData.h"
#include "app/Language.h"
#include "app/events/LeagueEvents.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LeagueTexts.h"
#include "engine/files/Settings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "league.pb.h"
#include "rules/formulas/Boards.h"
#include "server/boards.h"
#include "server/boards_save.pb.h"
#include "server/guests_save.pb.h"
#include "server/world.h"

using testing::ElementsAre;

namespace {

struct Ranking : Played {
    explicit Ranking(Beginning beginning = {}) : Played(std::move(beginning)) {}

    void openRanking() {
        engine::settings.set("myDuan", CTRankData->selfDan);
        tap("Button_rank");
        settle();
    }
    void rateAs(int grade, int popularity) {
        server.happen(playerId(), [=](Visit& visit) { visit.saved<save::Grade>().set_grade(grade); });
        editRecord([=](save::Player& player) { player.set_popularity(popularity); });
    }
    std::string digits(const char* name) const { return find<engine::DigitLabel>(name).text(); }
    auto weeklyMails() const {
        return std::ranges::count(MailData->mail_list, "주간 평가 단위", &MailDataModule::Mail::title);
    }
};

TEST_F(Ranking, PlayerAndNeighboursStandByTheirFiguresAndEachPageIsAskedForOnce) {
    rateAs(1, 40);
    openRanking();
    EXPECT_THAT(texts("ScrollView_3/Text_name1_M"), ElementsAre(restaurantName, "콩콩분식"));
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_collection2"), "40");
    EXPECT_FALSE(shows("Button_fanye1"));

    tap("Button_fanye2");
    settle();
    EXPECT_THAT(texts("ScrollView_3/Text_name1_M"), ElementsAre("낮잠다방"));
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_rank"), "0") << "on the page of another grade";
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_collection2"), "0");
    tap("Button_fanye1");
    EXPECT_EQ(sent<wire::CGetRankList>().size(), 2u);
    EXPECT_EQ(sent<wire::CGetSelfRank>().size(), 1u);

    tap("CheckBox_favor");
    settle();
    EXPECT_EQ(texts("ScrollView_3/Text_name1_M").front(), "별빛정원");
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_rank"), "13");
    EXPECT_FALSE(shows("Button_rule"));

    tap("CheckBox_story");
    settle();
    EXPECT_EQ(texts("ScrollView_3/Text_name1_M").front(), "별빛정원");
}

TEST_F(Ranking, SixQuickTapsTurnSixPages) {
    network.delay = {};
    openRanking();
    const auto heading = [this] { return find<engine::Image>("Image_ranklevelname").path(); };
    for (int turns = 0; turns < 6; ++turns) tap("Button_fanye2"), settle();
    const std::string seventh = heading();
    tap("Button_guanbi");
    openRanking();
    tapQuickly("Button_fanye2", 6);
    settle();
    EXPECT_EQ(heading(), seventh);
}

TEST_F(Ranking, AnotherGradesPageShowsOnceItsListHasCome) {
    rateAs(1, 40);
    openRanking();
    const auto heading = [this] { return find<engine::Image>("Image_ranklevelname").path(); };
    const std::string own = heading();
    network.holdsReplies = true;
    tapAt(middleOf("Button_fanye2"));
    pass(1);
    EXPECT_EQ(heading(), own);
    EXPECT_THAT(texts("ScrollView_3/Text_name1_M"), ElementsAre(restaurantName, "콩콩분식"));
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_collection2"), "40");
    network.holdsReplies = false;
    settle();
    EXPECT_NE(heading(), own);
    EXPECT_THAT(texts("ScrollView_3/Text_name1_M"), ElementsAre("낮잠다방"));
    EXPECT_EQ(find<engine::Image>("FileNode_me/Image_playerlvl").path(), "") << "one's own medal";
}

TEST_F(Ranking, TheOwnBarTellsTheIncomeThatStandsInTheList) {
    openRanking();
    tap("Button_rule");  // the page of rules asks for the player's rank by income
    settle();
    server.happen(playerId(), [](Visit& visit) {
        auto& finance = visit.saved<save::Finance>();
        finance.set_day(visit.game.today());
        finance.set_turnover(5000);
    });
    tap("CheckBox_income");
    settle();
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_collection2"), "5/000");
    EXPECT_EQ(
        find<engine::DigitLabel>(within(rowWith("ScrollView_3", restaurantName), "AtlasLabel_collection2")).text(),
        "5/000");
}

TEST_F(Ranking, APlaceBeyondAHundredReadsAsAShare) {
    openRanking();
    tap("CheckBox_favor");
    settle();
    const struct {
        int rank, count;
        const char* shown;
    } cases[] = {{100, 1000, "100"}, {101, 1000, "20"}, {300, 1000, "30"}, {950, 1000, "99"}, {250, 0, "250"}};
    for (const auto& [rank, count, shown] : cases) {
        wire::SGetRankList list;
        list.set_type(106);
        list.set_count(count);
        QvEventCenter->DispichEvent(QvEvent::GetRankList, list);
        wire::SGetSelfRank own;
        own.set_rank_type(106);
        own.set_rank(rank);
        own.set_score(-1234);
        QvEventCenter->DispichEvent(QvEvent::GetSelfRank, own);
        EXPECT_EQ(digits("FileNode_me/AtlasLabel_rank"), shown) << rank;
        EXPECT_EQ(shows("Image_pre"), rank > 100 && count > 0) << rank;
    }
    EXPECT_EQ(digits("FileNode_me/AtlasLabel_collection2"), ".1/234");
}

TEST_F(Ranking, TheRulesTickWhatFridayThenDoes) {
    const struct {
        int grade, popularity;
        const char* tick;
        int then;
    } cases[] = {{1, 49, "Image_satisfy2", 1},      // not popular enough
                 {1, 250, "Image_satisfy1", 4},     // passes three grades
                 {6, 900, "Image_satisfy1", 7},     // a grade that also requires a rank: only one grade at a time
                 {13, 100, "Image_satisfy2", 13},   // alone in the grade
                 {15, 100, "Image_satisfy3", 14}};  // behind a neighbour
    for (const auto& [grade, popularity, tick, then] : cases) {
        rateAs(grade, popularity);
        openRanking();
        tap("Button_rule");
        settle();
        EXPECT_TRUE(shows(tick)) << grade;
        EXPECT_FALSE(shows("FileNode_me"));
        endClient();
        server.advance(7 * day);
        startClient();
        enter();
        EXPECT_EQ(CTRankData->selfDan, then) << grade;
    }
}

TEST_F(Ranking, AWeekThatEndedWhileTheServerWasOffIsPaidOnce) {
    rateAs(1, 60);
    openRanking();
    endClient();
    server.stop();
    server.advance(17 * day);
    server.restart();
    server.advance(1);
    server.restart();
    startClient();
    enter();
    EXPECT_EQ(weeklyMails(), 1);
    tap("Button_rank");
    EXPECT_THAT(dialogs, ElementsAre(Language->rank.on_rank_up));
}

TEST_F(Ranking, ADeviceThatSleepsForAWeekHasNotPlayedIt) {
    rateAs(1, 60);
    jump(17 * day);
    settle();
    EXPECT_EQ(weeklyMails(), 1);
}

struct RankingAnywhere : Ranking, testing::WithParamInterface<const char*> {
    RankingAnywhere() : Ranking({.timeZone = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(Boards, RankingAnywhere, testing::Values("KST-9", "HST10"));

TEST_P(RankingAnywhere, TheGradeChangesOnFridayAtNineByTheServersClock) {
    jumpTo({2024, 5, 17, 20, 59, 0});
    rateAs(1, 60);
    pass(20);
    EXPECT_EQ(CTRankData->selfDan, 1);
    pass(45);
    EXPECT_EQ(CTRankData->selfDan, 2);
    restartClient();
    EXPECT_EQ(weeklyMails(), 1);
}

TEST_F(Ranking, WhatTheBoardShowedLastCountsAndOfEqualsNobodyFalls) {
    constexpr int withANeighbour = 15, withNone = 16;
    rateAs(withANeighbour, 100);
    Player &mia = join("미아네"), &nabi = join("나비네");
    for (const Player* equal : {&mia, &nabi})
        server.happen(equal->id, [](Visit& visit) { visit.saved<save::Grade>().set_grade(withNone); });
    jumpTo({2024, 5, 17, 20, 59, 50});
    server.happen(playerId(), [](Visit& visit) {
        auto& finance = visit.saved<save::Finance>();
        finance.set_day(visit.game.today());
        finance.set_turnover(standings(visit, boards::ofGrade(withANeighbour)).at(0).score + 1);
    });
    openRanking();
    tap("CheckBox_income");
    settle();
    EXPECT_EQ(texts("ScrollView_3/Text_name1_M").front(), restaurantName);
    pass(15);
    EXPECT_EQ(weeklyMails(), 1);
    EXPECT_EQ(CTRankData->selfDan, withANeighbour);
    server.happen(mia.id, [&](Visit& visit) {
        for (const Player* equal : {&mia, &nabi}) EXPECT_EQ(gradeOf(visit.transaction, equal->id), withNone);
    });
}

TEST_F(Ranking, TheSeasonsRewardWaitsForWhoWasAwayInItsLastWeekAsTheServerWas) {
    editRecord([](save::Player& player) { player.mutable_restaurant()->set_level(8); });
    jumpTo({2024, 5, 28, 12, 0, 0});
    settle();
    endClient();
    server.stop();
    server.advance(14 * day);
    server.restart();
    startClient();
    enter();
    openRanking();
    tap("Button_rule");
    settle();
    EXPECT_TRUE(shows("ArmatureNode_clickable1"));
}

TEST_F(Ranking, TheSeasonsRewardIsTakenOnThePageOfRules) {
    editRecord([](save::Player& player) { player.mutable_restaurant()->set_level(8); });
    const auto openRules = [this] {
        openRanking();
        tap("Button_rule");
        settle();
    };
    openRules();
    hold("FileNode_reword3/Image_quality", 1, [this] { EXPECT_TRUE(showsText(ConfigData->st_prop.at(50001).desc)); });
    EXPECT_EQ(toasts.back(), Language->rank.season_end(6, 7));
    for (const int date : {24, 31, 38}) {
        jumpTo({2024, 5, date, 21, 0, 5});
        restartClient();
        openRules();
        EXPECT_EQ(shows("ArmatureNode_clickable1"), date == 38) << date;
    }
    jumpTo({2024, 5, 65, 21, 0, 5});
    restartClient();
    jumpTo({2024, 5, 66, 21, 0, 5});
    restartClient();
    const auto mailed = [](const MailDataModule::Mail& mail) {
        return std::ranges::count(mail.rewards, 500, &Reward::number) > 0;  // the season's reward
    };
    EXPECT_EQ(std::ranges::count_if(MailData->mail_list, mailed), 1) << "the one of the season before";
    openRules();
    const auto before = PropData->getPropNums(50001);
    tap("FileNode_reword3/Image_quality");
    settle();
    EXPECT_EQ(PropData->getPropNums(50001), before + 5);
    EXPECT_FALSE(shows("ArmatureNode_clickable1"));
}

}  // namespace
