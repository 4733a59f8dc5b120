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
// How far the manager lets a chef or a waiter grow; nothing where there is no limit.
std::optional<int> highestLevelInTeam(const Tables& tables, const save::Player& player, const wire::PetData& pet);
// The notes that those at work have learned.
std::vector<const NoteRow*> staffTalents(const Tables& tables, const save::Player& player);
// What their skills and notes add up to.
int staffEffect(const Tables& tables, const save::Player& player, effects::Effect_Type type);
// How gladly they work, from 0 to 1: as their loyalty says, as far as it worries anybody.
double staffJoy(const save::Player& player);
// What is due to the staff with each guest, and what he tips them: most of the pay of those who serve gladly.
int staffPay(const save::Player& player);
int staffTips(const save::Player& player);
// Makes the staff a little more loyal where the pay is fair, and less where it is not.
void changeLoyalty(Visit& visit);
