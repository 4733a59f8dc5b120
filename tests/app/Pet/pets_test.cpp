#include "rules/formulas/Pets.h"
#include "ClientTest.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPetStory.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Define.h"
#include "app/Pet/PetPortrait.h"
#include "app/Pet/PetSceneLayer.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/PetEvents.h"
#include "app/texts/PetTexts.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::SizeIs;

namespace {

template <class Table, class Row>
void fill(Table& table, std::vector<Row> rows) {
    table = Table(std::move(rows));
}

template <class Row>
Row row(std::initializer_list<std::pair<int Row::*, int>> numbers) {
    Row made{};
    for (const auto& [column, value] : numbers) made.*column = value;
    return made;
}

wire::PetData pet(int pet_id, int level = 1, int exp = 0) {
    wire::PetData data;
    data.set_pet_id(pet_id);
    data.set_own_id(7);
    data.set_level(level);
    data.set_exp(exp);
    data.set_fidelity(100);
    return data;
}
void addSkill(wire::PetData& pet, int gird_id, int skill_id, int x) {
    auto& skill = *pet.add_skill_datas();
    skill.set_gird_id(gird_id);
    skill.set_skill_id(skill_id);
    skill.set_x(x);
}

// Four pets, two of them with the same values; the rest of the tables is the game's own.
struct PetTest : ClientTest {
    explicit PetTest(Country country = Country::Korea) : ClientTest(country) {
        logIn();
        RoleData->player_info.player_id = 7;
        std::vector<PetRow> pets;
        for (const int id : {6001, 6002, 6003, 6004}) {
            pets.push_back(row<PetRow>({{&PetRow::pet_id, id},
                                        {&PetRow::quality, id == 6004 ? 4 : 3},
                                        {&PetRow::guide_initial, 100},
                                        {&PetRow::guide_grow, 9},
                                        {&PetRow::ability_initial, 40},
                                        {&PetRow::ability_grow, 5},
                                        {&PetRow::salary_initial, 41},
                                        {&PetRow::career, 2},
                                        {&PetRow::cost, 20},
                                        {&PetRow::open, id != 6003},
                                        {&PetRow::unique_skill1, 901},
                                        {&PetRow::unique_skill2, 902},
                                        {&PetRow::unique_skill3, 903}}));
        }
        for (PetRow& pet : pets) pet.pet_name = std::to_string(pet.pet_id);
        fill(ConfigData->st_pet, pets);
        std::vector<PetBreakRow> breaks;
        for (const auto& [level, command, ability] : {std::array{1, 25, 20}, {2, 55, 40}})
            breaks.push_back(row<PetBreakRow>({{&PetBreakRow::quality, 3},
                                               {&PetBreakRow::break_level, level},
                                               {&PetBreakRow::add_command, command},
                                               {&PetBreakRow::add_ability, ability}}));
        fill(ConfigData->st_pet_break, breaks);
        fill(ConfigData->st_res_lv, std::vector{row<RestaurantLevelRow>({{&RestaurantLevelRow::employee_max, 10}})});
        fill(ConfigData->st_skill,
             std::vector{skill(1, effects::LEADERSHIP, 4), skill(2, effects::LEADERSHIP_PERCENT, 4),
                         skill(3, effects::OWN_SALARY, 2), skill(4, effects::OWN_SALARY_PERCENT, 4),
                         skill(5, effects::DISH_COLOR, 4), skill(6, effects::DISH_COLOR_PERCENT, 4),
                         skill(902, effects::OWN_SALARY, 4)});
    }

    static SkillRow skill(int id, int type, int career) {
        SkillRow made = row<SkillRow>({{&SkillRow::skill_id, id},
                                       {&SkillRow::skill_type, type},
                                       {&SkillRow::skill_value, 5},
                                       {&SkillRow::career_limit, career}});
        made.skill_desc = "more ";
        return made;
    }

    void own(const std::vector<wire::PetData>& pets) {
        wire::SGetAllPets all;
        for (const auto& pet : pets) *all.add_pet_datas() = pet;
        receive(all);
    }
    void employ(const wire::PetData& pet, int job, int gird_id = 1) {
        wire::SGetTeam team;
        auto& slot = *team.add_pet_jobs();
        *slot.mutable_pet_data() = pet;
        slot.set_job(job);
        slot.set_gird_id(gird_id);
        receive(team);
    }
};

TEST_F(PetTest, ValuesGrowWithLevelBreakAndTeam) {
    wire::PetData grown = pet(6001, 11);
    grown.set_advance(2);
    addSkill(grown, 0, 1, 10);
    addSkill(grown, 1, 2, 5);
    addSkill(grown, 2, 3, 2);  // for chefs only
    addSkill(grown, 3, 4, 10);
    addSkill(grown, 4, 5, 2);
    addSkill(grown, 5, 6, 10);
    own({grown});
    EXPECT_EQ(PetData->getGuide(6001), 100 + 90 + 55);
    EXPECT_EQ(PetData->getGuide(6001, 12), 100 + 99 + 55);
    EXPECT_EQ(PetData->getAbility(6001), 40 + 50 + 40);
    EXPECT_EQ(PetData->getSalary(6001, 11), 41);
    EXPECT_EQ(PetData->getGuide(6002), 100) << "not owned";
    EXPECT_EQ(PetData->getGuide(1), 0) << "unknown";

    employ(grown, 2);
    EXPECT_EQ(PetData->getGuide(6001), 265);
    EXPECT_EQ(PetData->getSalary(6001, 11), 35);
    EXPECT_EQ(PetData->getMenuDataForSkill({30, 30, -4, 30, 30}), (recipes::Attributes{35, 30, -4, 30, 30}));
    employ(grown, 3);
    EXPECT_EQ(PetData->getSalary(6001, 11), 36) << "0.9 * 41 without the chef's skill";

    // Each pet is best at the job that it was made for.
    const struct {
        int career;
        double accounting, cooking, service;
    } jobs[] = {{1, 130, 65, 65}, {2, 65, 130, 65}, {3, 65, 65, 130}, {4, 65, 65, 65}, {5, 0, 0, 0}};
    for (const auto& job : jobs) {
        EXPECT_EQ(PetData->getNewAttributeOfId(job.career, 6001, PetDataModule::TYPE_ACCOUNTANT), job.accounting);
        EXPECT_EQ(PetData->getNewAttributeOfId(job.career, 6001, PetDataModule::TYPE_COOKING), job.cooking);
        EXPECT_EQ(PetData->getNewAttributeOfId(job.career, 6001, PetDataModule::TYPE_SETVE), job.service);
        EXPECT_EQ(PetData->getNewAttributeOfId(job.career, 6001, PetDataModule::TYPE_CHARM), 26);
        EXPECT_EQ(PetData->getNewAttributeOfId(job.career, 6002, PetDataModule::TYPE_CHARM), 0);
    }
}

TEST_F(PetTest, ListsAreSortedWithTheOwnPetsFirstAmongEquals) {
    wire::PetData strong = pet(6003, 5, 40);
    strong.set_advance(1);
    own({strong, pet(6002, 5, 70)});
    const auto sorted = [](PetDataModule::Own_Type which, PetDataModule::Sort_Type order) {
        std::vector<ListedPet> pets = PetData->getOwnData(which);
        PetData->getSortData(order, pets);
        std::vector<int> ids;
        for (const ListedPet& pet : pets) ids.push_back(pet.row->pet_id);
        return ids;
    };
    using P = PetDataModule;
    EXPECT_THAT(sorted(P::OWN_ALL, P::SORT_FAVOUR), ElementsAre(6002, 6003, 6001, 6004));
    EXPECT_THAT(sorted(P::OWN_ALL, P::SORT_GUIDE), ElementsAre(6003, 6002, 6001, 6004));
    EXPECT_THAT(sorted(P::OWN_ALL, P::SORT_QUALITY), ElementsAre(6004, 6002, 6003, 6001));
    EXPECT_THAT(sorted(P::OWN_HAVE, P::SORT_ABILITY), ElementsAre(6003, 6002));
    EXPECT_THAT(sorted(P::OWN_HAVE_NOT, P::SORT_ABILITY), ElementsAre(6001, 6004));
    EXPECT_EQ(PetData->getPetrOwnRate(), 0.5);
}

TEST_F(PetTest, SkillsAreDescribedWithTheValueOfTheirSlot) {
    wire::PetData rolled = pet(6001);
    addSkill(rolled, 3, 2, 4);
    own({rolled});
    const SkillRow& percent = *ConfigData->st_skill.find(2);
    EXPECT_EQ(PetData->skillDesc(percent, 6001, 3), "more 4%");
    EXPECT_EQ(PetData->skillDesc(percent, 6001, 2), "more 5%");
    EXPECT_EQ(PetData->skillDesc(percent), "more 5%");
}

TEST_F(PetTest, WearsOnlyASkinThatItHas) {
    wire::PetData dressed = pet(6001), bare = pet(6002);
    dressed.add_skins(600101);
    dressed.set_skin(600101);
    bare.set_skin(600201);
    own({dressed, bare});
    EXPECT_EQ(PetData->getPetSkin(6001), 600101);
    EXPECT_EQ(PetData->getPetSkin(6002), 6002);
    EXPECT_THAT(PetData->newPetSkinData, IsEmpty()) << "what the login lists is not new";

    wire::SNewPetSkin skin;
    skin.set_pet_id(6001);
    skin.set_skin_id(600102);
    receive(skin);
    EXPECT_TRUE(PetData->isOwnPetSkin(6001, 600102));
    EXPECT_EQ(PetData->getPetSkin(6001), 600101) << "a new skin is not put on";
    EXPECT_THAT(rewards, SizeIs(1));
    Define->OnSummonLayer = true;
    receive(skin);
    EXPECT_THAT(rewards, SizeIs(1)) << "recruitment shows it itself";
}

TEST_F(PetTest, LevelUpTellsWhichSkillsAreNew) {
    wire::PetData before = pet(6001, 19);
    addSkill(before, 0, 1, 1);
    own({before});
    NewSkills opened;
    QvEventCenter->RegisterEvent(QvEvent::updatePetLevelUpSkill, this,
                                 [&](const NewSkills& skills) { opened = skills; });
    watch(QvEvent::updatePetLevel);

    wire::SPetLevelUp up;
    *up.mutable_pet_data() = pet(6001, 20, 3);
    receive(up);
    EXPECT_THAT(events, SizeIs(1));
    EXPECT_EQ(opened.pet_id, 0);
    EXPECT_THAT(PetData->getSkillData(6001), SizeIs(1));

    addSkill(*up.mutable_pet_data(), 1, 2, 6);
    addSkill(*up.mutable_pet_data(), 0, 1, 1);
    receive(up);
    ASSERT_THAT(opened.skills, SizeIs(1));
    EXPECT_EQ(opened.skills[0].skill_id, 2);
    EXPECT_EQ(PetData->getOwnPetData(6001)->exp, 3);

    up.mutable_pet_data()->set_pet_id(6002);
    receive(up);
    EXPECT_FALSE(PetData->isOwnPet(6002)) << "a message about a pet that is not there changes nothing";
}

TEST_F(PetTest, AppointmentAsksForTheTeamAgain) {
    wire::SSetPet reply;
    reply.set_ret(wire::SUCCESS);
    receive(reply);
    EXPECT_THAT(sent<wire::CGetTeam>(), SizeIs(1));
    reply.set_ret(wire::TEAM_LEAD_POINT_ONT_ENOUGH);
    receive(reply);
    EXPECT_THAT(sent<wire::CGetTeam>(), SizeIs(1));
    ASSERT_THAT(dialogs, SizeIs(1));
    EXPECT_EQ(dialogs[0].msg, Language->petui.manager_leader_not_enough);
}

TEST_F(PetTest, UnhappyStaffIsReportedTwiceAtMost) {
    own({pet(6001)});
    employ(pet(6001), 1);
    watch(QvEvent::updateButtonTalk);
    wire::SChangeFidelity change;
    auto& loyalty = *change.add_data();
    loyalty.set_pet_id(6001);
    for (const int fidelity : {60, 55, 54, 53}) {
        loyalty.set_fidelity(fidelity);
        receive(change);
    }
    EXPECT_THAT(events, SizeIs(2));
}

struct PetInJapanTest : PetTest {
    const engine::TemporaryFolder device;
    const std::string usual = engine::files.writablePath();
    ~PetInJapanTest() override { engine::files.setWritablePath(usual); }

    PetInJapanTest() : PetTest(Country::Japan) {
        engine::files.setWritablePath(device.path);
        std::vector<PetStoryRow> stories;
        for (const int level : {11, 13, 20})
            stories.push_back(row<PetStoryRow>(
                {{&PetStoryRow::pet_id, 6001}, {&PetStoryRow::favor_lv, level}, {&PetStoryRow::story_id, level}}));
        fill(ConfigData->st_pet_story, stories);
    }
};

TEST_F(PetInJapanTest, BaseLookOfANewPetIsNoDrawOfItsOwn) {
    wire::SNewPet added;
    *added.mutable_pet_data() = pet(6001);
    added.mutable_pet_data()->add_skins(6001);
    receive(added);
    wire::SPetSummon drawn;
    for (const auto& [type, id] : {std::pair<int, int>{RW_HERO, 6001}, {RW_ICON_RIM, 6001}, {RW_ICON_RIM, 600101}}) {
        drawn.add_rewards()->set_reward_type(type);
        drawn.mutable_rewards()->rbegin()->set_item_id(id);
    }
    receive(drawn);
    EXPECT_THAT(PetData->Local_Summon_PetId,
                ElementsAre(PetDataModule::Drawn{RW_HERO, 6001}, PetDataModule::Drawn{RW_ICON_RIM, 600101}));
    EXPECT_THAT(reported(146), IsSupersetOf(Fields{{"gachaid", "1"}, {"rotation", "1"}}));
}

TEST_F(PetInJapanTest, UntoldStoriesWaitForTheirPlayer) {
    const auto untold = [](int player_id) {
        RoleData->player_info.player_id = player_id;
        DyPetStory.load();
        DyPetStory->readData();
        std::vector<int> levels;
        for (const PetStoryRow* story : DyPetStory->petStorys[6001]) levels.push_back(story->favor_lv);
        return levels;
    };
    DyPetStory->addStories(6001, 10, 12);
    DyPetStory->addStories(6001, 12, 13);
    EXPECT_THAT(untold(8), IsEmpty());
    EXPECT_THAT(untold(7), ElementsAre(11, 13));
    DyPetStory->removeFirst(6001);
    DyPetStory->saveDataCache(6001);
    EXPECT_THAT(untold(7), ElementsAre(13));
    DyPetStory->removeFirst(6001);
    DyPetStory->saveDataCache(6001);
    EXPECT_THAT(untold(7), IsEmpty());
}

// The pet collection, operated by touch. The player has one pet.
struct PetSceneTest : PetTest {
    PetSceneTest() {
        useGameFiles(device.path);
        own({pet(6002, 5)});
        loop.enterScene(engine::make<engine::Node>());
        screen = ScreenLayer::open<PetSceneLayer>();
        pass(1);
    }
    ~PetSceneTest() override { engine::files = engine::Files(); }

    // The cards in view, by the names on them.
    std::map<std::string, LayoutMap> cards() const {
        std::map<std::string, LayoutMap> shown;
        for (const auto& node : screen->descendant("ScrollView_pet")->children()) {
            const LayoutMap card(node);
            if (card.find("Text_petname_M") && node->isShown()) shown[card.text("Text_petname_M").text()] = card;
        }
        return shown;
    }

    const engine::TemporaryFolder device;
    engine::Ref<PetSceneLayer> screen;
};

TEST_F(PetSceneTest, APetComesForBadges) {
    RoleData->player_info.zelk_coin = 19;
    tap(cards()["6001"]["Button_exchange"]);
    RoleData->player_info.zelk_coin = 20;
    tap(cards()["6003"]["Button_exchange"]);
    EXPECT_THAT(toasts, SizeIs(2)) << "too few badges, and a pet that is not for exchange";
    EXPECT_THAT(dialogs, IsEmpty());

    tap(cards()["6001"]["Button_exchange"]);
    ASSERT_THAT(dialogs, SizeIs(1));
    EXPECT_THAT(sent<wire::CPetExchange>(), IsEmpty());
    dialogs[0].callback(true);
    step();
    ASSERT_THAT(sent<wire::CPetExchange>(), SizeIs(1));
    EXPECT_EQ(sent<wire::CPetExchange>()[0].pet_id(), 6001);

    wire::SNewPet added;
    *added.mutable_pet_data() = pet(6001);
    receive(added);
    wire::SPetExchange reply;
    reply.set_ret(wire::SUCCESS);
    reply.set_pet_id(6001);
    receive(reply);
    EXPECT_THAT(screen->ownPetIds(), ElementsAre(6002, 6001));
    EXPECT_FALSE(cards()["6001"]["Button_exchange"].isShown());
    EXPECT_THAT(rewards, SizeIs(1));
}

TEST_F(PetSceneTest, CardsShowNothingOfThePetBefore) {
    const auto showsValues = [this](const std::string& name) {
        return cards()[name]["Image_kuang1"].descendant("Text_nengli_num_M")->isShown();
    };
    EXPECT_TRUE(showsValues("6002"));
    tap("Button_paixu1");
    tap("Button_haveno");
    EXPECT_FALSE(screen->descendant("Image_paixu1bg")->isShown());
    EXPECT_THAT(cards(), SizeIs(3));
    for (const auto& [name, card] : cards()) {
        EXPECT_FALSE(showsValues(name)) << name;
        EXPECT_FALSE(card["AtlasLabel_level"].isShown()) << name;
        EXPECT_TRUE(card["Button_exchange"].isShown()) << name;
    }
}

TEST_F(PetSceneTest, APetInASkinKeepsItsName) {
    auto skin = row<PetSkinRow>({{&PetSkinRow::config_id, 6002}, {&PetSkinRow::skin_id, 600201}});
    skin.skin_name = "raincoat";
    fill(ConfigData->st_pet_skin, std::vector{skin});
    wire::PetData dressed = pet(6002, 5);
    dressed.add_skins(600201);
    dressed.set_skin(600201);
    own({dressed});
    QvEventCenter->DispichEvent(QvEvent::updatePetSkin);
    ASSERT_EQ(PetData->getPetName(6002), "raincoat");
    EXPECT_TRUE(cards().contains("6002"));
}

// One pet at close range, opened from its card. The player has three.
struct PetDetailTest : PetSceneTest {
    PetDetailTest() {
        own({pet(6001, 8), pet(6002, 5), pet(6003, 3)});
        std::vector<PetFaceRow> faces;
        for (const auto& [position, favour, word] : {std::tuple{1, 0, "ears"}, {2, 0, "face"}, {3, 9, "chest"}}) {
            faces.push_back(row<PetFaceRow>({{&PetFaceRow::pet_id, 6001},
                                             {&PetFaceRow::position, position},
                                             {&PetFaceRow::favour, favour},
                                             {&PetFaceRow::express, 2},
                                             {&PetFaceRow::weight, 1}}));
            faces.back().word = word;
        }
        fill(ConfigData->st_pet_face, faces);
        std::vector<PetExpRow> levels;
        for (int level = 1; level <= 100; ++level)
            levels.push_back(row<PetExpRow>({{&PetExpRow::favour_level, level},
                                             {&PetExpRow::favour_exp, level * 20},
                                             {&PetExpRow::skill_num, level / 10}}));
        fill(ConfigData->st_pet_exp, levels);
        QvEventCenter->DispichEvent(QvEvent::petExchanged, 6001);
        open("6001");
    }

    void open(const std::string& name) {
        tap(cards()[name]["Image_kuang1"]);
        pass(1);
    }
    std::string words() const {
        return screen->descendant("Image_pet_desckuang")->isShown() ? text("Text_pet_desc_M") : "";
    }
    // Touches the portrait at `place`, counted from its feet. With `way`, the finger also moves sideways.
    void touch(engine::Vec2 place, double way = 0) {
        const auto& stand = screen->descendant("Image_pet_desckuang")->parent()->children();
        const auto portrait =
            std::ranges::find_if(stand, [](const auto& node) { return dynamic_cast<const PetPortrait*>(node.get()); });
        ASSERT_NE(portrait, stand.end());
        const engine::Vec2 point = (*portrait)->toWorld(place);
        loop.dispatcher.fingerDown(0, point);
        step();
        if (way != 0) loop.dispatcher.fingerMoved(0, point + engine::Vec2{way, 0});
        step();
        loop.dispatcher.fingerUp(0);
        for (int frame = 0; frame < 45; ++frame) step();
    }
    static constexpr engine::Vec2 ear{-83, 421}, otherEar{83, 421}, face{0, 317}, chest{0, 186};
};

TEST_F(PetDetailTest, AnswersWhereItIsStrokedAndThenRests) {
    EXPECT_EQ(words(), "");
    touch(chest);
    EXPECT_EQ(words(), "") << "it does not like the player that much yet";
    touch(ear);
    EXPECT_EQ(words(), "ears");
    touch(face);
    EXPECT_EQ(words(), "ears") << "it rests";
    pass(1);
    touch(face);
    EXPECT_EQ(words(), "face");
    pass(2);
    touch(otherEar);
    EXPECT_EQ(words(), "ears");
}

TEST_F(PetDetailTest, SwipesLeadThroughTheCards) {
    const auto shown = [this] { return LayoutMap(screen).text("Text_pet_nameJP_M").text(); };
    EXPECT_EQ(shown(), "6001");
    touch(face, -100);
    EXPECT_EQ(shown(), "6001");
    touch(face, -101);
    EXPECT_EQ(shown(), "6002");
    EXPECT_EQ(words(), "") << "nobody hears what the pet before has said";
    touch(face, -101);
    EXPECT_EQ(shown(), "6003");
    EXPECT_THAT(toasts, IsEmpty());
    touch(face, -101);
    EXPECT_EQ(shown(), "6003");
    EXPECT_THAT(toasts, ElementsAre(Language->petui.not_last));
    touch(face, 101);
    EXPECT_EQ(shown(), "6002");
}

TEST_F(PetDetailTest, GrowthShowsAtOnceAndOnTheCards) {
    touch(face, -101);
    wire::SPetLevelUp up;
    *up.mutable_pet_data() = pet(6002, 20, 3);
    addSkill(*up.mutable_pet_data(), 0, 1, 1);
    addSkill(*up.mutable_pet_data(), 5, 2, 1);
    receive(up);
    EXPECT_EQ(text("Text_favor_num1_M"), "3");
    EXPECT_EQ(text("Text_pet_guidenum_M"), std::to_string(PetData->getGuide(6002, 20)));
    std::vector<std::string> locked;
    for (const auto& node : screen->descendant("Node_skills")->children())
        if (const auto* level = node->child("Text_word_lvl"); level && level->isVisible())
            locked.push_back(dynamic_cast<const engine::Label&>(*level).text());
    EXPECT_THAT(locked, ElementsAre("30", "40", "50", "60", "70", "80", "90", "100"));

    *up.mutable_pet_data() = pet(6002, 100, 0);
    receive(up);
    EXPECT_EQ(text("Text_favor_num1_M"), text("Text_favor_num2_M"));
    toasts.clear();
    tap("Button_add");
    EXPECT_TRUE(toasts.empty() && !shows("FileNode_prop1")) << "nothing is left to raise";

    EXPECT_THAT(screen->ownPetIds(), ElementsAre(6001, 6002, 6003));
    tap(*screen->descendant("Button_youyi")->parent()->parent()->child("Button_guanbi"));
    pass(1);
    EXPECT_EQ(screen->descendant("Image_pet_desckuang"), nullptr);
    EXPECT_THAT(screen->ownPetIds(), ElementsAre(6002, 6001, 6003));
}

}  // namespace
