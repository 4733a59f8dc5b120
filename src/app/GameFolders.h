#pragma once

#include <string>
#include <string_view>

#include "app/Game.h"

// Returns where the game finds its files, whether it is installed or was built from source, and where the player's data
// belongs on this device.
Game::Folders gameFolders();

// Returns the name of a server's folder below the player's data. Each server on another machine has its own folder, for
// the key that opens a restaurant there and for all that the server has sent. So what one server sends changes nothing
// on another, and no server learns another's key. The name is empty for the server on this machine, which uses the data
// folder itself.
std::string folderOfServer(std::string_view services);
