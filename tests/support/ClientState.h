#pragma once

#include <map>
#include <string>
#include <vector>

// All that the client holds of the player, in words: "recipe 20002" -> "level 3, ...".
using ClientState = std::map<std::string, std::string>;

ClientState clientState();
std::vector<std::string> differences(ClientState before, ClientState after);
