#include "app/models/ChatCtrl.h"

#include "app/NotThereYet.h"

void ChatCtrl::init() { notThereYet("chat"); }
