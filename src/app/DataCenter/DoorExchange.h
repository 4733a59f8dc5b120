#pragma once

// The restaurant has only one door. makeWayForDoor() takes the present one off the map before another is put down;
// bringBackDoor() returns it if the other was only tried out.
void makeWayForDoor();
void bringBackDoor();
