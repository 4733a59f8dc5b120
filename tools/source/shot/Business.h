#pragma once

#include <vector>

// A manager, then so many chefs and waiters, at work for the sample player.
void employSampleStaff(int chefs, int waiters);

// Enters the main screen of a restaurant that has been open for so long.
void inBusiness(double seconds);

// Enters the main screen and waits until it has loaded: what lies behind its popups.
void enterSampleRestaurant();

// Stands in for the server of the main screen that is being entered: opens the restaurant, sends parties of these sizes
// in turn while fewer than `guests` are there, and takes their money.
void runSampleBusiness(std::vector<int> parties, int guests);
