#pragma once

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// Passes events from the rest of the game on to the running restaurant.
class RestaurantNewsModule {
public:
    RestaurantNewsModule();
    ~RestaurantNewsModule();

private:
    Listening events;
};
inline Shared<RestaurantNewsModule> RestaurantNews;
