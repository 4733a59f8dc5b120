#pragma once

#include "app/Shared.h"

// Chat lines. Not there yet.
class DyChatModule {};
inline Shared<DyChatModule> DyChat;
