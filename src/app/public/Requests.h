#pragma once

// Requests that several screens make. Their replies go to the handlers in models/.
namespace requests {

// `waiting`: behind the wait overlay.
void missions(int mission_class, bool waiting = true);
void claimMission(int mission_class, int mission_id);

void shop(int shop_id, bool waiting = true);
// `index` is the goods' place in the shop's list.
void buy(int shop_id, int index, int number = 1);
void useOnPet(int prop_id, int pet_id, int number, bool waiting = true);

void setChapter(int chapter_id);
void unlockDishSlot(int menu_id);

// `gird_id` is a place in the staff.
void setPet(int pet_id, int own_id, int gird_id);
void changeJob(int gird_id, int job);

}  // namespace requests
