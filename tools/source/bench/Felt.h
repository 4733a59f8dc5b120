#pragma once

// Reports what a player notices on a phone, with the sample player's data and real pictures: the longest frame while a
// screen opens, the allocations of a still frame, and the memory that the pictures take. Times are the processor time
// of the game's thread, so that a busy machine changes them little.
void reportWhatIsFelt();

// How long the calling thread has used the processor so far.
double processorMs();
