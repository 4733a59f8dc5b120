#pragma once

#include <string>
#include <vector>

#include "reward.pb.h"

struct Visit;

struct Letter {
    std::string title;
    std::string text;
    std::vector<wire::RewardItemData> rewards{};
    std::string sender = "꼬리마을 이장";
};

// Puts a letter into the mailbox of the visit's player, who hears of it at once when in the game.
void sendMail(Visit& visit, const Letter& letter);
// Sends prizes that the player has earned but not claimed. Equal ones are added up, and no letter holds more than it
// shows well.
void sendPrizes(Visit& visit, const Letter& letter);
// Puts what the purse has no room for into one letter, which grows until it is claimed.
void keepInMail(Visit& visit, const wire::RewardItemData& rest);
