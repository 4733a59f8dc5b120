#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "app/Bag/BagData.h"

// What fragments combine into.
enum class Chip_Type { hero = 1, master = 2, equip = 3, treasure = 4, assistantSkill = 5 };

struct ChipRow {
    int config_id = 0, target_id = 0;
    Chip_Type chip_type = Chip_Type::hero;
    int use_number = 0;
    std::string desc;  // "[VALUE1]" stands for the name of the target
};

struct ChipData {
    std::vector<ChipRow> st_chip;
    std::map<std::pair<Chip_Type, int>, std::string> targetNames;

    const ChipRow* hasTarget(int target_id, Chip_Type chip_type) const {
        const auto row = std::ranges::find_if(
            st_chip, [&](const ChipRow& chip) { return chip.target_id == target_id && chip.chip_type == chip_type; });
        return row == st_chip.end() ? nullptr : &*row;
    }

    bool canCompound(int target_id, Chip_Type chip_type, const BagData& bag) const {
        const ChipRow* chip = hasTarget(target_id, chip_type);
        return chip && bag.itemNum(chip->config_id, Item_Type::CHIP) >= chip->use_number;
    }

    std::string getChipDesc(int chip_id) const {
        constexpr std::string_view marker = "[VALUE1]";
        const auto chip = std::ranges::find(st_chip, chip_id, &ChipRow::config_id);
        if (chip == st_chip.end()) return "";
        std::string desc = chip->desc;
        const auto name = targetNames.find({chip->chip_type, chip->target_id});
        if (const auto at = desc.find(marker); at != desc.npos && name != targetNames.end())
            desc.replace(at, marker.size(), name->second);
        return desc;
    }
};
