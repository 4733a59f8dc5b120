#pragma once

#include <string>

#include "rules/formulas/Friends.h"

struct Visit;

// The visit's player speaks to everybody, or to one friend, of an advert that they can like.
void shareWithWorld(Visit& visit, const std::string& talk, int ad_id);
void shareWithFriend(Visit& visit, int friend_id, const std::string& talk, int ad_id);
// News of the visit's player: it runs over the ticker of everybody in the game who has not blacklisted him, for it may
// quote him. A shout stays in the world chat too.
void announce(Visit& visit, chats::LineType type, const std::string& talk);
