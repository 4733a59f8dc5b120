#pragma once

#include "app/Shared.h"

// Mail. So far only how much of it is new.
class MailDataModule {
public:
    int unread = 0;
    int checkRedPointNum() const { return unread; }
};
inline Shared<MailDataModule> MailData;
