#include "app/models/MailCtrl.h"

#include "app/NotThereYet.h"

void MailCtrl::init() { notThereYet("mail"); }
