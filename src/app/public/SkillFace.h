#pragma once

#include <string_view>

#include "app/LayoutMap.h"

struct SkillRow;

// Shows a skill: its picture in the ring of its job, its name, and its effect with the value that the pet has rolled in
// this slot.
void showSkillFace(const LayoutMap& map, std::string_view nameLabel, const SkillRow& skill, int pet_id, int gird_id);
// Fills a PetUI/Node_pet_skill with the skill or, if that is null, with the favour level that opens the slot. Slots
// count from 1.
void showSkillSlot(const LayoutMap& cell, int slot, const SkillRow* skill);
