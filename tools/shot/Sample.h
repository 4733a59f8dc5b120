#pragma once

// Loads the client and gives it a player who has finished the tutorial and owns some of everything.
void loadSampleClient();
