#pragma once

#include <vector>

// Gives the sample player a manager and this many chefs and waiters, all at work.
void employSampleStaff(int chefs, int waiters);

// Enters the main screen, and lets the restaurant run for the given time.
void inBusiness(double seconds);

// Enters the main screen and waits until it has loaded, as a background for popups.
void enterSampleRestaurant();

// Stands in for the server on the main screen: opens the restaurant, sends parties of these sizes in turn while fewer
// than `guests` are there, and takes their money.
void runSampleBusiness(std::vector<int> parties, int guests);
