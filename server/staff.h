#pragma once

#include <optional>
#include <vector>

#include "rules/Ids.h"
#include "rules/formulas/Pets.h"
#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

enum PetState { IDLE, AT_WORK };

// Opens the slots that the restaurant's level allows.
void openStaffSlots(Visit& visit);
// The favour level up to which the manager can lead this chef or waiter; nothing if there is no limit.
std::optional<int> highestLevelInTeam(const Tables& tables, const save::Player& player, const wire::PetData& pet);
// The notes that the pets at work have learned.
std::vector<const NoteRow*> staffTalents(const Tables& tables, const save::Player& player);
// What the skills and notes of the pets at work add to an effect.
int staffEffect(const Tables& tables, const save::Player& player, effects::Effect_Type type);
// How happy the pets at work are on average, from 0 to 1. A pet is fully happy from the loyalty pets::lowLoyalty on.
double staffJoy(const save::Player& player);
// What the player pays the whole staff for each guest.
int staffPay(const save::Player& player);
// What each guest adds in tips: most of the pay of happy pets.
int staffTips(const save::Player& player);
// Makes the staff a little more loyal where the pay is fair, and less where it is not.
void changeLoyalty(Visit& visit);
