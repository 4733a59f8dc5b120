#include "rules/GameTables.h"

#include <charconv>

#include "rules/formulas/Decorations.h"
#include "rules/tables/Loader.h"

int ConstTable::number(std::string_view name, int absent) const {
    const auto text = find(name);
    if (!text) return absent;
    int value = absent;
    std::from_chars(text->data(), text->data() + text->size(), value);
    return value;
}

void GameTables::load(const Source& source) {
    tables::load(st_const_data.rows, "st_const_data", source);

#define LOAD(table) tables::load(table, #table, source)
    LOAD(st_res_furniture);
    for (const auto& row : st_res_furniture) {
        if (decorations::hasKnownShape(row)) continue;
        throw tables::TableError("st_res_furniture.json", 0, "furniture_wide, furniture_long, table_num",
                                 "no decoration has the shape of " + std::to_string(row.furniture_id));
    }
    LOAD(st_menu_material);
    LOAD(st_prop);
    LOAD(st_pet);
    LOAD(st_pet_dialogue);
    LOAD(st_skill);
    LOAD(st_pet_exp);
    LOAD(st_skill_exchange);
    LOAD(st_mission);
    LOAD(st_reward);
    LOAD(st_pet_face);
    LOAD(st_player_lv);
    LOAD(st_player_name);
    LOAD(st_story);
    LOAD(st_mall);
    LOAD(st_menu_lv);
    LOAD(st_pay);
    LOAD(st_theme_league);
    LOAD(st_league_reward);
    LOAD(st_head);
    LOAD(st_activity_manage_game);
    LOAD(st_activity_pay);
    LOAD(st_ad);
    LOAD(st_res_furniture_level);
    LOAD(st_shop);
    LOAD(st_menu);
    LOAD(st_menu_material_group);
    LOAD(st_res_lv);
    LOAD(st_res_theme);
    LOAD(st_customer);
    LOAD(st_customer_name);
    LOAD(st_customer_comment);
    LOAD(st_chapter);
    LOAD(st_crossmap_tip);
    LOAD(st_sign_in);
    LOAD(st_pet_skin);
    LOAD(st_pet_break);
    LOAD(st_sign);
    LOAD(st_note);
    LOAD(st_league_rank);
    LOAD(st_pet_story);
    LOAD(st_summon);
    LOAD(st_summon_rate);
#undef LOAD
    tables::load(st_note_skill, "st_note", source);
    st_customer_name_index = decltype(st_customer_name_index)(st_customer_name);
}
