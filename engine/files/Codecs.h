#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A whole zlib stream, packed as small as it goes.
std::string zlibCompressed(std::string_view bytes);

// Digests as lower-case hexadecimal digits.
std::string md5(std::string_view bytes);
std::string sha256(std::string_view bytes);
// "NO_MD5" for a file that cannot be read.
std::string md5OfFile(std::string_view name);

// For addresses and forms: everything but plain letters, digits and "-._~" becomes "%" and two digits, byte by byte.
std::string percentEncoded(std::string_view text);
// "name=value&..." with encoded values, in the order given.
std::string queryText(const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace engine
