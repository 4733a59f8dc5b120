#pragma once

#include <algorithm>
#include <string_view>

namespace net {

// What a machine calls itself: only there anything is said unencrypted. Where another name leads doesn't count: on the
// machine of a public server the server's name leads back to it, and still asks for TLS.
inline constexpr std::string_view ownNames[] = {"localhost", "127.0.0.1", "::1"};

inline bool isOwnName(std::string_view host) { return std::ranges::count(ownNames, host) > 0; }

}  // namespace net
