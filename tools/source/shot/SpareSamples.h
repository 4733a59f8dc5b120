#pragma once

#include "app/Spare/DyCall.h"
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
