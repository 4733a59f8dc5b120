#pragma once

// Logs in, without a server, a player who has finished the tutorial and owns some of everything.
void loadSamplePlayer();
