#pragma once

#include <map>
#include <optional>
#include <vector>

#include "app/CTAdorn/AdornNode.h"
#include "app/Shared.h"

namespace wire {
class AdornData;
}

// The decorations that the player owns, placed and stored, and what arranging the restaurant has changed so far.
class CTAdornDataModule {
public:
    int Theme_ID = 0;
    bool Brush_ON_OFF = false;  // a drag lays one copy after another

    // ---- as the server knows them ----
    std::map<int, AdornRecord> OnMap_Adorn_Data;                      // by id
    std::map<int, std::map<int, std::vector<int>>> OnBag_Adorn_Data;  // config id, level: ids of the stored copies

    // Takes records as the server sends them.
    template <class Records>
    void initAdornData(const Records& records) {
        for (const auto& record : records) SetAdornData(record);
        Local_New_Adorn.clear();
    }
    void addAdornToBag(int config_id, int level, int id);
    void removeBagProp(int config_id, int id);
    // Forgets what was placed, and every edit that is not saved.
    void forgetPlaced();

    // On the map and stored.
    int getAdornNumForType(int config_id, int furniture_type) const;
    // One more copy to put down: the best stored one, else one to be bought. Nothing when the player may have no more,
    // which he is told, or when it is not for sale.
    std::optional<AdornRecord> takeCopy(int furniture_type, int config_id);

    // ---- what is being arranged ----
    std::map<int, engine::Ref<AdornNode>> Local_move_Adorn;  // owned ones that were put down, moved or turned
    std::map<int, AdornRecord> Local_remove_Adorn;           // owned ones that were taken off the map
    std::vector<engine::Ref<AdornNode>> Local_Add_Adorn;     // not bought yet
    std::vector<engine::Ref<AdornNode>> Local_New_Adorn;     // bought, and waiting for their ids
    void AddLocalData(AdornNode& node);
    void CleanLocalData();

private:
    void SetAdornData(const wire::AdornData& data);
};
inline Shared<CTAdornDataModule> CTAdornData;
