#pragma once

#include <optional>
#include <string_view>

#include "engine/files/Value.h"

// Turns an operation of SDKCenter into a call of the iOS side.
namespace SDKCenterIOS {

// Returns nothing for an operation that iOS doesn't have.
std::optional<engine::Value> call(std::string_view operation, const engine::Value& record);

}  // namespace SDKCenterIOS
