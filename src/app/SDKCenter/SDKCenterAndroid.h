#pragma once

#include <optional>
#include <string_view>

#include "engine/files/Value.h"

// Turns an operation of SDKCenter into a call of the Android side. Its classes depend on the channel of the build.
namespace SDKCenterAndroid {

// Returns nothing for an operation that Android doesn't have.
std::optional<engine::Value> call(std::string_view operation, const engine::Value& record);

}  // namespace SDKCenterAndroid
