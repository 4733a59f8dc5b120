#pragma once

// Loads every shared module anew, in the order in which they need each other. The network engine and the application
// object are there before.
void QvInit();
