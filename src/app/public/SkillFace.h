#pragma once

#include <string_view>

#include "app/LayoutMap.h"

struct SkillRow;

// A skill's picture in the ring of its job, its name, and what it does with the value that the pet rolled in this slot.
void showSkillFace(const LayoutMap& map, std::string_view nameLabel, const SkillRow& skill, int pet_id, int gird_id);
// A PetUI/Node_pet_skill: the skill or, without one, the favour level that opens the slot. Slots count from 1.
void showSkillSlot(const LayoutMap& cell, int slot, const SkillRow* skill);
