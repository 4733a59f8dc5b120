#pragma once

#include <string>

// By which a server finds a guest again who has kept no account: a number that nobody else can guess, made at the first
// login and kept with the settings.
std::string deviceCode();
// Whether the next start will find it. Without room for it the restaurant ends with the running game, of which the
// player is warned, now and again and again.
bool isDeviceCodeSafe();
void warnWhileDeviceCodeIsUnsafe();
