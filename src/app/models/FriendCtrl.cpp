#include "app/models/FriendCtrl.h"

#include "app/NotThereYet.h"

void FriendCtrl::init() { notThereYet("friends"); }
