#pragma once

#include <string>
#include <string_view>

#include "app/Game.h"

// Where an installed game, or one built here, finds its files, and where the player's data belongs on this device.
Game::Folders gameFolders();

// Each server elsewhere has a folder of its own below the player's data, with the key that opens a restaurant there and
// all that the server has sent: what one brings changes nothing on another, and no server learns another's key. The one
// on this machine has the data folder itself, and so no name.
std::string folderOfServer(std::string_view services);
