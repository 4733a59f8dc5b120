#pragma once

// Loads every shared module anew, in the order in which they need each other. The network engine and the application
// object are none of them: they stay.
void QvInit();
// Drops them all: before the program ends, since no module may outlive what it uses.
void QvUnload();
