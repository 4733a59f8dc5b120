#include <set>

#include "Editions.h"
#include "Played.h"
#include "adorn.pb.h"
#include "app/CTGuide/CTGuide.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetData.h"
#include "app/Ways.h"
#include "app/events/FurnitureEvents.h"
#include "app/net/NetEngine.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"
#include "player.pb.h"
#include "server/pets.h"
#include "server/save.pb.h"

using namespace engine;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr Size tablet{1200, 900}, phone{1560, 720};

// A player who can't read: he taps where the hand points, or else the dialogue.
struct Pupil : Played {
    explicit Pupil(Beginning beginning) : Played(std::move(beginning)) { longFrame = 0.25; }

    static int guide() { return RoleData->player_info.guide; }
    void act() {
        const Size screen = Loop::current()->screenSize();
        const Node* front = shows("Explainer") ? &find("Explainer") : Loop::current()->scene();
        if (shows("CTGuideLayer/Image_kuang")) {
            const auto seen = std::ranges::count_if(find("CTGuideLayer").children(), &Node::isVisible);
            EXPECT_TRUE(seen > 1 || shows("CTGuideLayer/Image_teller")) << "nobody speaks at " << guide();
        }
        if (shows("Text_msg")) {  // an alert
            tapAt(middleOf("Button_OK"));
        } else if (shows(within(*front, "GuideHand"))) {
            const Vec2 spot = find(within(*front, "GuideHand")).worldPosition();
            EXPECT_TRUE(Rect(20, 20, screen.width - 40, screen.height - 40).contains(spot)) << "at " << guide();
            if (shows("CTGuideLayer/Image_kuang") && !shows("Explainer")) {
                EXPECT_FALSE(placeOf(&find("CTGuideLayer/Image_kuang"))->contains(spot)) << "at " << guide();
                if (shows("Image_menu") && shows("Image_scorebg")) {
                    EXPECT_FALSE(placeOf(&find("CTGuideLayer/Image_kuang"))->intersects(*placeOf(&find("Image_menu"))))
                        << "the new dish is covered";
                }
            }
            if (shows("HandLayer/Image_kuang")) {
                const Rect frame = *placeOf(&find("HandLayer/Image_kuang"));
                EXPECT_LT(frame.width * frame.height, screen.width * screen.height / 4) << "at " << guide();
            }
            tapAt(spot);
        } else if (shows("HandLayer") && !shows("HandLayer/Image_kuang")) {
            // Wait: what the dialogue speaks of doesn't have its frame yet.
        } else if (shows("Image_next") && !shows("Explainer")) {
            tapAt(middleOf("Image_next"));
        }
        pass(0.25);
    }
    testing::AssertionResult follows(const std::function<bool()>& arrived,
                                     const std::function<void()>& meanwhile = {}) {
        for (int turn = 0; turn < 800 && !arrived(); ++turn) {
            act();
            if (meanwhile) meanwhile();
        }
        if (arrived()) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "stuck at " << guide() << ", seeing " << seen();
    }
    testing::AssertionResult reaches(int value) {
        return follows([=] { return guide() >= value; });
    }
};

struct Course {
    Country edition;
    Size screen;
    bool restarts;  // whether the client restarts after each step that the server has stored
};
struct WholeTutorial : Pupil, testing::WithParamInterface<Course> {
    WholeTutorial()
        : Pupil({.edition = GetParam().edition, .screen = GetParam().screen, .tutorial = true, .pace = 5}) {}
};

TEST_P(WholeTutorial, TheHandLeadsFromAnEmptyFolderToTheOpenRestaurant) {
    const bool hasLessons = editionOf(GetParam().edition).hasLessons;
    const auto isOver = [=] { return hasLessons ? settings.getInteger("petGuide") == 10000 : guide() == 10000; };
    int stored = 0;
    ASSERT_TRUE(follows(isOver, [&] {
        if (GetParam().restarts && std::exchange(stored, record().info().guide()) != stored) restartClient();
    }));
    settle();

    std::vector<int> reported;
    for (const auto& request : sent<wire::CSetGuide>()) reported.push_back(request.guide());
    ASSERT_EQ(reported, (std::vector{1,    2,    7,    9,    11,   15,   17,
                                     30,   32,   55,   60,   63,   800,  1000,
                                     1090, 1130, 1150, 1170, 2000, 2030, hasLessons ? 5000 : 10000}));
    EXPECT_THAT(dialogs, IsEmpty());
    const save::Player player = record();
    EXPECT_EQ(player.restaurant().chapter_id(), 2);
    EXPECT_EQ(MenuData->mainMenuData.at(taught::firstDish).sale_gold, 220);
    std::set<int> raised;
    for (const auto& adorn : player.adorns())
        if (adorn.level() == 2) raised.insert(adorn.config_id());
    EXPECT_THAT(raised, testing::IsSupersetOf({1010101, 1010201, taught::table}));
    EXPECT_TRUE(RoleData->player_info.business);

    if (hasLessons) {
        EXPECT_GT(PetData->getOwnPetData(6009)->level, 1) << "the new pet has had its treats";
        EXPECT_EQ(findPet(player, 6009)->advance(), findPet(player, 6001)->advance()) << "and has come only once";
    }
    if (hasLessons || GetParam().restarts) return;
    ASSERT_TRUE(follows([this] { return shows("MissionLayer"); })) << "a last hand shows what waits to be claimed";
    EXPECT_FALSE(shows("GuideHand"));
}
std::vector<Course> courses() {
    std::vector<Course> all;
    for (const Country edition : eachEdition()) {
        const bool isFirst = all.empty();
        all.push_back({edition, phone, !isFirst});
        all.push_back({edition, tablet, isFirst});
    }
    return all;
}
INSTANTIATE_TEST_SUITE_P(Tutorial, WholeTutorial, testing::ValuesIn(courses()));

struct Film : Played, testing::WithParamInterface<Country> {
    Film() : Played({.edition = GetParam(), .tutorial = true}) {}
};
TEST_P(Film, WhoStillTapsAtItsEndReadsTheFirstSentence) {
    waitFor("Opening");
    const auto tapOn = [this] { holdAt({600, 400}, frame), pass(0.2); };
    while (shows("Opening")) tapOn();
    ASSERT_TRUE(playUntil([this] { return shows("Text_word") && !text("Text_word").empty(); }));
    const std::string begun = text("Text_word");
    for (int taps = 0; taps < 3; ++taps) tapOn();
    pass(2);
    EXPECT_THAT(text("Text_word"), testing::StartsWith(begun));
}
INSTANTIATE_TEST_SUITE_P(Tutorial, Film, testing::ValuesIn(eachEdition()));

struct Tutorial : Pupil {
    Tutorial()
        : Pupil({.tutorial = true, .player = [](save::Player& player) { player.mutable_info()->set_guide(2); }}) {}
};

TEST_F(Tutorial, WhatOneReadsStandsStillWhileTheRestIsTyped) {
    longFrame = frame;
    ASSERT_TRUE(playUntil([this] { return shows("CTGuideLayer/Text_word") && !text("Text_word").empty(); }));
    const auto& words = dynamic_cast<const Label&>(find("CTGuideLayer/Text_word"));
    const Vec2 first = words.layout().caret(0);
    ASSERT_EQ(words.layout().lines(), 1);
    pass(2);
    EXPECT_GT(words.layout().lines(), 1);
    EXPECT_EQ(words.layout().caret(0), first);
}

TEST_F(Tutorial, TheSecondLevelIsCelebratedBeforeATapCouldBeginToArrange) {
    ASSERT_TRUE(reaches(800));
    longFrame = 0.05;
    ASSERT_TRUE(playUntil([] { return RoleData->player_info.ct_level == 2; }, 600));
    ASSERT_TRUE(playUntil([this] { return shows("Image_loadingbg"); }));
    waitUntilGone("Image_loadingbg");
    pass(0.1);
    EXPECT_TRUE(shows("ResLevelUpLayer"));
}

TEST_F(Tutorial, TheMissionsAfterItBringANewRecipeWithinHalfAnHour) {
    const auto began = server.now();
    for (const int value : {800, 1150, 2000, 10000}) ASSERT_TRUE(reaches(value));
    const auto ask = [this](const auto& request) { NetEngine->sendMessage(request), settle(); };

    const save::Player player = record();
    for (const auto& adorn : player.adorns()) {
        const bool isTable = ConfigData->st_res_furniture.at(adorn.config_id()).furniture_type == FURNITURE_TABLE;
        wire::CAdornLevelUp raise;
        raise.add_id(adorn.id());
        if (isTable && adorn.level() == 1) ask(raise);
    }
    for (const int mission_id : {10002, 10003}) {
        wire::CGiveMission claim;
        claim.set_mission_class(MISSION_TYPE_MAIN);
        claim.set_mission_id(mission_id);
        ask(claim);
    }
    wire::CUnlockMenu learn;
    learn.set_menu_id(20008);
    ask(learn);
    EXPECT_THAT(dialogs, IsEmpty());
    EXPECT_TRUE(MenuData->isUnlockMenuPass(learn.menu_id()));
    EXPECT_LT(server.now() - began, 10 * minute) << "which leaves twenty for reading";
}

TEST_F(Tutorial, ATapBesideTheHandDoesNothingAndAScreenThatHasGoneIsOpenedAgain) {
    ASSERT_TRUE(reaches(5));
    waitFor("GuideHand");
    tapAt(middleOf("CheckBox_menu"));
    EXPECT_TRUE(shows("FileNode_employee") && guide() == 5);
    find("Node_window").parent()->parent()->parent()->removeFromParent();
    EXPECT_TRUE(reaches(11));
    EXPECT_THAT(toasts, testing::Contains(testing::EndsWith("5")));
}

TEST_F(Tutorial, TheHandWaitsWhileAnotherScreenCoversTheLevelUp) {
    ASSERT_TRUE(reaches(800));
    pass(2);
    tap("Button_mail");
    ASSERT_TRUE(follows([] { return RoleData->player_info.ct_level == 2; }));
    pass(5);
    EXPECT_FALSE(shows("GuideHand"));
    tap("Button_guanbi");
    EXPECT_TRUE(reaches(1150));
}

TEST_F(Tutorial, ARefusedStepIsRepeatedAndOneThatIsAlwaysRefusedEndsInAFreeGame) {
    const auto sendAway = [this](int pet_id) {
        server.edit(playerId(), [=](save::Player& player) {
            auto& pets = *player.mutable_pets();
            pets.erase(std::ranges::find(pets, pet_id, &wire::PetData::pet_id));
        });
    };
    sendAway(taught::pets[1]);
    ASSERT_TRUE(reaches(10000));
    EXPECT_THAT(sent<wire::CSetPet>(), SizeIs(1 + 4));
    ASSERT_TRUE(follows([this] { return canTap("Button_mission"); }));
    EXPECT_EQ(record().info().guide(), 10000);
}

struct WatchingInJapan : Pupil {
    WatchingInJapan()
        : Pupil({.edition = Country::Japan, .tutorial = true, .player = [](save::Player& player) {
                     player.mutable_info()->set_guide(CTGuide::UpLevel_Guide);
                 }}) {}
};

TEST_F(WatchingInJapan, EndsWhenNoGuestComes) {
    waitFor("GuideWait");
    EXPECT_FALSE(canTap("Button_mission"));
    jump(4 * minute);
    settle();
    EXPECT_TRUE(follows([this] { return canTap("Button_mission"); }));
    EXPECT_EQ(guide(), 800);
}

// A player who does as he likes whenever the hand leaves him alone.
struct SelfWilled : Pupil, testing::WithParamInterface<Country> {
    SelfWilled()
        : Pupil({.edition = GetParam(), .tutorial = true, .player = [](save::Player& player) {
                     player.mutable_info()->set_guide(CTGuide::UpLevel_Guide);
                 }}) {}

    // Puts a new piece on the map, as the shop and a finger would.
    static void put(int config_id, TilePoint cell) {
        FurnitureData->addShopCarData(config_id);
        FurnitureData->setSavePre({int(ConfigData->st_res_furniture.at(config_id).furniture_type), config_id, 1, 0});
        QvEventCenter->DispichEvent(QvEvent::AddPreviewNode);
        AdornNode& piece = *CTAdornData->Local_Add_Adorn.back();
        piece.MoveTouchEvent({cell - piece.Origin_Point, {}});
        piece.EndTouchEvent();
    }
    void confirm(const Target& button) {
        tap(button);
        tap("Button_YES");
        pass(1);
        settle();
        waitUntilGone("Image_loadingbg");
    }
};

TEST_P(SelfWilled, FurnishesForHimselfAndIsTaughtToTheEnd) {
    constexpr int plant = 1010703, floorTile = 1010101;
    const bool hasLessons = editionOf(GetParam()).hasLessons;
    jump(4 * minute);  // in an edition with lessons, the player can only watch at first
    settle();
    Ways::arranging(0);
    waitFor("Button_furniture");
    give(PROP_SCENE_EXP_ID, 3);
    for (const TilePoint cell : {TilePoint{0, 4}, {0, 2}}) CTAdornData->takeOffMap(*CTWallData->getWallNode(cell));
    for (const TilePoint cell : {TilePoint{6, 3}, {3, 3}}) CTAdornData->takeOffMap(*CTTileData->getFloorNode(cell));
    confirm("Button_3");
    ASSERT_EQ(CTTileData->Tile_M, 7) << "the room has grown while he goes on furnishing";
    CTTileData->OneForAllTitle(floorTile, nullptr);
    for (const int m : {3, 4, 5}) put(plant, {m, 7});
    confirm("Button_3");
    confirm("Button_guanbi");

    int stored = 0;
    ASSERT_TRUE(follows([=] { return guide() >= (hasLessons ? CTGuide::TwoLevel_Guide : CTGuide::Finished); },
                        [&] {
                            if (std::exchange(stored, guide()) != stored && guide() % 50 == 0) jump(5 * minute);
                        }));
    settle();
    std::vector<int> reported;
    for (const auto& request : sent<wire::CSetGuide>()) reported.push_back(request.guide());
    EXPECT_EQ(reported, (std::vector{1000, 1090, 1130, 1150, 1170, 2000, 2030, hasLessons ? 5000 : 10000}));
    const save::Player player = record();
    EXPECT_EQ(player.restaurant().chapter_id(), 2);
    EXPECT_THAT(player.adorns(), testing::Contains(testing::Truly([](const wire::AdornData& adorn) {
                    return adorn.config_id() == taught::table && adorn.state() == PLACED && adorn.level() == 2;
                })));
}
INSTANTIATE_TEST_SUITE_P(Tutorial, SelfWilled, testing::ValuesIn(eachEdition()));

// A player whose record is in the middle of Japan's lessons, with the given edition and restaurant level.
struct LetGo : Played, testing::WithParamInterface<std::pair<Country, int>> {
    LetGo()
        : Played({.edition = GetParam().first, .tutorial = true, .player = [](save::Player& player) {
                      player.mutable_info()->set_guide(CTGuide::TwoLevel_Guide);
                      player.mutable_restaurant()->set_level(GetParam().second);
                  }}) {}
};

TEST_P(LetGo, IsFreeAtTheLastTaughtLevelAndInAnEditionWithoutLessons) {
    EXPECT_EQ(record().info().guide(), CTGuide::Finished);
    EXPECT_TRUE(canTap("Button_more"));
}
INSTANTIATE_TEST_SUITE_P(Tutorial, LetGo, testing::Values(std::pair(Country::Japan, 3), std::pair(Country::Korea, 2)));

struct Lesson {
    const char* key;
    std::function<void()> open;
};
struct LessonsInJapan : Pupil, testing::WithParamInterface<Lesson> {
    LessonsInJapan() : Pupil({.edition = Country::Japan, .screen = phone}) {}
};

TEST_P(LessonsInJapan, AreFollowedToTheirEndOnTheFirstVisit) {
    settings.remove(GetParam().key);
    GetParam().open();
    ASSERT_TRUE(follows([] { return settings.getInteger(GetParam().key) == 10000; }));
    EXPECT_FALSE(shows("CTGuideLayer") || shows("HandLayer"));
    EXPECT_TRUE(FurnitureData->isShopCarEmpty()) << "what a lesson has put there would be paid for";
}
INSTANTIATE_TEST_SUITE_P(Tutorial, LessonsInJapan,
                         testing::Values(Lesson{"missionGuide", Ways::missions}, Lesson{"menuGuide", Ways::recipeBook},
                                         Lesson{"rankGuide", Ways::ranking}, Lesson{"presentGuide", Ways::presents},
                                         Lesson{"furnitureGuide", Ways::furnitureShop}),
                         [](const auto& info) { return info.param.key; });

}  // namespace
