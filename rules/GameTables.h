#pragma once

#include <functional>
#include <optional>

#include "rules/tables/Indexes.h"
#include "rules/tables/ItemRows.h"
#include "rules/tables/PetRows.h"
#include "rules/tables/PlayerRows.h"
#include "rules/tables/RecipeRows.h"
#include "rules/tables/RestaurantRows.h"
#include "rules/tables/ShopRows.h"

// The named constants of the game. All are texts; most hold a number.
class ConstTable {
public:
    std::optional<std::string_view> find(std::string_view name) const {
        const ConstRow* row = rows.find(name);
        return row ? std::optional<std::string_view>(row->value) : std::nullopt;
    }
    int number(std::string_view name, int absent = 0) const;

    tables::RowsByKey<ConstRow, &ConstRow::key> rows;
};

// Declares a table: its name, which is also that of its file, and the type that holds its rows. Each TABLE needs a line
// of its own, like NUMBERS and TEXTS in a row type.
#define TABLE(name, ...)                                                                             \
    __VA_ARGS__ name;                                                                                \
    static void columns(tables::Line<__LINE__>, auto& all, auto&& visit) { visit(#name, all.name); } \
    static_assert(__LINE__ - firstColumnLine <= tables::longestRowType)

// The static tables: st_menu.find(menu_id) gives a row or nothing.
struct GameTables {
    // Returns the content of a table's file, which has a name like "st_menu.json". Nothing if there is no such file.
    using Source = std::function<std::optional<std::string>(const std::string& file)>;
    // Loads all tables. If one is missing or broken, throws an exception that names it.
    void load(const Source& source);

    template <class Row, auto... keys>
    using ByKey = tables::RowsByKey<Row, keys...>;
    template <class Row, auto... keys>
    using Lists = tables::RowLists<Row, keys...>;
    template <class Row>
    using Array = tables::RowArray<Row>;

    COLUMNS;
    ConstTable st_const_data;
    TABLE(st_res_furniture, ByKey<FurnitureRow, &FurnitureRow::furniture_id>);
    TABLE(st_menu_material, ByKey<MaterialRow, &MaterialRow::config_id>);
    TABLE(st_prop, ByKey<PropRow, &PropRow::config_id>);
    TABLE(st_pet, ByKey<PetRow, &PetRow::pet_id>);
    TABLE(st_pet_dialogue,
          Lists<PetDialogueRow, &PetDialogueRow::pet_id, &PetDialogueRow::condition, &PetDialogueRow::condition_value>);
    TABLE(st_skill, ByKey<SkillRow, &SkillRow::skill_id>);
    TABLE(st_pet_exp, ByKey<PetExpRow, &PetExpRow::favour_level>);
    TABLE(st_skill_exchange, ByKey<SkillExchangeRow, &SkillExchangeRow::prop>);
    TABLE(st_mission, ByKey<MissionRow, &MissionRow::mission_id>);
    TABLE(st_reward, Lists<RewardRow, &RewardRow::reward_id>);
    TABLE(st_pet_face, Array<PetFaceRow>);
    TABLE(st_player_lv, ByKey<PlayerLevelRow, &PlayerLevelRow::player_level>);
    TABLE(st_player_name, Array<PlayerNameRow>);
    TABLE(st_story, Array<StoryRow>);
    TABLE(st_mall, Array<MallRow>);
    TABLE(st_menu_lv, ByKey<MenuLevelRow, &MenuLevelRow::menu_level>);
    TABLE(st_pay, ByKey<PayRow, &PayRow::config_id>);
    TABLE(st_theme_league, ByKey<ThemeLeagueRow, &ThemeLeagueRow::theme_id>);
    TABLE(st_league_reward, Array<LeagueRewardRow>);
    TABLE(st_head, ByKey<HeadRow, &HeadRow::config_id>);
    TABLE(st_activity_manage_game, Array<ActivityManageGameRow>);
    TABLE(st_activity_pay, Array<ActivityPayRow>);
    TABLE(st_ad, ByKey<AdRow, &AdRow::config_id>);
    TABLE(st_res_furniture_level,
          ByKey<FurnitureLevelRow, &FurnitureLevelRow::furniture_id, &FurnitureLevelRow::furniture_lvl>);
    TABLE(st_shop, ByKey<ShopRow, &ShopRow::shop_id, &ShopRow::goods_id>);
    TABLE(st_menu, ByKey<MenuRow, &MenuRow::menu_id>);
    TABLE(st_menu_material_group, ByKey<MaterialGroupRow, &MaterialGroupRow::group_id, &MaterialGroupRow::menu_id>);
    TABLE(st_res_lv, ByKey<RestaurantLevelRow, &RestaurantLevelRow::res_level>);
    TABLE(st_res_theme, Lists<RestaurantThemeRow, &RestaurantThemeRow::theme_id>);
    TABLE(st_customer, ByKey<CustomerRow, &CustomerRow::customer_type_id>);
    TABLE(st_customer_name, Lists<CustomerNameRow, &CustomerNameRow::customer_id>);
    TABLE(st_customer_comment, Lists<CustomerCommentRow, &CustomerCommentRow::customer_id,
                                     &CustomerCommentRow::comment_type, &CustomerCommentRow::comment_condition>);
    TABLE(st_chapter, ByKey<ChapterRow, &ChapterRow::chapter_id>);
    TABLE(st_crossmap_tip, ByKey<CrossmapTipRow, &CrossmapTipRow::tip_id>);
    TABLE(st_sign_in, ByKey<SignInRow, &SignInRow::sign_id, &SignInRow::day>);
    TABLE(st_pet_skin, ByKey<PetSkinRow, &PetSkinRow::config_id, &PetSkinRow::skin_id>);
    TABLE(st_pet_break, ByKey<PetBreakRow, &PetBreakRow::quality, &PetBreakRow::break_level>);
    TABLE(st_sign, ByKey<SignRow, &SignRow::sign_id, &SignRow::day>);
    TABLE(st_note, Lists<NoteRow, &NoteRow::pet_id>);
    TABLE(st_league_rank, ByKey<LeagueRankRow, &LeagueRankRow::grade_id>);
    TABLE(st_pet_story, ByKey<PetStoryRow, &PetStoryRow::pet_id, &PetStoryRow::favor_lv>);
    TABLE(st_summon, Lists<SummonRow, &SummonRow::summonpool_id>);
    TABLE(st_summon_rate, Lists<SummonRateRow, &SummonRateRow::summon_id, &SummonRateRow::quality>);

    // The rows of st_note and of st_customer_name, in another shape.
    Array<NoteRow> st_note_skill;  // by id
    tables::ListOfRowLists<CustomerNameRow, &CustomerNameRow::customer_id> st_customer_name_index;
};
