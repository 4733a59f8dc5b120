#include "engine/Random.h"
#include "rules/formulas/Adverts.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/Customers.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/League.h"
#include "rules/formulas/Missions.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Shops.h"
#include "tests/app/DataCenter/Tables.h"

using testing::ElementsAre;

class FormulasTest : public TablesTest {
protected:
    static recipes::Dish develop(int menu_id, int level, int quality, std::vector<recipes::Amount> seasonings = {}) {
        const auto& menu = *ConfigData->st_menu.find(menu_id);
        std::vector<recipes::Material> materials;
        for (const auto& [id, number] : recipes::mainMaterials(menu))
            materials.push_back({ConfigData->st_menu_material.find(id + quality - 1), number});
        std::vector<recipes::Seasoning> added;
        for (const auto& [id, number] : seasonings) {
            const auto* row = ConfigData->st_menu_material.find(id);
            added.push_back({row, number, ConfigData->st_menu_material_group.find(row->group_id, menu_id)});
        }
        return recipes::develop(menu, level, materials, added,
                                ConfigData->st_const_data.number("match_overthreshold", -10));
    }
};

TEST_F(FormulasTest, DishesAreScoredAndGraded) {
    const struct {
        int menu_id, level, quality;
        std::vector<recipes::Amount> seasonings;
        int score;
        std::string_view grade;
    } cases[] = {
        {20002, 1, 1, {}, 552, "a"},
        {20002, 2, 1, {}, 557, "a"},
        {20001, 2, 5, {}, 2223, "s+"},           // 165 x 1.4 falls just below 231
        {20002, 1, 1, {{850011, 1}}, 592, "a"},  // sugar suits it: 5 x 8
        {20002, 1, 1, {{850011, 2}}, 502, "b"},  // too much sugar spoils it: 5 x -5 x 2
        {20002, 2, 1, {{850011, 1}, {850021, 1}, {850041, 1}, {850071, 1}}, 667, "a+"},  // the first lesson
    };
    for (const auto& [menu_id, level, quality, seasonings, score, grade] : cases) {
        const auto dish = develop(menu_id, level, quality, seasonings);
        EXPECT_EQ(dish.score, score) << menu_id;
        EXPECT_EQ(recipes::gradeName(dish.grade), grade) << menu_id << " " << score;
    }
    EXPECT_THAT(develop(20002, 2, 1, {{850021, 3}}).tastes, ElementsAre(0, 2, 0, 5 + 2 * 3, 4));

    const auto& menu = *ConfigData->st_menu.find(20002);
    EXPECT_EQ(recipes::gradeOf(menu, 651), 3);
    EXPECT_EQ(recipes::gradeOf(menu, 652), 4) << "a grade begins at its threshold";
    EXPECT_EQ(recipes::priceOf(menu, 4), 240);
    EXPECT_EQ(recipes::gradeOf(menu, 99997), 9) << "grades without dishes are out of reach";
}

TEST_F(FormulasTest, RecipesRiseByDevelopment) {
    using recipes::Progress;
    const std::span<const MenuLevelRow> levels = ConfigData->st_menu_lv;
    EXPECT_EQ(recipes::afterGain({0, 0}, 1, levels), (Progress{1, 0}));
    EXPECT_EQ(recipes::afterGain({6, 0}, 1, levels), (Progress{6, 1}));
    EXPECT_EQ(recipes::afterGain({6, 1}, 1, levels), (Progress{7, 0}));
    EXPECT_EQ(recipes::afterGain({5, 0}, levels[4].menu_exp + 3, levels), (Progress{7, 1}));
    EXPECT_EQ(recipes::afterGain({100, 0}, 1, levels), (Progress{100, 0}));
    EXPECT_EQ(recipes::levelBar({100, 0}, levels).exp, 20);
    EXPECT_EQ(recipes::levelBar({100, 0}, levels).needed, 20);
}

TEST_F(FormulasTest, DishesNeverCostLessThanNothing) {
    const recipes::Material rice[] = {{ConfigData->st_menu_material.find(800032), 3}};
    EXPECT_EQ(recipes::cost(rice, [](const auto&) { return 0; }), 30);
    EXPECT_EQ(recipes::cost(rice, [](const auto&) { return 11; }), 0);

    NoteRow cheaperRice, cheaperBasics;
    cheaperRice.effect1 = effects::CHEAPER_MATERIAL;
    cheaperRice.effect2 = 800032;
    cheaperBasics.effect1 = effects::CHEAPER_QUALITY;
    cheaperBasics.effect2 = 1;
    const NoteRow* const learned[] = {&cheaperRice, &cheaperRice, &cheaperBasics};
    EXPECT_EQ(recipes::cost(rice, [&](const auto& row) { return effects::discount(row, learned); }), 24);
}

TEST_F(FormulasTest, JudgesAddForEveryTasteTheyLike) {
    const auto& theme = *ConfigData->st_theme_league.find(1);  // sour 4 to 6, salty 3 to 7
    const struct {
        int sour, salty, judged;
    } cases[] = {{5, 5, 2000}, {4, 7, 2000}, {5, 8, 1500}, {7, 8, 1000}};
    for (const auto& [sour, salty, judged] : cases)
        EXPECT_EQ(league::judgedScore(1000, league::bonus(theme, {sour, 0, 0, salty, 0})), judged) << sour << salty;
}

TEST_F(FormulasTest, GradesRiseByPopularityAndRank) {
    const auto meets = [](int grade, int popularity, int rank, int board) {
        return league::meetsPromotion(*ConfigData->st_league_rank.find(grade), popularity, rank, board);
    };
    EXPECT_TRUE(meets(6, 600, 70, 100));
    EXPECT_FALSE(meets(6, 600, 71, 100));
    EXPECT_FALSE(meets(6, 599, 1, 100));
    EXPECT_FALSE(meets(6, 600, 0, 100)) << "a player without a rank is not the first";
    EXPECT_FALSE(meets(6, 600, 101, 100));
    EXPECT_TRUE(meets(1, 50, 0, 0)) << "the first grades ask for no rank";
}

TEST_F(FormulasTest, DecorationsReachTheirSurroundings) {
    const auto reached = [](decorations::Cells own, int range) {
        int cells = 0;
        decorations::eachReachedCell(own, range, {1, 1, 6, 6}, [&](int, int) { ++cells; });
        return cells;
    };
    EXPECT_EQ(reached({3, 3, 1, 2}, 0), 2);
    EXPECT_EQ(reached({3, 3, 1, 2}, 1), 3 * 4 - 2);
    EXPECT_EQ(reached({1, 1, 1, 1}, 1), 3) << "the floor ends at the wall";
    EXPECT_EQ(reached({0, 4, 1, 1}, 0), 0) << "a wall is no floor";
    EXPECT_EQ(reached({0, 4, 1, 1}, 1), 3);

    const auto levels = ConfigData->st_res_furniture_level.find(1010101);
    EXPECT_EQ(decorations::levelRow(levels, 20)->furniture_lvl, 15);
    EXPECT_EQ(decorations::upgrade(levels, 1, 49)->price, 49000);
    EXPECT_FALSE(decorations::upgrade(levels, 15, 1));

    const std::span<const RestaurantLevelRow> ladder = ConfigData->st_res_lv;
    EXPECT_EQ(decorations::levelOpeningSlot(ladder, &RestaurantLevelRow::employee_max, 4), 2);
    EXPECT_EQ(decorations::levelOpeningSlot(ladder, &RestaurantLevelRow::menu_max, 10), 14);
}

TEST_F(FormulasTest, OrnamentsTurnWithTheirPictures) {
    const struct {
        int wide, direct, pictures;
        std::vector<int> shown;  // in the four directions; negative when mirrored
    } cases[] = {
        {1, 1, 1, {1, 1, 1, 1}}, {1, 2, 1, {1, -1, 1, -1}}, {1, 1, 2, {1, 2, 1, 2}},
        {2, 2, 2, {1, 1, 2, 2}}, {2, 4, 4, {1, 2, 3, 4}},   {2, 2, 4, {1, 2, 1, 2}},
    };
    for (const auto& [wide, direct, pictures, shown] : cases) {
        FurnitureRow row;
        row.furniture_wide = wide;
        row.furniture_long = 1;
        row.direct = direct;
        row.pic_num = pictures;
        std::vector<int> seen;
        for (int direction = 1; direction <= 4; ++direction) {
            const auto picture = decorations::ornamentPicture(row, direction);
            seen.push_back(picture.mirrored ? -picture.number : picture.number);
        }
        EXPECT_EQ(seen, shown) << wide << " wide, " << direct << " facings, " << pictures << " pictures";
    }
}

TEST_F(FormulasTest, PetsGrowByTreats) {
    const std::span<const PetExpRow> levels = ConfigData->st_pet_exp;
    EXPECT_EQ(pets::afterTreat({1, 0}, 19, levels, 100), (pets::Favour{1, 19}));
    EXPECT_EQ(pets::afterTreat({1, 0}, 20 + 30 + 5, levels, 100), (pets::Favour{3, 5}));
    EXPECT_EQ(pets::afterTreat({1, 0}, 100000000, levels, 100).level, 100);
    const auto led = pets::afterTreat({1, 0}, 1000, levels, 4);  // as far as the team allows
    EXPECT_EQ(led.level, 4);
    EXPECT_EQ(pets::afterTreat(led, 0, levels, 100), pets::afterTreat({1, 0}, 1000, levels, 100)) << "nothing is lost";
    EXPECT_EQ(pets::afterTreat({9, 5}, 10, levels, 4), (pets::Favour{9, 15})) << "nor what it had before";
    EXPECT_EQ(pets::levelOpeningSkillSlot(levels, 10), 100);

    const auto breaks = ConfigData->st_pet_break.find(3);
    EXPECT_EQ(pets::breakBonus(breaks, 7)->add_command, 145);
    EXPECT_FALSE(pets::breakBonus(breaks, 0));
}

TEST_F(FormulasTest, PetsReactAsTheirFavourAllows) {
    PetFaceRow shy, never, fond;
    shy.weight = fond.weight = 1;
    fond.favour = 20;
    const PetFaceRow* const reactions[] = {&shy, &never, &fond};
    std::set<const PetFaceRow*> seen, seenLater;
    for (int i = 0; i < 100; ++i) {
        seen.insert(pets::drawReaction(reactions, 19, engine::randomBetween));
        seenLater.insert(pets::drawReaction(reactions, 20, engine::randomBetween));
    }
    EXPECT_THAT(seen, ElementsAre(&shy));
    EXPECT_THAT(seenLater, testing::UnorderedElementsAre(&shy, &fond));
    EXPECT_FALSE(pets::drawReaction({}, 20, engine::randomBetween));
}

TEST(Formulas, GuestsNameTheFirstTasteThatMisses) {
    ChapterRow chapter;
    chapter.sour_max = chapter.sweet_max = chapter.spicy_max = chapter.sault_max = chapter.fresh_max = 8;
    chapter.sault_min = 2;
    EXPECT_EQ(customers::tasteComment({0, 0, 0, 2, 8}, chapter), 21);
    EXPECT_EQ(customers::tasteComment({0, 0, 0, 1, 9}, chapter), 17);
    EXPECT_EQ(customers::tasteComment({0, 9, 0, 1, 9}, chapter), 12);
}

TEST(Formulas, EachLikedTasteOnTheMenuCountsOnce) {
    ChapterRow chapter;
    chapter.sweet_min = 3, chapter.sweet_max = 5, chapter.sweet_add = 10;
    chapter.sault_min = 2, chapter.sault_max = 8, chapter.sault_add = 2;
    const std::pair<std::vector<Tastes>, int> cases[] = {{{}, 0},
                                                         {{{0, 6, 0, 1, 0}}, 0},
                                                         {{{0, 3, 0, 9, 0}, {0, 5, 0, 9, 0}}, 10},
                                                         {{{0, 5, 0, 0, 0}, {0, 0, 0, 8, 0}}, 12}};
    for (const auto& [menu, percent] : cases) EXPECT_EQ(chapters::percentDrawnBy(menu, chapter), percent);
}

TEST_F(FormulasTest, MissionsCountTowardsTheirTarget) {
    const auto& dishOnMenu = *ConfigData->st_mission.find(10007);
    EXPECT_EQ(missions::target(dishOnMenu), 1) << "its parameter is the recipe";
    const auto& tables = *ConfigData->st_mission.find(10003);
    EXPECT_EQ(missions::target(tables), 4);
    EXPECT_EQ(missions::progress(tables, 3, false), 3);
    EXPECT_EQ(missions::progress(tables, 3, true), 4);
    EXPECT_EQ(missions::progress(tables, std::nullopt, false), 4);
    EXPECT_EQ(missions::secondsLeft(1000, 2 * 86400, 1000 + 3 * 86400), 0);
}

TEST_F(FormulasTest, PercentsOfSkillsLoseNothingToRounding) {
    EXPECT_EQ(effects::raised(90, 10, 15), 115);
    EXPECT_EQ(effects::raised(-7, 0, 10), -8);
    EXPECT_EQ(effects::lowered(100, 10, 30), 63);
    EXPECT_EQ(effects::lowered(5, 10, 120), 0);
}

TEST_F(FormulasTest, LikesLengthenAnAdvertByHalfAtMost) {
    const auto& fixed = *ConfigData->st_ad.find(1);
    EXPECT_EQ(adverts::endOf(fixed, 0, 1), 7344);
    EXPECT_EQ(adverts::endOf(fixed, 0, 40), 10800);
}
