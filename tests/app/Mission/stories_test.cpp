#include "server/stories.h"
#include "ClientTest.h"
#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/StoryData.h"
#include "app/MyApp.h"
#include "app/Ways.h"
#include "app/public/story/StoryNode.h"
#include "app/public/story/StoryText.h"
#include "engine/animation/Armature.h"
#include "pet.pb.h"
#include "reward.pb.h"
#include "server/save.pb.h"
#include "server/stories_save.pb.h"
#include "server/visit.h"

using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Writes a story's text with its marks: red parts in brackets, + after larger and - after smaller ones, and a slash for
// a line break.
std::string sketch(std::string_view text) {
    std::string drawn;
    for (const ColorTextRun& run : StoryText::runsOf(text)) {
        const std::string sized = run.s + (run.scaleSz > 1 ? "+" : run.scaleSz < 1 ? "-" : "");
        drawn += (run.color.r == 255 ? "[" + sized + "]" : sized) + (run.newLine ? "/" : "");
    }
    return drawn;
}

TEST_F(ClientTest, AStorysMarksAreReadByEditionAndThePlayersNameIsNone) {
    RoleData->player_info.name = "*%#@@";
    const std::tuple<Country, const char*, const char*> cases[] = {
        {Country::Korea, "#a*b#@@, @@", "a[b]*%#@@, *%#@@"},
        {Country::China, "@@ *b", "@@ [b]"},
        {Country::Japan, "a*b#c@d#e*&f#", "a[b]cd+e[f-]"},
        {Country::Japan, "\n#a#\n\n*@b#c * d\n", "a/[b+]c * d"},
    };
    for (const auto& [edition, text, expected] : cases) {
        QV_COUNTRY = edition;
        EXPECT_EQ(sketch(text), expected) << text;
    }
}

struct Stories : Played {
    using Played::Played;
    void read(std::size_t lines) {
        for (; lines > 0; --lines) tapAt({600, 60});
    }
    // Opens a story like a tap on the bubble of a guest to whom the server has given one. Returns the story's id.
    int hearGuest() {
        wire::CustomerRecord guest;
        guest.set_id(900 + ++guests);
        guest.set_model_id(5001);
        for (int tries = 0; tries < 3 && !guest.story_id(); ++tries) {
            jump(5 * minute);
            settle();
            server.happen(playerId(), [&](Visit& visit) { bringStory(visit, guest); });
        }
        StoryNode->showGuestStory(guest, "단골");
        settle();
        return guest.story_id();
    }
    int guests = 0;
};

TEST_F(Stories, AChoiceLeadsOnAndBringsASideMissionAndTheNextGuestTellsAnother) {
    EXPECT_EQ(hearGuest(), 2001);
    EXPECT_EQ(text("Image_name_left"), "단골");
    read(3);
    EXPECT_EQ(StoryNode->last_story_id, 2001) << "a tap does not pass the choices by";
    tap("Image_xuanxiang2");
    settle();
    EXPECT_EQ(StoryNode->last_story_id, 2022);
    EXPECT_EQ(MissionData->other_mission_num, 3);
    EXPECT_TRUE(shows("Text_desc_M"));
    read(1);
    EXPECT_FALSE(shows("StoryLayer"));
    EXPECT_THAT(sent<wire::CNextStory>(), SizeIs(1));
    EXPECT_EQ(hearGuest(), 2002);
    EXPECT_EQ(find<engine::Armature>("Image_model_left/SMALLSPINE").currentMovement(), "sitangry01")
        << "who has found a hair in his soup does not smile";
}

TEST_F(Stories, AGuestGoesOnUnderHisNameWhenTheLineDropsAtAChoice) {
    hearGuest();
    read(2);
    const std::string name = text("Image_name_left");
    network.holdsReplies = true;
    tap("Image_xuanxiang2");
    pass(1);
    cutConnection();
    network.holdsReplies = false;
    ASSERT_TRUE(playUntil([] { return StoryNode->last_story_id == 2022; }));
    EXPECT_EQ(text("Image_name_left"), name);
    EXPECT_TRUE(shows("SMALLSPINE"));
}

TEST_F(Stories, NeitherALostAnswerNorAnotherSceneKeepsLaterStoriesAway) {
    hearGuest();
    read(2);
    network.holdsReplies = true;
    tap("Image_xuanxiang1");
    NetEngine->reset();  // as when the session has ended
    waitUntilGone("StoryLayer");
    network.holdsReplies = false;

    restartClient();
    ASSERT_TRUE(StoryNode->showStory(1001));
    EXPECT_FALSE(StoryNode->showStory(1000));
    MyApp->enterScene("MainScene");
    step();
    EXPECT_TRUE(StoryNode->showStory(1000));
}

TEST_F(Stories, AChaptersStoryIsToldOnceAndCountsOnlyWhenItWasTold) {
    StoryNode->showStory(1000);
    StoryNode->showChapterStory(3);
    read(StoryData->getStoryData(1000).size());
    for (const int expected : {1103, 0}) {
        StoryNode->showChapterStory(3);
        EXPECT_EQ(StoryNode->last_story_id, expected);
        StoryNode->clearStory();
    }
    EXPECT_THAT(sent<wire::CCurTalkNpc>(), IsEmpty());
}

struct StoriesInJapan : Stories {
    StoriesInJapan() : Stories({.edition = Country::Japan}) {}
};

TEST_F(StoriesInJapan, AGuestLetsAPetSpeakWhoseDialogueJumpsWithoutTheServer) {
    server.happen(playerId(), [](Visit& visit) {
        for (int story_id = 2001; story_id <= 2012; ++story_id) visit.saved<save::Stories>().add_heard(story_id);
    });
    EXPECT_EQ(hearGuest(), 2101);
    tap("Image_xuanxiang2");
    EXPECT_EQ(StoryNode->last_story_id, 2103);
    read(1);
    EXPECT_FALSE(shows("StoryLayer"));
    EXPECT_THAT(sent<wire::CNextStory>(), IsEmpty());
}

TEST_F(StoriesInJapan, APetTellsTheStoriesOfItsFavourAndKeepsWhatIsUntold) {
    Ways::petDetail(6001);
    pass(1);
    server.happen(playerId(), [](Visit& visit) {
        wire::SPetLevelUp risen;
        risen.mutable_pet_data()->set_pet_id(6001);
        risen.mutable_pet_data()->set_level(10);
        visit.push(risen);
        visit.push(wire::SUseProp());
    });
    ASSERT_TRUE(playUntil([] { return StoryNode->last_story_id == 3001; }));
    read(StoryData->getStoryData(3001).size());
    ASSERT_TRUE(playUntil([] { return StoryNode->last_story_id == 3002; }, 3));

    restartClient();
    Ways::petDetail(6001);
    EXPECT_TRUE(playUntil([] { return StoryNode->last_story_id == 3002; }, 3));
}

}  // namespace
