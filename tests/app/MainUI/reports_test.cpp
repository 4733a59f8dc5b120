// The popups over the running restaurant, and the choice of a chapter, played against the real server.
#include "Played.h"
#include "app/CTGuide/GuideTarget.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MissionData.h"
#include "app/MainUI/Criteria.h"
#include "app/Ways.h"
#include "app/chapter/ChapterLayer.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/RewardTip.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/RestaurantTexts.h"
#include "app/texts/StaffTexts.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "scene.pb.h"
#include "server/guests.h"
#include "server/guests_save.pb.h"
#include "server/levels.h"
#include "server/save.pb.h"
#include "server/visit.h"
#include "server/world.h"

using namespace engine;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct Reports : Played {
    using Played::Played;
    std::string digits(const char* label) { return find<DigitLabel>(label).text(); }
    std::string tipOn(const Target& widget) {
        std::string tip;
        hold(widget, 0.2, [&] { tip = text("holdTip/Text_desc"); });
        EXPECT_FALSE(shows("holdTip"));
        return tip;
    }
    void report(int guests, const std::array<int, customers::CRITERION_COUNT>& pleased) {
        CTJianBaoData->Guke_Num = guests;
        CTJianBaoData->OK_Num = pleased;
        CTJianBaoData->addJianBaoLayer();
        pass(3);
    }
    long litStars() {
        return std::ranges::count_if(std::array{"Image_star1", "Image_star2", "Image_star3"}, [this](const char* star) {
            return find<Image>(star).path().ends_with("xingxing.png");
        });
    }
};

TEST_F(Reports, ScoresAreRoundedButStarsAreNot) {
    const std::pair<int, long> cases[] = {{250, 3}, {249, 2}, {150, 2}, {149, 1}, {0, 1}};
    for (const auto& [pleased, stars] : cases) {
        report(250, {pleased, pleased, pleased, pleased, pleased, pleased, pleased, pleased});
        EXPECT_EQ(litStars(), stars) << pleased;
        EXPECT_THAT(findAll("Image_star1"), SizeIs(1)) << "each takes the place of the one before";
    }

    struct Row {
        int criterion;
        const char* number;
        criteria::Judgement remark;
    };
    report(1000, {996, 750, -3, 744, 0, 0, 0, 0});
    for (const Row& row : {Row{0, "10", criteria::good},
                           {1, "7.5", criteria::fair},
                           {2, "0", criteria::poor},
                           {3, "7.4", criteria::poor}}) {
        const std::string& name = criteria::names[row.criterion];
        EXPECT_EQ(text("Text_" + name + "_M"), row.number);
        EXPECT_EQ(tipOn("Image_" + name), criteria::remarkOn(row.criterion, row.remark));
    }
    tap("CTJianBaoLayer/Button_menu");
    EXPECT_FALSE(shows("CTJianBaoLayer"));
    EXPECT_TRUE(shows("Button_guanbi")) << "the recipe book";
}

TEST_F(Reports, LevelsAreAnnouncedAsOneWhenNothingElseIsOpen) {
    tap("Button_set");
    tap("Button_help");
    server.happen(playerId(), [](Visit& visit) { gainExp(visit, 3000); });
    pass(3);
    EXPECT_FALSE(shows("AtlasLabel_newLevel")) << "the help explains what lies right below it";
    tapAt({600, 400});
    waitFor("AtlasLabel_newLevel");
    EXPECT_EQ(digits("AtlasLabel_oldLevel") + ">" + digits("AtlasLabel_newLevel"), "1>3");
    tap("Image");
    pass(1);
    EXPECT_TRUE(shows("AtlasLabel_newLevel"));
    tapAt({600, 5});
    pass(3);
    EXPECT_FALSE(shows("AtlasLabel_newLevel"));
}

TEST_F(Reports, NeitherALevelNorAReportComesUpForWhoIsAskedAboutHisConnection) {
    WaitingLayer->show(WaitingLayerModule::TYPE_RECONNECT_RELOGIN);
    pass(2);
    QvEventCenter->DispichEvent(QvEvent::ResLevelUp, 2);
    report(0, {});
    WaitingLayer->hide();
    pass(3);
    EXPECT_FALSE(shows("ResLevelUpLayer") || shows("CTJianBaoLayer"));
    report(0, {});
    EXPECT_TRUE(shows("CTJianBaoLayer"));
}

TEST_F(Reports, TheRestaurantGrowsOnceNoWindowLiesOverIt) {
    const int before = CTTileData->Tile_M;
    tap("Button_mail");
    server.happen(playerId(), [](Visit& visit) { gainSceneExp(visit, 2000); });
    pass(3);
    EXPECT_EQ(CTTileData->Tile_M, before);
    EXPECT_FALSE(shows("Image_loadingbg"));
    tap("Button_guanbi");
    waitFor("Image_loadingbg", 3);
    waitFor("Button_OK");
    EXPECT_GT(CTTileData->Tile_M, before);
}

TEST_F(Reports, WhatOneGetsIsSeenBeforeTheRestaurantGrowsWithIt) {
    RewardTip->addToShow({{RW_PROP, PROP_GOLD_ID, 500}, {RW_PROP, PROP_PINK_DIAMOND_ID, 5}});
    server.happen(playerId(), [](Visit& visit) { gainSceneExp(visit, 2000); });
    ASSERT_TRUE(playUntil([this] { return showsText("+5") && !showsText("+500"); }, 3));
    pass(0.5);
    EXPECT_FALSE(shows("Image_loadingbg"));
    waitFor("Image_loadingbg", 3);
}

TEST_F(Reports, ALevelDoesNotInterruptArranging) {
    tap("Button_arrange");
    server.happen(playerId(), [](Visit& visit) { gainExp(visit, 3000); });
    pass(3);
    EXPECT_FALSE(shows("AtlasLabel_newLevel"));
    tap("Button_guanbi");
    tap("Button_YES");
    waitFor("AtlasLabel_newLevel");
}

TEST_F(Reports, WhatHappensWhileOneArrangesComesUpAfterwardsOneByOneIfItStillMatters) {
    tap("Button_arrange");
    waitFor("Button_furniture");
    CTJianBaoData->addJianBaoLayer();
    for (int vip = 0; vip < 2; ++vip) QvEventCenter->DispichEvent(QvEvent::addGukeVipLayer);
    QvEventCenter->DispichEvent(QvEvent::ResLevelUp, 2);
    pass(3);
    EXPECT_TRUE(canTap("Button_furniture"));
    jump(16 * minute);
    settle();
    tap("Button_guanbi");
    tap("Button_YES");
    for (const auto& [popup, way] : {std::pair{"ArmatureNode_sahua", "Button_OK"},
                                     {"AtlasLabel_gold", "Button_YES"},  // offline earnings, once the doors are open
                                     {"Image_commentbg", "Button_sure"},
                                     {"Image_commentbg", "Button_sure"}}) {
        waitFor(popup, 4);
        tap(way);
        EXPECT_FALSE(shows(popup));
        EXPECT_TRUE(canTap("Button_mail")) << "one at a time";
    }
    pass(3);
    EXPECT_TRUE(canTap("Button_mail")) << "the report is out of date";
}

TEST_F(Reports, WhyNobodyComesIsSaidOnceAnOpeningToWhoIsFree) {
    const std::string& noMenu = Language->petManage.manage_not_menu;
    hearsWhatIsMissing = true;
    tap("Button_mail");
    QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
    pass(5);
    EXPECT_THAT(dialogs, IsEmpty());
    tap("Button_guanbi");
    waitFor("Text_msg", 3);
    tap("Button_OK");
    pass(10);
    EXPECT_EQ(dialogs, std::vector{noMenu});
}

TEST_F(Reports, ARestaurantThatTheServerWouldNotOpenOpensOnceItWill) {
    bool fails = true;
    network.refuses = [&] { return fails; };
    QvEventCenter->DispichEvent(QvEvent::CloseBusiness, true);
    QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
    waitFor("Text_msg");
    EXPECT_FALSE(RoleData->player_info.business);
    tap("Button_OK");
    pass(60);
    EXPECT_EQ(sent<wire::CSetBusiness>().size(), 6u) << "tried again and again";
    EXPECT_THAT(dialogs, SizeIs(1)) << "in silence";
    fails = false;
    EXPECT_TRUE(playUntil([] { return RoleData->player_info.business; }));
}

// The orders may follow each other quickly, and the server may refuse any of them.
TEST_F(Reports, TheLastOrderDecidesWhetherTheRestaurantIsOpen) {
    const auto isOpenAtServer = [this] {
        bool isOpen = false;
        server.happen(playerId(), [&](Visit& visit) { isOpen = visit.passing<save::Guests>().open(); });
        return isOpen;
    };
    for (const std::vector<bool>& orders : std::vector<std::vector<bool>>{{1, 1}, {1, 0}, {0, 1}, {1, 0, 1}}) {
        for (unsigned refused = 0; refused < 1u << orders.size(); ++refused) {
            SCOPED_TRACE(testing::PrintToString(orders) + ", refused " + std::to_string(refused));
            QvEventCenter->DispichEvent(QvEvent::CloseBusiness, false);
            settle();
            network.refuses = [this, answers = refused]() mutable {
                if (network.requests.back().number != wire::game_cmd::CSetBusiness) return false;
                return std::exchange(answers, answers / 2) % 2 == 1;
            };
            for (const bool open : orders) {
                if (open)
                    QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
                else
                    QvEventCenter->DispichEvent(QvEvent::CloseBusiness, false);
            }
            settle();
            if (shows("Text_msg")) tap("Button_OK");
            pass(20);
            EXPECT_EQ(CTSearchCenter->isOpen(), orders.back());
            EXPECT_EQ(RoleData->player_info.business, orders.back());
            EXPECT_TRUE(isOpenAtServer() == orders.back() || refused >> (orders.size() - 1));
        }
    }
}

TEST_F(Reports, AHandShowsTheWayToTheFurnitureWheneverOneComesBackUntilOneHasDecorated) {
    for (int visit = 0; visit < 2; ++visit) {
        waitFor("GuideHand", 3);
        tap("Button_mail");
        pass(1);
        EXPECT_FALSE(shows("GuideHand"));
        tap("Button_guanbi");
    }
    tap("Button_arrange");
    tap("Button_3");
    tap("Button_YES");
    tap("Button_guanbi");
    tap("Button_YES");
    waitFor("Button_mail");
    pass(3);
    EXPECT_FALSE(shows("GuideHand"));
}

TEST_F(Reports, TheHandPointsWhereTheMainMissionIsClaimedOrLeadsAndIsGoneWhenThatIsNotToTheFurniture) {
    const auto pointsAt = [this](const char* button) {
        return placeOf(&find(button))->contains(find("GuideHand").worldPosition());
    };
    for (const bool refused : {true, false}) {
        waitFor("GuideHand", 3);
        EXPECT_TRUE(pointsAt("mainMission"));
        tap("mainMission");
        network.refuses = [refused] { return refused; };
        tap("Button_get");
        if (refused) tap("Button_OK");
        tap("Button_guanbi");
    }
    constexpr int raiseTheCheckout = 10004, recruit = 10006, collectDecorations = 10012;
    const std::pair<int, const char*> missions[] = {
        {raiseTheCheckout, "Button_arrange"}, {recruit, nullptr}, {collectDecorations, "Button_decorate"}};
    for (const auto& [mission, button] : missions) {
        MissionData->mainMissionData.resize(1);
        MissionData->mainMissionData.front().set_mission_id(mission);
        MissionData->mainMissionData.front().set_is_finsh(0);
        tap("Button_mail");
        tap("Button_guanbi");
        pass(3);
        ASSERT_EQ(shows("GuideHand"), button != nullptr) << mission;
        if (button) EXPECT_TRUE(pointsAt(button)) << mission;
    }
    MissionData->mainMissionData.front().set_is_finsh(1);
    step();
    EXPECT_TRUE(pointsAt("mainMission")) << "it has just been finished";
}

TEST_F(Reports, WhatWasEarnedMeanwhileIsShownOnReturn) {
    const auto before = record().info().gold();
    const auto restaurant = record().restaurant();
    endClient();
    jump(2 * hour);
    startClient();
    tapAt(middleOf(waitFor("Image_start")));
    waitFor("AtlasLabel_gold");
    EXPECT_GT(RoleData->player_info.gold, before);
    const auto plus = [](std::int64_t amount) { return "/" + std::to_string(amount); };
    EXPECT_EQ(digits("AtlasLabel_gold"), plus(RoleData->player_info.gold - before));
    const auto& player = RoleData->player_info;
    EXPECT_EQ(digits("AtlasLabel_player_exp"), plus(8 * experienceOfGuest(restaurant).player));
    EXPECT_EQ(digits("AtlasLabel_res_exp"), plus(player.ct_exp - restaurant.exp()));
    EXPECT_GT(player.ct_exp, restaurant.exp());
    EXPECT_EQ(player.ct_level, restaurant.level()) << "it grows only before the owner's eyes";
    tap("Button_YES");
    EXPECT_FALSE(shows("AtlasLabel_gold"));
}

struct Visited : Reports {
    static constexpr int usualPrice = 50;  // of the player's dish
    Visited()
        : Reports({.player = [](save::Player& player) {
              for (int slot = 0; slot < 3; ++slot) player.mutable_staff(slot)->set_pet_id(player.pets(slot).pet_id());
              for (auto& pet : *player.mutable_pets()) pet.set_fidelity(20);
              auto& dish = *player.add_menu();
              dish.set_menu_id(20002);
              dish.set_gird_id(1);
              dish.set_sale_gold(usualPrice);
              player.mutable_restaurant()->set_level(15);
              player.mutable_info()->set_level(50);  // far from the next level
          }}) {
        longFrame = 0.5;
    }
};

TEST_F(Visited, AfterFiveMinutesTheReportComesAndThenAVip) {
    waitFor("CTJianBaoLayer", 320);
    EXPECT_NE(text("Text_color_M"), "0");
    tap("Button_sure");
    pass(10);
    server.happen(playerId(), [](Visit& visit) {
        EXPECT_LT(visit.game.now() - visit.passing<save::Guests>().touched_at(), 15) << "it hears of the tap";
    });
    waitFor("Image_commentbg", 900);
    const auto isVip = [this](const auto& entry) { return entry.second.NameStr == text("Text_name_M"); };
    const CustomerTalk vip = std::ranges::find_if(GuestData->GukeTalkData, isVip)->second;
    const int score = shows("Image_comment10") ? 10 : std::stoi(digits("AtlasLabel_comment"));
    EXPECT_EQ(vip.SmellData.gjs, score) << "what he says fits his sheet, though the staff is worried";
    EXPECT_EQ(text("Text_comment"), vip.talkData.back().comment);
    EXPECT_THAT(text("ScrollView_1"), testing::StartsWith(std::to_string(usualPrice * score * score)));
    EXPECT_EQ(text("Text_time_M"), Language->vipui.vip_gukeTime_5min);
    EXPECT_EQ(tipOn("Image_numc"),
              criteria::remarkOn(customers::QUANTITY,
                                 vip.SmellData.verdict.met[customers::QUANTITY] ? criteria::good : criteria::poor));
    EXPECT_FALSE(GuestData->GukeVipData);
    tap("Button_populartip");
    EXPECT_TRUE(shows("Text_Npet"));
    tap("Button_sure");
    EXPECT_FALSE(shows("Image_commentbg"));
}

// ---- chapters ----

struct Chapters : Reports {
    Chapters() : Reports({.player = [](save::Player& player) { player.mutable_restaurant()->set_level(3); }}) {}
    Target ofChapter(int chapter_id, const char* widget) {
        return within(rowWith("ScrollView_chapter", ConfigData->st_chapter.find(chapter_id)->chapter_name), widget);
    }
};

TEST_F(Chapters, OnlyAnOpenOneIsChosenAndItBeginsWithItsStory) {
    tap("Button_run");
    pass(1);
    tap(ofChapter(1, "Image_chapter"));
    tap(ofChapter(4, "Image_chapter"));
    EXPECT_EQ(toasts.back(), Language->not_enough_ctlevel);
    tap(ofChapter(3, "Image_chapter"));
    tap("Button_NO");
    EXPECT_THAT(sent<wire::CSetChapter>(), IsEmpty());
    const ChapterRow& third = *ConfigData->st_chapter.find(3);
    EXPECT_EQ(tipOn(ofChapter(3, "Image_flesh")),
              Language->chapter.get_fresh_tips(third.fresh_min, third.fresh_max, third.fresh_add, "%"));

    ChapterLayer::OpenChapterFunc(2, true);
    settle();
    EXPECT_EQ(record().restaurant().chapter_id(), 2);
    EXPECT_TRUE(shows(ofChapter(2, "Image_stay")));
    EXPECT_FALSE(shows(ofChapter(1, "Image_stay")));
    EXPECT_EQ(StoryNode->last_story_id, 0) << "the tutorial tells of this one";

    for (const int chapter_id : {3, 2}) {
        server.happen(playerId(), [chapter_id](Visit& visit) {
            wire::SSetChapter moved;
            moved.set_chapter_id(chapter_id);
            visit.push(moved);
        });
        pass(1);
        EXPECT_EQ(StoryNode->last_story_id, 0) << "a feast has ended, and he has not chosen this one";
    }
    tap(ofChapter(3, "Image_chapter"));
    tap("Button_YES");
    EXPECT_TRUE(playUntil([] { return StoryNode->last_story_id != 0; }, 3));
}

TEST_F(Chapters, TheListOpensAtTheCurrentOneAndHasALimitedOneOnlyWhileItIsOffered) {
    editRecord([](save::Player& player) {
        player.mutable_restaurant()->set_level(15);
        player.mutable_restaurant()->set_chapter_id(10);
    });
    tap("Button_run");
    pass(1);
    EXPECT_TRUE(shows("Image_stay"));
    tap(ofChapter(11, "Image_chapter"));
    EXPECT_EQ(toasts.back(), Language->not_enough_playlevel);
    EXPECT_EQ(text(ofChapter(11, "Text_limitlvl_M")), "30") << "the player's level";
    find<engine::ScrollView>("ScrollView_chapter").jumpTo(engine::ScrollView::End::right);
    pass(1);
    EXPECT_TRUE(showsText(ConfigData->st_chapter.at(11).chapter_name));
    for (const int limited : {12, 13})
        EXPECT_EQ(showsText(ConfigData->st_chapter.at(limited).chapter_name), DyActivity->offersChapter(limited));
}

}  // namespace
