#include "app/DataCenter/DyPetStory.h"

#include <algorithm>
#include <charconv>
#include <string>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/public/QvFileUtils.h"
#include "engine/scene/Guard.h"

using engine::Value;

namespace {

constexpr std::string_view cacheFile = "pets_story_data";

bool isOfThisPlayer(const Value& entry) {
    return entry["server_id"].integer() == RoleData->server_id &&
           entry["player_id"].integer() == RoleData->player_info.player_id && entry["formation"].isMap();
}

}  // namespace

void DyPetStoryModule::readData() {
    if (std::exchange(isRead, true)) return;
    const Value saved = QvFileUtils->readCache(cacheFile);
    for (const Value& entry : saved["pet_story_datas"].list()) {
        if (!isOfThisPlayer(entry)) continue;
        for (const auto& [pet, range] : entry["formation"].map()) {
            int pet_id = 0;
            const auto end = std::from_chars(pet.data(), pet.data() + pet.size(), pet_id).ptr;
            if (end != pet.data() + pet.size()) continue;
            Stories untold = getPetStory(pet_id, static_cast<int>(range["maxLv"].integer()),
                                         static_cast<int>(range["minLv"].integer()));
            if (!untold.empty()) petStorys[pet_id] = std::move(untold);
        }
        return;
    }
}

DyPetStoryModule::Stories DyPetStoryModule::getPetStory(int pet_id, int level, int above) {
    Stories due;
    for (const PetStoryRow& row : ConfigData->st_pet_story.find(pet_id))
        if (row.favor_lv > above && row.favor_lv <= level) due.push_back(&row);
    return due;
}

void DyPetStoryModule::addStories(int pet_id, int oldLevel, int newLevel) {
    if (!edition().petsTellStories) return;
    const Stories due = getPetStory(pet_id, newLevel, oldLevel);
    Stories& untold = petStorys[pet_id];
    untold.insert(untold.end(), due.begin(), due.end());
    saveDataCache(pet_id);
}

void DyPetStoryModule::removeFirst(int pet_id) {
    const auto untold = petStorys.find(pet_id);
    if (untold != petStorys.end() && !untold->second.empty()) untold->second.erase(untold->second.begin());
}

void DyPetStoryModule::saveDataCache(int pet_id) const {
    if (!edition().petsTellStories) return;
    const auto untold = petStorys.find(pet_id);
    if (untold == petStorys.end() || untold->second.empty()) return saveData(pet_id, 0, 0);
    saveData(pet_id, untold->second.front()->favor_lv - 1, untold->second.back()->favor_lv);
}

// Saves which levels have untold stories: those above minLv, up to maxLv. The entries of other players on this device
// stay.
void DyPetStoryModule::saveData(int pet_id, int minLv, int maxLv) const {
    Value saved = QvFileUtils->readCache(cacheFile);
    Value::List& entries = saved["pet_story_datas"].list();
    auto entry = std::ranges::find_if(entries, isOfThisPlayer);
    if (entry == entries.end()) {
        Value& added = entries.emplace_back();
        added["server_id"] = RoleData->server_id;
        added["player_id"] = RoleData->player_info.player_id;
        added["formation"] = Value::Map{};
        entry = entries.end() - 1;
    }
    Value& range = (*entry)["formation"][std::to_string(pet_id)];
    range["minLv"] = minLv;
    range["maxLv"] = maxLv;
    // If the disk is full, the stories are told again after the next start, but the game goes on.
    engine::guarded("the untold stories", [&] { QvFileUtils->writeCache(saved, cacheFile); });
}
