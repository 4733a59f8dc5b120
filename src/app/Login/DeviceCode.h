#pragma once

#include <string>

// By which a server finds a guest again who has kept no account: a number that nobody else can guess, made at the first
// login and kept with the settings.
std::string deviceCode();
