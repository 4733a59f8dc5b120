#pragma once

#include "app/Language.h"

namespace texts {

struct Pet {
    COLUMNS;
    FORMATS(1, get_new_face);
};

struct PetNotes {
    COLUMNS;
    TEXTS(need_pet_level, Studynoteed, StudySucceed);
    FORMATS(1, notename);
};

struct SkillCircle {
    COLUMNS;
    TEXTS(icon_id);          // the ring around the skill's picture
    TEXTS(careerLimitDesc);  // appended to the skill's description
};

struct Pets {
    COLUMNS;
    TEXTS(fidelity_Max, manager_leader_not_enough, MAX_LEVEL_TITLE, not_enough_BingGan, not_enough_pet_badge);
    TEXTS(not_enough_skill_can, not_enought_prop, not_find_skill, not_last, not_open_pet_exchange, not_open_skill);
    TEXTS(not_pet, not_self_pet_change_money, pet_favour_max, prop_not_use, reset_succeed, skill_is_open);
    TEXTS(start_tx_not_find, team_favour_max, too_time_conn);
    FORMATS(1, buy_limit, is_activate_skill, not_reach_ct_level, not_reach_level);
    FORMATS(2, is_consume_exchange, pet_skin_buy);
    LISTS(career, ownFonts, sortFonts);
    GROUP(Numbered<SkillCircle>, skillCircle);  // by the job: manager, chef, waiter, any
};

}  // namespace texts
