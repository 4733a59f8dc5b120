#pragma once

// The restaurant has one way in. A door that is put down takes the place of the one that stands there, and one that was
// only tried out gives it back.
void makeWayForDoor();
void bringBackDoor();
