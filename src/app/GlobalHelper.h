#pragma once

// Offers the phone's shell what it calls: the back key, and the player going away and coming back.
void loadGlobalHelper();
