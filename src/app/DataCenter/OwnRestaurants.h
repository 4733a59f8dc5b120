#pragma once

#include <string>

#include "engine/files/Settings.h"

// On which servers this device has entered a restaurant: the list of servers shows them.
namespace OwnRestaurants {

constexpr auto key = "restaurants";  // the setting that lists the servers' numbers, each in brackets
inline std::string numbered(int server_id) { return "[" + std::to_string(server_id) + "]"; }

inline bool isOn(int server_id) { return engine::settings.getText(key).find(numbered(server_id)) != std::string::npos; }
inline void remember(int server_id) {
    if (!isOn(server_id)) engine::settings.set(key, engine::settings.getText(key) + numbered(server_id));
}

}  // namespace OwnRestaurants
