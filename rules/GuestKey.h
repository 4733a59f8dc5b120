#pragma once

#include <string_view>

// A guest's `machine_info` is the key to the restaurant.
namespace GuestKey {

// What early builds gave to every device. It opens nothing any more.
constexpr std::string_view common = "%08x%08x%08x%08x";
// Begins the key that a device made in its place. The first such key takes over what the common one led to.
constexpr std::string_view heirMark = "heir-";

}  // namespace GuestKey
