#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "app/Shared.h"
#include "rules/tables/PetRows.h"

// The stories that pets still have to tell. Each becomes due with a favour level; several levels may come at once, and
// what the player leaves untold waits on the device until the pet is seen again.
class DyPetStoryModule {
public:
    using Stories = std::vector<const PetStoryRow*>;  // by rising level

    void init() {}

    std::unordered_map<int, Stories> petStorys;

    // Loads the stories that were left untold. Only the first call does anything.
    void readData();

    // Call after a rise in favour: adds the stories that have become due to those still untold.
    void addStories(int pet_id, int oldLevel, int newLevel);
    // Call once the first story has been told.
    void removeFirst(int pet_id);
    // Saves on the device what the pet still has to tell. Stories are told in the Japan edition only.
    void saveDataCache(int pet_id) const;

    // The stories that are due above the favour level `above`, up to `level`.
    static Stories getPetStory(int pet_id, int level, int above);

private:
    void saveData(int pet_id, int minLv, int maxLv) const;

    bool isRead = false;
};
inline Shared<DyPetStoryModule> DyPetStory;
