#pragma once

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// Passes on to the running restaurant what the handlers, the map and the toolkit have to tell it.
class RestaurantNewsModule {
public:
    RestaurantNewsModule();
    ~RestaurantNewsModule();

private:
    Listening events;
};
inline Shared<RestaurantNewsModule> RestaurantNews;
