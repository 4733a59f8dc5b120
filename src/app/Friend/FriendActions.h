#pragma once

#include <functional>

#include "app/DataCenter/FriendData.h"

class LayoutMap;
namespace engine {
class Button;
}

// What the player does about other players, wherever the button for it stands.

// False, with a word to the player, when there is no room for another friend.
bool checkRoomForFriends();
void askFriendship(const FriendDataModule::Ids& ids);
void answerRequests(const FriendDataModule::Ids& ids, friendship::Answer answer);
// Asks whether really, and whether for the blacklist. `decided` comes once a request has gone out.
void partFrom(FriendDataModule::Ids ids, std::function<void()> decided = {});
void forgive(const FriendDataModule::Ids& ids);
void forgiveIfSure(FriendDataModule::Ids ids);

// To as many of them as today's limit allows.
void givePoints(FriendDataModule::Ids ids);
void claimPoints(const FriendDataModule::Ids& ids);
// The one button for a friend's point: it claims if one waits, else gives, and is grey when both are done.
void showFriendPoint(engine::Button& button, const FriendInfo& who);
void exchangePoint(int friend_id);

// Head, medal, level and name, on a card or in a popup.
void showPlayer(const LayoutMap& card, const FriendInfo& who, double nameWidth);
