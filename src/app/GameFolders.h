#pragma once

#include "app/Game.h"

// Where an installed game, or one built here, finds its files, and where the player's data belongs on this device.
Game::Folders gameFolders();
