#pragma once

#include <cstdlib>
#include <string_view>

// The server serves the edition that it is started with, by the same variable as the client.
inline bool servesEdition(std::string_view name) {
    const char* edition = std::getenv("QV_COUNTRY");
    return name == (edition ? edition : "Korea");
}
