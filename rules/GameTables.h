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

// The static tables, each in the shape in which it is read: st_menu.find(menu_id) gives a row or nothing.
struct GameTables {
    // The content of a table's file, by a name like "st_menu.json"; nothing when there is none.
    using Source = std::function<std::optional<std::string>(const std::string& file)>;
    // A table that is missing or broken ends the loading with an exception that names it.
    void load(const Source& source);

    template <class Row, auto... keys>
    using ByKey = tables::RowsByKey<Row, keys...>;
    template <class Row, auto... keys>
    using Lists = tables::RowLists<Row, keys...>;
    template <class Row>
    using Array = tables::RowArray<Row>;

    ConstTable st_const_data;
    ByKey<FurnitureRow, &FurnitureRow::furniture_id> st_res_furniture;
    ByKey<MaterialRow, &MaterialRow::config_id> st_menu_material;
    ByKey<PropRow, &PropRow::config_id> st_prop;
    ByKey<PetRow, &PetRow::pet_id> st_pet;
    Lists<PetDialogueRow, &PetDialogueRow::pet_id, &PetDialogueRow::condition, &PetDialogueRow::condition_value>
        st_pet_dialogue;
    ByKey<SkillRow, &SkillRow::skill_id> st_skill;
    ByKey<PetExpRow, &PetExpRow::favour_level> st_pet_exp;
    ByKey<SkillExchangeRow, &SkillExchangeRow::prop> st_skill_exchange;
    ByKey<MissionRow, &MissionRow::mission_id> st_mission;
    Lists<RewardRow, &RewardRow::reward_id> st_reward;
    Array<PetFaceRow> st_pet_face;
    ByKey<PlayerLevelRow, &PlayerLevelRow::player_level> st_player_lv;
    Array<PlayerNameRow> st_player_name;
    Array<StoryRow> st_story;
    Array<MallRow> st_mall;
    ByKey<MenuLevelRow, &MenuLevelRow::menu_level> st_menu_lv;
    ByKey<PayRow, &PayRow::config_id> st_pay;
    ByKey<ThemeLeagueRow, &ThemeLeagueRow::theme_id> st_theme_league;
    Array<LeagueRewardRow> st_league_reward;
    ByKey<HeadRow, &HeadRow::config_id> st_head;
    Array<ActivityManageGameRow> st_activity_manage_game;
    Array<ActivityPayRow> st_activity_pay;
    ByKey<AdRow, &AdRow::config_id> st_ad;
    ByKey<FurnitureLevelRow, &FurnitureLevelRow::furniture_id, &FurnitureLevelRow::furniture_lvl>
        st_res_furniture_level;
    ByKey<ShopRow, &ShopRow::shop_id, &ShopRow::goods_id> st_shop;
    ByKey<MenuRow, &MenuRow::menu_id> st_menu;
    ByKey<MaterialGroupRow, &MaterialGroupRow::group_id, &MaterialGroupRow::menu_id> st_menu_material_group;
    ByKey<RestaurantLevelRow, &RestaurantLevelRow::res_level> st_res_lv;
    Lists<RestaurantThemeRow, &RestaurantThemeRow::theme_id> st_res_theme;
    ByKey<CustomerRow, &CustomerRow::customer_type_id> st_customer;
    Lists<CustomerNameRow, &CustomerNameRow::customer_id> st_customer_name;
    tables::ListOfRowLists<CustomerNameRow, &CustomerNameRow::customer_id> st_customer_name_index;
    Lists<CustomerCommentRow, &CustomerCommentRow::customer_id, &CustomerCommentRow::comment_type,
          &CustomerCommentRow::comment_condition>
        st_customer_comment;
    ByKey<ChapterRow, &ChapterRow::chapter_id> st_chapter;
    ByKey<CrossmapTipRow, &CrossmapTipRow::tip_id> st_crossmap_tip;
    ByKey<SignInRow, &SignInRow::sign_id, &SignInRow::day> st_sign_in;
    ByKey<PetSkinRow, &PetSkinRow::config_id, &PetSkinRow::skin_id> st_pet_skin;
    ByKey<PetBreakRow, &PetBreakRow::quality, &PetBreakRow::break_level> st_pet_break;
    ByKey<SignRow, &SignRow::sign_id, &SignRow::day> st_sign;
    Lists<NoteRow, &NoteRow::pet_id> st_note;
    Array<NoteRow> st_note_skill;  // the same notes, by id
    ByKey<LeagueRankRow, &LeagueRankRow::grade_id> st_league_rank;
    ByKey<PetStoryRow, &PetStoryRow::pet_id, &PetStoryRow::favor_lv> st_pet_story;
    Lists<SummonRow, &SummonRow::summonpool_id> st_summon;
    Lists<SummonRateRow, &SummonRateRow::summon_id, &SummonRateRow::quality> st_summon_rate;
};
