#pragma once

#include <functional>

#include "app/DataCenter/FriendData.h"

class LayoutMap;
namespace engine {
class Button;
}

// Actions on other players, shared by all screens that have a button for them.

// Whether there is room for another friend. If not, the player is told.
bool checkRoomForFriends();
void askFriendship(const FriendDataModule::Ids& ids);
void answerRequests(const FriendDataModule::Ids& ids, friendship::Answer answer);
// Ends friendships. First asks the player to confirm, and whether to put these friends on the blacklist as well.
// `decided` is called once a request has been sent.
void partFrom(FriendDataModule::Ids ids, std::function<void()> decided = {});
void forgive(const FriendDataModule::Ids& ids);
void forgiveIfSure(FriendDataModule::Ids ids);

// Gives a point to as many of these friends as today's limit allows.
void givePoints(FriendDataModule::Ids ids);
void claimPoints(const FriendDataModule::Ids& ids);
// Sets the look of the button for a friend's point. The button claims a point if one is waiting, else it gives one. It
// is grey when both are done.
void showFriendPoint(engine::Button& button, const FriendInfo& who);
void exchangePoint(int friend_id);

// Shows a player's head, medal, level and name, on a card or in a popup.
void showPlayer(const LayoutMap& card, const FriendInfo& who, double nameWidth);
