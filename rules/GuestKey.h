#pragma once

#include <string_view>

// A guest is a player without a store's account. His `machine_info` is the key to his restaurant.
namespace GuestKey {

// The key that early builds gave to every device. It no longer opens anything.
constexpr std::string_view common = "%08x%08x%08x%08x";
// Begins every key that a device has made to replace the common one. The first such key takes over the restaurant that
// the common one led to.
constexpr std::string_view heirMark = "heir-";

}  // namespace GuestKey
