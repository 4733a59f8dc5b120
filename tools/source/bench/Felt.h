#pragma once

// What a player feels on a phone's screen, with the sample player and every picture really decoded: the longest frame
// while a screen opens, what a still frame allocates, and the room that the pictures take. Times are the processor time
// of the game's thread, so that a busy machine changes them little.
void reportWhatIsFelt();

// That the calling thread has used so far.
double processorMs();
