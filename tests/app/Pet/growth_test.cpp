#include <google/protobuf/text_format.h>

#include <map>
#include <set>

#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPetStory.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/MyApp.h"
#include "app/Pet/PetShowLayer.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "app/public/items/RewardTip.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/PetTexts.h"
#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/animation/Armature.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "reward.pb.h"
#include "server/pets.h"
#include "server/recruitment.h"
#include "server/rewards.h"
#include "server/world.h"
#include "shop.pb.h"

using namespace testing;

namespace {

constexpr int bori = 6001, picnicSkin = 600101;                   // a dog, and a skin from the shop
constexpr int biscuit = 50010, duck = 50013, goldenBone = 50014;  // 10, 100 and 200 favour

struct PetsPlayed : Played {
    explicit PetsPlayed(Beginning beginning = {}) : Played(std::move(beginning)) {}

    void own(int prop_id, std::int64_t count) { give(prop_id, count - PropData->getPropNums(prop_id)); }
    void editBori(const std::function<void(wire::PetData&)>& change) {
        editRecord([&](save::Player& player) { change(ownPet(player, bori)); });
    }
    wire::PetData stored(int pet_id = bori) const {
        const save::Player player = record();
        return *findPet(player, pet_id);
    }
    void openBori() {
        Ways::petDetail(bori);
        pass(1);
    }
    void agree() {
        tap("Button_YES");
        waitUntilGone("Button_YES");
        settle();
    }
    void tapOutside() {
        pass(0.5);
        tapAt({150, 400});
        pass(0.5);
    }
    void recruit(const char* button) {
        tap(button);
        agree();
    }
    // Waits until a reveal shows its pet, and taps it away. Returns the pet's name.
    std::string watchReveal() {
        const std::string name = text(waitFor("Node_message/Text_name_M"));
        pass(0.75);
        tapAt({600, 400});
        return name;
    }
    // Whether the pet is walking, with a dish or without.
    static bool isOnItsWay(const engine::Armature& figure) {
        return figure.currentMovement().starts_with("serve") || figure.currentMovement().starts_with("walk");
    }
    static bool walks(const engine::Node& node, std::string_view model) {
        const auto* figure = dynamic_cast<const engine::Armature*>(&node);
        return (figure && figure->animationName() == model && isOnItsWay(*figure)) ||
               std::ranges::any_of(node.children(), [&](const auto& child) { return walks(*child, model); });
    }
};
struct PetsInJapan : PetsPlayed {
    PetsInJapan() : PetsPlayed({.edition = Country::Japan}) {}
};

struct PetsAtRushHour : PetsPlayed {
    PetsAtRushHour() : PetsPlayed({.pace = 10}) {}
};

TEST_F(PetsAtRushHour, APetIsRecruitedAndAnotherGrowsLearnsAndDressesUp) {
    editRecord([](save::Player& player) {
        player.mutable_info()->set_level(5);
        ownPet(player, bori).set_level(29);
        ownPet(player, 6005).set_level(60);
        for (int slot = 0; const int pet_id : {6005, 6007, bori}) player.mutable_staff(slot++)->set_pet_id(pet_id);
        auto& dish = *player.add_menu();
        dish.set_menu_id(20002);
        dish.set_gird_id(1);
        dish.set_sale_gold(100);
    });
    own(ITEM_SUMMON_TICKET, 1);
    tap("Button_call");
    recruit("Button_recuit");
    const std::string recruited = watchReveal();
    if (shows("Node_stage")) watchReveal();  // it came in a skin
    EXPECT_THAT(texts("Text_petname_M"), ElementsAre(recruited));
    tap("Button_OK");
    EXPECT_EQ(text("Text_zhaohuannum"), "0");
    tap("Button_guanbi");

    own(goldenBone, 9);
    openBori();
    tap("Button_add");
    while (stored().level() < 30) tap("FileNode_prop5/Image_icon"), pass(1), settle();  // it eats after a moment
    ASSERT_THAT(stored().skill_datas(), SizeIs(3));
    const int first = stored().skill_datas(0).skill_id();
    EXPECT_EQ(text("Text_skill_name_M"), ConfigData->st_skill.at(first).skill_name);
    waitUntilGone("Node_skill_get");
    tapOutside();

    own(ITEM_SKILL_CAN, 4);
    tap("Image_skill");
    EXPECT_EQ(text("Text_propnum_M"), "1/4");
    pass(0.5);
    tapQuickly("Button_reset", 4);
    settle();
    EXPECT_NE(stored().skill_datas(0).skill_id(), first);
    EXPECT_EQ(PetData->getSkillData(bori)[0].skill_id, stored().skill_datas(0).skill_id());
    EXPECT_EQ(text("Text_propnum_M"), "2/3") << "the first new skill can be read";
    network.delay = {0.2, 0.2};
    own(ITEM_SKILL_CAN, 99);
    const auto asked = sent<wire::CChangePetSkill>().size();
    longFrame = frame;  // short frames, so that an answer shows as soon as on a fast device
    for (int taps = 0; taps < 8; ++taps) pass(0.7 - 2 * frame), holdAt(middleOf("Button_reset"), frame);
    settle();
    EXPECT_THAT(sent<wire::CChangePetSkill>(), SizeIs(asked + 8)) << "who waits for each answer is heard";
    for (const double seen : {0.05, 0.1}) {
        pass(1);
        holdAt(middleOf("Button_reset"), frame);
        settle();
        pass(seen);
        holdAt(middleOf("Button_reset"), frame);
    }
    settle();
    longFrame = 0.1;
    EXPECT_THAT(sent<wire::CChangePetSkill>(), SizeIs(asked + 10)) << "nobody has read the new skill yet";
    EXPECT_FALSE(shows("Image_carpet"));  // the pet stands beside the window instead
    tapOutside();
    EXPECT_TRUE(shows("Image_carpet"));

    own(ITEM_UNIQUE_SKILL, 200);
    tap("Button_uniqueskill");
    EXPECT_TRUE(shows("FileNode_2/Image_zhezhao"));
    EXPECT_FALSE(find<engine::Widget>("FileNode_2/Button_goto").isEnabled());
    tap("FileNode_1/Button_goto");
    agree();
    EXPECT_TRUE(shows("FileNode_1/Image_complete"));
    EXPECT_EQ(text("Text_costNumInbag"), "0");
    tapOutside();

    own(PROP_PINK_DIAMOND_ID, 280);
    tap("Image_word_cskin");
    drag("Widget_carousel", {-90, 0});  // just over half the way to the next card
    tap("Button_buy");
    agree();
    watchReveal();
    tap("Button_put");
    settle();
    EXPECT_TRUE(shows("Image_put3"));
    EXPECT_EQ(record().info().pink_diamond(), 0);
    tap("Button_guanbi");
    EXPECT_TRUE(playUntil([] { return walks(*engine::Loop::current()->scene(), "PET_600101"); }, 200));

    own(ITEM_PET_NOTE, 5);
    tap("Button_more");
    tap("Button_note");
    tap(within(rowWith("ScrollView_1", "보리"), "Image_di"));
    tap("Button_learn");
    settle();
    EXPECT_TRUE(shows("Image_get"));
    tap("Button_learn");
    EXPECT_EQ(toasts.back(), Language->petnote.Studynoteed);

    restartClient();
    EXPECT_EQ(PetData->getPetSkin(bori), picnicSkin);
    EXPECT_THAT(PetData->getOwnPetData(bori)->notes, ElementsAre(1));
    EXPECT_THAT(PetData->getAloneSkilldata(bori), SizeIs(1));
    EXPECT_EQ(RoleData->player_info.summon_num, 1);
}

TEST_F(PetsPlayed, AHoldCountsOffTreatsAndOnlyTheServerChangesThePet) {
    own(duck, 3);
    openBori();
    tap("Button_add");
    const auto icon = "FileNode_prop4/Image_icon";
    const auto shown = [&] {
        return text("FileNode_prop4/Text_num") + " " + std::to_string(PetData->getOwnPetData(bori)->level);
    };
    const std::string guide = text("Image_lvl1/Text_pet_guidenum_M");
    pass(1);

    dragAt(middleOf(icon), {5, 5}, 1);
    EXPECT_THAT(sent<wire::CUseProp>(), IsEmpty()) << "the finger left the treat";
    EXPECT_EQ(shown(), "3 1");

    toasts.clear();
    network.holdsRequests = true;
    hold(icon, 2);
    EXPECT_THAT(toasts, ElementsAre(Language->petui.not_enought_prop));
    EXPECT_EQ(shown(), "0 1");
    EXPECT_NE(text("Image_lvl1/Text_pet_guidenum_M"), guide);
    server.edit(playerId(), [](save::Player& player) { player.clear_props(); });
    network.holdsRequests = false;
    settle();
    EXPECT_EQ(shown(), "3 1") << "refused";
    EXPECT_EQ(text("Image_lvl1/Text_pet_guidenum_M"), guide);

    tap("Button_OK");
    give(duck, 3);
    std::string promised;
    hold(icon, 2, [&] { promised = text("Node_panel/Image_favorbar"); });
    settle();
    EXPECT_EQ(sent<wire::CUseProp>().back().num(), 3);
    EXPECT_GT(stored().level(), 1);
    EXPECT_EQ(text("Node_panel/Image_favorbar"), promised);

    give(duck, 2);
    const auto requests = sent<wire::CUseProp>().size();
    network.holdsReplies = true;
    tapQuickly(icon, 3);
    EXPECT_THAT(sent<wire::CUseProp>(), SizeIs(requests + 2)) << "each tap goes out at once, as long as there is one";
    EXPECT_TRUE(shows("Button_sure"));
    network.holdsReplies = false;
}

TEST_F(PetsPlayed, AChefGrowsOnlyAsFarAsTheManagerCanLead) {
    // The manager can lead 109 points. The waiter takes 91 of them. The chef takes 9, and 2 more with each level.
    constexpr int gamja = 6005, waiter = 6007, highest = 5;
    editRecord([](save::Player& player) {
        ownPet(player, bori).set_level(2);
        ownPet(player, waiter).set_level(42);
        for (int slot = 0; const int pet_id : {bori, gamja, waiter}) player.mutable_staff(slot++)->set_pet_id(pet_id);
    });
    own(goldenBone, 10);
    Ways::petDetail(gamja);
    tap("Button_add");
    hold("FileNode_prop5/Image_icon", 2);
    settle();
    EXPECT_THAT(toasts, Contains(Language->petui.team_favour_max));
    EXPECT_EQ(stored(gamja).level(), highest) << "though the bone is worth a level more";

    wire::CUseProp unchecked;
    unchecked.set_prop_id(goldenBone);
    unchecked.set_param(gamja);
    unchecked.set_num(5);
    NetEngine->sendMessage(unchecked);
    settle();
    EXPECT_EQ(stored(gamja).level(), highest);
    EXPECT_EQ(PropData->getPropNums(goldenBone), 9);
}

TEST_F(PetsInJapan, AHoldGivesOneTreat) {
    own(biscuit, 5);
    openBori();
    tap("Button_add");
    hold("FileNode_prop1/Image_icon", 2);
    settle();
    EXPECT_EQ(PropData->getPropNums(biscuit), 4);
}

TEST_F(PetsInJapan, APetTellsTheStoriesOfTheLevelsThatItReaches) {
    editBori([](wire::PetData& pet) { pet.set_level(9); });
    own(goldenBone, 9);
    openBori();
    tap("Button_add");
    tap("FileNode_prop5/Image_icon");
    waitFor("Text_skill_name_M");
    EXPECT_EQ(StoryNode->last_story_id, 0) << "the new skill is announced first";
    ASSERT_TRUE(playUntil([] { return StoryNode->last_story_id == 3002; }, 5));
    ASSERT_TRUE(playUntil([&] { return tapAt({300, 100}), StoryNode->last_story_id == 0; }));
    EXPECT_THAT(DyPetStory->petStorys[bori], IsEmpty());
}

TEST_F(PetsPlayed, MissingTreatsAreBoughtAsFarAsTheMoneyGoes) {
    own(duck, 0);
    own(PROP_BLUE_DIAMOND_ID, 28 * 25 + 27);
    openBori();
    tap("Button_add");
    tap("FileNode_prop4/Image_icon");
    tap("Button_sure");
    EXPECT_THAT(sent<wire::CShopping>(), IsEmpty());
    toasts.clear();
    hold("Button_plus", 4);
    EXPECT_EQ(text("Text_propnum"), "25");
    EXPECT_THAT(toasts, ElementsAre(Language->not_enough_money));
    tap("Button_minus");
    EXPECT_EQ(text("Text_pricenum_M"), "672");
    tap("Button_sure");
    waitUntilGone("Button_sure");
    EXPECT_EQ(text("FileNode_prop4/Text_num"), "24");
}

TEST_F(PetsPlayed, OfTwoEqualSkillsTheTappedOneIsRolledAgain) {
    editBori([](wire::PetData& pet) {
        for (const int slot : {0, 1}) {
            auto& skill = *pet.add_skill_datas();
            skill.set_gird_id(slot);
            skill.set_skill_id(1);
            skill.set_x(7 + slot);
            skill.set_exchange(slot ? 0 : 12);
        }
    });
    own(ITEM_SKILL_CAN, 10);
    openBori();
    hold("Image_skill", 1);
    EXPECT_EQ(toasts.back(), ConfigData->st_skill.at(1).skill_desc + "7") << "a hold tells what this slot has rolled";
    tap("Image_skill");
    EXPECT_EQ(text("Text_propnum_M"), "10/10");
    tap("Button_reset");
    settle();
    EXPECT_NE(stored().skill_datas(0).skill_id(), 1);
    EXPECT_EQ(stored().skill_datas(1).skill_id(), 1);
    tap("Image_normal");
    EXPECT_EQ(text("Text_propnum_M"), "1/0");
    tap("Button_reset");
    EXPECT_EQ(dialogs.back(), Language->petui.not_enough_skill_can);
}

TEST_F(PetsPlayed, TheWardrobeOpensOnTheWornSkinAndMayCloseBeforeTheAnswer) {
    editBori([](wire::PetData& pet) {
        pet.add_skins(600104);
        pet.set_skin(600104);
    });
    openBori();
    tap("Image_word_cskin");
    EXPECT_TRUE(shows("Image_put3"));
    drag("Widget_carousel", {69, 0});
    EXPECT_TRUE(shows("Image_put3")) << "less than half a card";
    tapAt(middleOf("Widget_carousel") - engine::Vec2{140, 0});
    EXPECT_THAT(find<engine::Image>("Image_zhuangtai2").path(), HasSubstr("way3"));
    EXPECT_FALSE(shows("Button_buy") || shows("Button_put"));
    pressBack();  // as Image_word_back does
    tap("Image_word_cskin");
    EXPECT_TRUE(shows("Image_put3")) << "what was only tried on is put away";

    for (int card = 0; card < 4; ++card) drag("Widget_carousel", {180, 0});
    network.holdsReplies = true;
    tap("Button_put");
    find("Widget_touch").parent()->parent()->parent()->removeFromParent();
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(PetData->getPetSkin(bori), bori);
    EXPECT_EQ(stored().skin(), 0);
}

TEST_F(PetsPlayed, EscapeFetchesAWardrobeThatWasPushedAsideAndThenLeavesIt) {
    openBori();
    tap("Image_word_cskin");
    tap("Button_youyi");
    waitFor("Button_zuoyi");
    pressBack();
    waitFor("Button_youyi");
    pressBack();
    EXPECT_TRUE(shows("Image_word_cskin"));
}

TEST_F(PetsPlayed, TenDrawsAreRevealedInTurnAndCanBeSkippedFromTheFirstPetOn) {
    own(ITEM_SUMMON_TICKET, 20);
    const int before = record().pets_size();
    tap("Button_call");
    recruit("Button_recuit10");
    waitFor("TouchOverLayer");
    pressBack();
    EXPECT_TRUE(shows("TouchOverLayer")) << "nobody is skipped before the first pet";
    waitFor("Button_skip");
    pressBack();
    EXPECT_THAT(texts("Text_petname_M"), SizeIs(10));
    EXPECT_THAT(findAll("Image_new"), SizeIs(record().pets_size() - before));
    tap("Button_OK");
    pass(5);
    EXPECT_FALSE(shows("Node_stage")) << "what was skipped stays skipped";

    recruit("Button_recuit10");
    waitFor("Node_stage");
    tapAt({600, 400});
    const std::string first = watchReveal();
    EXPECT_TRUE(shows("Node_stage"));
    tap("Button_skip");
    EXPECT_EQ(texts("Text_petname_M").front(), first) << "a tap into the light did nothing";
    tap("Button_OK");
    tap("Button_recuit");
    tap("Button_YES");
    pass(1);
    EXPECT_EQ(dialogs.back(), Language->not_summon_book);
}

TEST_F(PetsPlayed, ADuplicateShowsItsBreakLevelsInOrderAndThenItsPrice) {
    PetData->addBraks(bori, 4);
    PetData->addBraks(bori, 5);
    Define->TenSummonData = {{bori, true}, {bori, true}, {bori, true}, {6002, true, 600201}};
    PetShowLayer::showDraw(Define->TenSummonData);
    for (const char* level : {"+4", "+5"}) {
        EXPECT_EQ(text(waitFor("Text_breakNum_M")), level);
        watchReveal();
    }
    waitFor("Node_get");
    tap("Button_skip");
    EXPECT_THAT(texts("Text_petname_M"), SizeIs(4)) << "a skin without its pet has a card too";
}

TEST_F(PetsPlayed, ARewardedPetIsRevealedOnlyWhileItIsNew) {
    for (const bool isNew : {true, false}) {
        server.happen(playerId(), [](Visit& visit) { grant(visit, RW_HERO, 6016, 1); });
        pass(1);
        RewardTip->addToShow(RW_HERO, 6016, 1);
        EXPECT_EQ(shows("Node_stage"), isNew);
        EXPECT_FALSE(shows("Button_skip"));
        if (isNew) watchReveal();
        EXPECT_FALSE(shows("Button_OK"));
    }
}

TEST_F(PetsPlayed, TheTabForEventsHasNoPool) {
    tap("Button_call");
    tap("CheckBox_hunt");
    tap("CheckBox_rent");
    EXPECT_THAT(toasts, Contains(Language->not_open));
    EXPECT_TRUE(shows("Image_chosen2"));
    tap("Button_populartip");
    EXPECT_EQ(texts("Text_Npet").front(), "N: 63%");
    pressBack();

    auto& touch = engine::Loop::current()->dispatcher;
    touch.fingerDown(1, middleOf("Button_populartip"));
    tap("Button_guanbi");
    touch.fingerUp(1);
    pass(1);
    EXPECT_FALSE(shows("Text_Npet")) << "the button has gone from under the finger";
}

TEST_F(PetsInJapan, EachPoolTakesItsOwnTicketAndTheChancesAreOnTheWeb) {
    own(ITEM_SUMMON_TICKET, 5);
    own(ITEM_SUMMON_TICKET2, 1);
    tap("Button_call");
    tap("Button_fanye2");
    EXPECT_EQ(text("Text_zhaohuannum"), "1");

    std::string page;
    engine::platform.browser = [&](const std::string& url) { return page = server.answer(url, {}).body, true; };
    tap("Button_populartip");
    engine::platform.browser = nullptr;
    EXPECT_THAT(page, AllOf(HasSubstr("UR: 3%"), HasSubstr("15.75%")));
    EXPECT_THAT(texts("Text_Npet").front(), HasSubstr("%")) << "where no browser has come up";
    pressBack();

    recruit("Button_recuit");
    waitFor("TouchOverLayer");
    pressBack();
    waitFor("Node_message/Text_name_M");
    EXPECT_EQ(PropData->getPropNums(ITEM_SUMMON_TICKET), 5);
    EXPECT_EQ(PropData->getPropNums(ITEM_SUMMON_TICKET2), 0);
}

TEST_F(PetsInJapan, APhoneShowsTheChancesInsideTheGame) {
    tap("Button_call");
    engine::platform.name = "android";
    engine::RecordedBridge phone;
    const auto asked = [&](const char* method) {
        const auto isIt = [=](const auto& call) { return call.type == "WebView" && call.method == method; };
        const auto call = std::ranges::find_if(phone.calls, isIt);
        return call == phone.calls.end() ? nullptr : &call->arguments;
    };
    tap("Button_populartip");
    pass(1);
    ASSERT_TRUE(asked("open") && asked("place"));
    EXPECT_THAT(server.answer(asked("open")->at(1).text(), {}).body, HasSubstr("UR: 3%"));
    tap("Button_close");
    pass(1);
    EXPECT_TRUE(asked("close"));
    EXPECT_TRUE(canTap("Button_recuit"));
}

TEST_F(PetsPlayed, OnlyWhoseChancesAreUpInAPoolIsAnnouncedThere) {
    tap("Button_call");
    EXPECT_THAT(find("Node_faces").children(), SizeIs(3));
    tap("CheckBox_hunt");
    pass(1);
    EXPECT_THAT(find("Node_faces").children(), SizeIs(2)) << "one of the three doesn't come for corks";
}

TEST_F(PetsPlayed, DrawsMatchTheDisclosedChances) {
    constexpr int draws = 100'000;
    for (const auto& [pool, event] : {std::pair(1, true), {1, false}, {2, false}}) {
        if (!event) jumpTo({2024, 5, 20, 12 + pool, 0, 0}), settle();
        const auto favoured = DyActivity->favouredPets();
        ASSERT_EQ(favoured.empty(), !event);
        std::map<int, double> percent;
        server.happen(playerId(), [&](Visit& visit) {
            for (int i = 0; i < draws; ++i) percent[drawRecruit(visit, pool, favoured).item_id()] += 100.0 / draws;
        });
        std::map<int, double> ofQuality;
        const auto disclosed = ConfigData->st_summon_rate.find(pool);
        EXPECT_EQ(percent.size(), disclosed.size());
        // Four standard deviations.
        const auto leeway = [](double rate) { return 4 * std::sqrt(rate * (100 - rate) / draws); };
        for (const SummonRateRow& row : disclosed) {
            std::vector<const SummonRateRow*> quality;
            for (const SummonRateRow& other : disclosed)
                if (other.quality == row.quality) quality.push_back(&other);
            const double rate = recruitment::rateOf(row, quality, favoured);
            EXPECT_EQ(rate > *engine::parseNumber(row.rate), std::ranges::count(favoured, row.pet_id) > 0);
            EXPECT_NEAR(percent[row.pet_id], rate, leeway(rate)) << "pool " << pool << ", " << row.pet_id;
            ofQuality[row.quality] += percent[row.pet_id];
        }
        for (const SummonRateRow& row : disclosed)
            EXPECT_NEAR(ofQuality[row.quality], row.quality_rate, leeway(row.quality_rate));
    }
}

// ---- the server alone ----

template <class Request>
Request request(const std::string& fields) {
    Request made;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &made));
    return made;
}

struct PetRequests : Test {
    PetRequests() {
        player.login("somebody", "몽이네");
        for (const int prop_id : {biscuit, goldenBone, 50015, 50002, 50021, 50023, 50024, 50008, 50001})
            server.give(player.id, prop_id, 500);
    }
    template <class Reply, class Request>
    Reply ask(const std::string& fields) {
        return player.ask<Reply>(request<Request>(fields));
    }
    template <class Reply, class Request>
    void expectRefused(const std::string& fields, wire::error_message code) {
        const std::string before = server.record(player.id).DebugString();
        EXPECT_EQ((ask<Reply, Request>(fields).ret()), code) << fields;
        EXPECT_EQ(server.record(player.id).DebugString(), before) << fields;
    }
    std::int64_t count(int prop_id) const {
        const save::Player record = server.record(player.id);
        return std::ranges::find(record.props(), prop_id, &wire::PropItemData::prop_id)->num();
    }

    SteppedServer server;
    Player player{server};
};

TEST_F(PetRequests, WhatIsNotAllowedCostsNothing) {
    using namespace wire;
    expectRefused<SUseProp, CUseProp>("prop_id: 50015 param: 6001 num: 1", BAD_REQUEST);  // a cat's treat
    expectRefused<SUseProp, CUseProp>("prop_id: 50010 param: 6001 num: -1", BAD_REQUEST);
    expectRefused<SUseProp, CUseProp>("prop_id: 50010 param: 6001 num: 900", PROP_NOT_ENOUGH);
    expectRefused<SUseProp, CUseProp>("prop_id: 50010 param: 6016 num: 1", NOT_OWNED);
    expectRefused<SUseProp, CUseProp>("prop_id: 50021 param: 6001 num: 1", LIMIT_REACHED);
    expectRefused<SChangePetSkill, CChangePetSkill>("pet_id: 6001 prop_id: 50023", SLOT_LOCKED);
    expectRefused<SStudyExclusiveSkill, CStudyExclusiveSkill>("pet_id: 6001 pos: 1", LEVEL_TOO_LOW);
    expectRefused<SStudyExclusiveSkill, CStudyExclusiveSkill>("pet_id: 6001 pos: 4", BAD_REQUEST);
    expectRefused<SStudyPetNote, CStudyPetNote>("pet_id: 6001 note_id: 1", LEVEL_TOO_LOW);
    expectRefused<SStudyPetNote, CStudyPetNote>("pet_id: 6001 note_id: 10", NOT_FOUND);  // another pet's
    expectRefused<SSetPetSkin, CSetPetSkin>("pet_id: 6001 skin_id: 600101", NOT_OWNED);
    expectRefused<SPetSummon, CPetSummon>("pool_id: 1 num: 3", BAD_REQUEST);
    expectRefused<SPetSummon, CPetSummon>("pool_id: 2 num: 1", PROP_NOT_ENOUGH);
    expectRefused<SPetSummon, CPetSummon>("pool_id: 7 num: 1", NOT_OPEN);
}

TEST_F(PetRequests, RecruitsComeWithTheChancesThatTheRequestNames) {
    using namespace wire;
    const std::vector<int> event{6011, 6012, 6013};
    server.give(player.id, ITEM_SUMMON_TICKET, 4000);
    const auto draw = [&](const char* favoured) {
        int found = 0;
        for (int call = 0; call < 200; ++call) {
            const auto drawn = ask<SPetSummon, CPetSummon>("pool_id: 1 num: 10 " + std::string(favoured));
            for (const auto& recruit : drawn.rewards()) found += std::ranges::count(event, recruit.item_id());
        }
        return found;
    };
    const int plain = draw("");
    EXPECT_GT(draw("favoured: [6011, 6012, 6013]"), plain * 1.3);
    // Refused, as no activity gives such good chances.
    expectRefused<SPetSummon, CPetSummon>("pool_id: 1 num: 1 favoured: 6013", CHANCES_CHANGED);
}

TEST_F(PetRequests, ItemsAreUsedByTheirKind) {
    using namespace wire;
    server.edit(player.id, [](save::Player& record) {
        ownPet(record, bori).set_level(99);
        ownPet(record, bori).set_fidelity(95);
    });
    const auto bones = count(goldenBone);
    ask<SUseProp, CUseProp>("prop_id: 50014 param: 6001 num: 400");
    EXPECT_EQ(count(goldenBone), bones - 50) << "no more than the last level takes";
    const save::Player record = server.record(player.id);
    EXPECT_THAT(findPet(record, bori)->skill_datas(),
                AllOf(SizeIs(10), Each(Property(&SkillData::skill_id, Lt(1000)))));
    expectRefused<SUseProp, CUseProp>("prop_id: 50014 param: 6001 num: 1", LIMIT_REACHED);

    EXPECT_EQ((ask<SUseProp, CUseProp>("prop_id: 50021 param: 6001 num: 1").param2()), 100);

    const auto books = count(50002);
    std::set<int> listed;
    for (const auto opened = ask<SUseProp, CUseProp>("prop_id: 50002 num: 100");
         const auto& entry : opened.reward_datas())
        EXPECT_TRUE(listed.insert(entry.reward_id()).second) << "equal rewards are one";
    EXPECT_THAT(listed, Not(IsEmpty()));
    EXPECT_EQ(count(50002), books - 100);
    EXPECT_GT(server.record(player.id).recipes_size(), record.recipes_size());
}

}  // namespace
