#pragma once

#include "rules/tables/Columns.h"

// The staff: its members, what they can learn and how they are recruited.

struct PetRow {
    COLUMNS;
    NUMBERS(pet_id, pet_type);
    TEXTS(pet_name, pet_species);
    NUMBERS(species_type);  // 1 dog, 2 cat
    NUMBERS(quality);
    NUMBERS(sex);  // 1 male, 2 female
    TEXTS(height, weight, hobby);
    NUMBERS(cost, sell_price);  // in badges: what the pet costs, and what a duplicate brings
    NUMBERS(open);
    NUMBERS(guide_initial, guide_grow, ability_initial, ability_grow, salary_initial, salary_grow);
    NUMBERS(environment_initial, environment_grow, comfort_initial, comfort_grow, redeem_dia, loyalty_change);
    NUMBERS(career);  // 1 manager, 2 chef, 3 waiter, 4 any
    NUMBERS(unique_skill1, unique_skill2, unique_skill3, favor_lv1, favor_lv2, favor_lv3);
    NUMBERS(activate_prop1, activate_propnum1, activate_prop2, activate_propnum2, activate_prop3, activate_propnum3);
};

struct PetBreakRow {
    COLUMNS;
    NUMBERS(quality, break_level, add_command, add_ability);
};

struct PetExpRow {
    COLUMNS;
    NUMBERS(favour_level);
    NUMBERS(favour_exp);  // to reach this level from the one below
    NUMBERS(skill_num);
};

struct PetFaceRow {
    COLUMNS;
    NUMBERS(pet_id);
    NUMBERS(position);  // 1 ears, 2 face, 3 chest, 4 bottom, 5 tail, 6 elsewhere
    NUMBERS(express);   // 1 normal, 2 happy, 3 angry
    NUMBERS(weight);
    TEXTS(word);
    NUMBERS(favour);  // lowest favour level
    TEXTS(music);
};

struct PetDialogueRow {
    COLUMNS;
    NUMBERS(pet_id, condition, condition_value, weight);
    TEXTS(comment);
};

struct PetStoryRow {
    COLUMNS;
    NUMBERS(pet_id, favor_lv, story_id);
};

struct PetSkinRow {
    COLUMNS;
    NUMBERS(config_id, skin_id);  // the pet, and the skin
    TEXTS(skin_name);
    NUMBERS(skin_price);
    NUMBERS(way);  // 0 base skin, 1 shop, 2 activity, 3 beta, 4 recruitment
    NUMBERS(repeatback_prop, repeatback_propnum, quality, summon_limit);
};

struct SkillRow {
    COLUMNS;
    NUMBERS(skill_id);
    TEXTS(skill_name, skill_desc);
    NUMBERS(career_limit, skill_type, skill_value, skill_value_float, skill_weight);
    NUMBERS(quality1_add, quality2_add, quality3_add, quality4_add, quality5_add, quality6_add, is_unique);
};

// The price of rolling a pet's skill again.
struct SkillExchangeRow {
    COLUMNS;
    NUMBERS(prop, initial_num, grow_num, max_num);
};

struct SummonRow {
    COLUMNS;
    NUMBERS(summonpool_id, rewardpool_id, weight, res_level, prop1, prop_num1, prop2, prop_num2, summon_type);
};

// The chances in recruitment as they are published, in percent.
struct SummonRateRow {
    COLUMNS;
    NUMBERS(summon_id, quality, quality_rate, pet_id);
    TEXTS(rate);  // may be a fraction
};

// A talent that a pet learns for gold and items.
struct NoteRow {
    COLUMNS;
    NUMBERS(config_id);  // the row's position
    TEXTS(talent_name, talent_desc);
    NUMBERS(play_lv, talent_group);
    TEXTS(tgroup_name);
    NUMBERS(pet_id, pet_lv, effect1, effect2, prop_id, prop_num, gold_num);
    TEXTS(note);
};
