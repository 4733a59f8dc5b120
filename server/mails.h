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
