#pragma once

// Loads all shared modules, or loads them again, in the order in which they need each other. The network engine and the
// application object aren't among them, and stay.
void QvInit();
// Unloads them all. This must happen before the program ends, since no module may outlive what it uses.
void QvUnload();
