#pragma once

#include <fstream>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Digests as lower-case hexadecimal digits.
std::string md5(std::string_view bytes);
std::string sha256(std::string_view bytes);
// "NO_MD5" for a file that cannot be read.
std::string md5OfFile(std::string_view name);

// The same for a large file, read a piece a step, so that a screen can go on meanwhile.
class FileDigest {
public:
    explicit FileDigest(std::string_view name);
    // False once all of it is read, or none can be.
    bool step();
    std::string result() const { return text; }

private:
    std::ifstream file;
    std::shared_ptr<void> state;
    std::string text = "NO_MD5";
};

namespace zlib {
// A zlib stream; 9 is the smallest and slowest.
std::string compress(std::string_view bytes, int level = 9);
}  // namespace zlib

// For addresses and forms: everything but plain letters, digits and "-._~" becomes "%" and two digits, byte by byte.
std::string percentEncoded(std::string_view text);
// "name=value&..." with encoded values, in the order given.
std::string queryText(const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace engine
