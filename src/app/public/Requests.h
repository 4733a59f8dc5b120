#pragma once

#include <cstdint>
#include <optional>

// Requests that several screens make. Their replies go to the handlers in models/.
namespace requests {

// `waiting`: behind the wait overlay.
void missions(int mission_class, bool waiting = true);
void claimMission(int mission_class, int mission_id);

void shop(int shop_id, bool waiting = true);
// What the buyer was shown. The request may be long under way, and is refused where other goods lie by then, or dearer.
struct Agreed {
    int goods_id;
    std::int64_t price;
};
// `index` is the goods' place in the shop's list.
void buy(int shop_id, int index, int number = 1, std::optional<Agreed> agreed = {});
void useOnPet(int prop_id, int pet_id, int number, bool waiting = true);

void setChapter(int chapter_id);
void unlockDishSlot(int menu_id);

// `gird_id` is a place in the staff.
void setPet(int pet_id, int own_id, int gird_id);
void changeJob(int gird_id, int job);

// Has the server forget what was said with a friend; the client does so when it has.
void removeFriendChat(int friend_id);

}  // namespace requests
