#pragma once

#include <algorithm>
#include <string_view>

namespace net {

// The names by which a machine calls itself. Only connections to these may be unencrypted. Another name that leads to
// this machine doesn't count: on a public server, the server's own public name leads back to it, and still requires
// TLS.
inline constexpr std::string_view ownNames[] = {"localhost", "127.0.0.1", "::1"};

inline bool isOwnName(std::string_view host) { return std::ranges::count(ownNames, host) > 0; }

}  // namespace net
