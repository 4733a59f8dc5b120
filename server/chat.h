#pragma once

#include <string>

#include "rules/formulas/Friends.h"

struct Visit;

// Sends `talk` to the world chat or to one friend, in the name of the visit's player. Its readers can like his advert
// `ad_id`.
void shareWithWorld(Visit& visit, const std::string& talk, int ad_id);
void shareWithFriend(Visit& visit, int friend_id, const std::string& talk, int ad_id);
// Shows news about the visit's player on the ticker of everybody in the game. Players who have blacklisted him don't
// get it, as it may quote him. A shout also stays in the world chat.
void announce(Visit& visit, chats::LineType type, const std::string& talk);
