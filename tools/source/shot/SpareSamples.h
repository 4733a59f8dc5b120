#pragma once

#include "app/Spare/DyCall.h"
#include "app/Spare/DyGuildWar.h"
#include "engine/files/Files.h"

// Samples for what src/app/Spare holds.

inline void useSampleLayouts() {
    auto paths = engine::files.searchPaths();
    paths.push_back(PROJECT_ROOT "/tools/source/shot/layouts");
    engine::files.setSearchPaths(paths);
}

// Seven heroes; diamonds for one draw but not for ten; items for every day's draw but Sunday's.
inline DyCall sampleLottery() {
    DyCall call{.propid = {ITEM_SUMMON_TICKET, ITEM_PET_NOTE, ITEM_DOG_LOYALTY, ITEM_CAT_LOYALTY}, .diamonds = 300};
    const DyCall::Hero::Skill skill{"UI/icon/baoju/6001.png", "손님이 더 오래 기다려 줘요."};
    for (int i = 1; const char* name : {"보리", "나비", "초코", "두부", "호두", "구름", "단추"}) {
        call.st_hero[i] = {name,
                           i % 2 ? "UI/icon/touxiang/5001.png" : "UI/icon/touxiangRound/5003.png",
                           1 + i % 5,
                           {skill, skill},
                           {"UI/icon/baoju/6001.png", "황금 왕관", "어깨가 절로 으쓱해져요."}};
        call.limit_active_data.push_back({i, {i, 2, 3, 4}});
        call.st_hero_lottery[i + 3] = {{1, 1, 1, i}, 1, "오늘의 재료로 한 번 뽑아요."};
        call.rankWdy[i] = {"MATERIAL_" + std::to_string(i), ITEM_SKILL_CAN};
        ++i;
    }
    call.st_hero_lottery[1] = {{280}, 1};
    call.st_hero_lottery[2] = {{2500}, 10};
    for (const int item : call.propid) call.bag.items[{item, Item_Type::ITEM}] = 6;
    return call;
}

// The player is in the red camp: he has won a fight, lost one against a ghost, and between them the enemy used a skill.
inline std::shared_ptr<DyGuildWar> sampleWar() {
    using enum DyGuildWar::Camp;
    return std::make_shared<DyGuildWar>(
        DyGuildWar{.my_camp = CAMP_RED,
                   .guild_name = "멍멍단",
                   .enemy_guild_id = 2,
                   .enemy_guild_name = "야옹파",
                   .my_results = {{30, CAMP_BLUE, CAMP_BLUE, CAMP_BLUE, "보리", "나비", 8},
                                  {10, CAMP_NONE, CAMP_RED, CAMP_RED, "보리", "<c=194，86，31>두부</c>", 7}},
                   .use_skills = {{20, 2, "호두", 1, 3}},
                   .skill_names = {{1, "꾹꾹이"}},
                   .fort_names = {{3, "남문"}}});
}
