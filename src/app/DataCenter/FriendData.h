#pragma once

#include "app/Shared.h"

// Friends, requests and the blacklist. Not there yet.
class FriendDataModule {};
inline Shared<FriendDataModule> FriendData;
