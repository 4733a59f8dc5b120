#pragma once

#include <cstdint>
#include <optional>

// Requests that several screens make. Their replies go to the handlers in models/.
namespace requests {

// `waiting`: the wait overlay blocks the screen until the reply.
void missions(int mission_class, bool waiting = true);
void claimMission(int mission_class, int mission_id);

void shop(int shop_id, bool waiting = true);
// The goods and the price that the buyer saw. The server refuses the request if, by the time it arrives, other goods
// are in that place or the goods cost more.
struct Agreed {
    int goods_id;
    std::int64_t price;
};
// `index` is the goods' place in the shop's list.
void buy(int shop_id, int index, int number = 1, std::optional<Agreed> agreed = {});
void useOnPet(int prop_id, int pet_id, int number, bool waiting = true);

void setChapter(int chapter_id);
void unlockDishSlot(int menu_id);

// `gird_id` is a staff slot, from 1 to 10.
void setPet(int pet_id, int own_id, int gird_id);
void changeJob(int gird_id, int job);

// Has the server delete the chat with a friend. The client deletes its own copy once the server has done so.
void removeFriendChat(int friend_id);

}  // namespace requests
