#pragma once

#include <string>
#include <string_view>

#include "app/DataCenter/FriendData.h"
#include "app/LayoutMap.h"

// The card in the upper left corner: whose restaurant it is, and how well it is doing.
struct RestaurantCard {
    std::string name;
    int icon_id = 0;
    int grade = 0;  // 0 = none yet
    int player_level = 1;
    int restaurant_level = 1;
    double progress = 0;  // to the next restaurant level, in percent
    int popularity = 0;

    static RestaurantCard own();
    static RestaurantCard of(const FriendInfo& who, const FriendDataModule::Restaurant& where);

    // The layout has two such cards, one for the home screen and one for visits. The names of their widgets differ in
    // the ending.
    struct Names {
        std::string_view ending, popularity;
    };
    static constexpr Names home{"", "AtlasLabel_popular"}, visit{"fd", "AtlasLabel_popularfriend"};
    void show(const LayoutMap& map, const Names& names) const;
};
