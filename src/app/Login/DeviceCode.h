#pragma once

#include <string>

// The code by which a server recognises a guest, who has no account: a number that nobody else can guess, made at the
// first login and kept in the settings.
std::string deviceCode();
// Whether the code has been saved, so that the next start will find it. If there is no room to save it, the guest loses
// his restaurant when the game ends.
bool isDeviceCodeSafe();
// While the code isn't saved, warns the guest that he may lose his restaurant: at once, and again every ten minutes.
void warnWhileDeviceCodeIsUnsafe();
