#pragma once

#include "app/Shared.h"

// Mail. Not there yet.
class MailDataModule {};
inline Shared<MailDataModule> MailData;
