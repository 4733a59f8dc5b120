#pragma once

// Registers the functions that the phone's shell calls: for the back key, and when the game goes to the background and
// returns.
void loadGlobalHelper();
