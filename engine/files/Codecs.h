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
// Returns the MD5 digest of a file, or "NO_MD5" if the file can't be read.
std::string md5OfFile(std::string_view name);

// The same as md5OfFile() for a large file, which is read in small steps, so that the game can go on meanwhile.
class FileDigest {
public:
    explicit FileDigest(std::string_view name);
    // Reads the next piece. False once the file has been read to its end, or can't be read.
    bool step();
    std::string result() const { return text; }

private:
    std::ifstream file;
    std::shared_ptr<void> state;
    std::string text = "NO_MD5";
};

namespace zlib {
// Returns a zlib stream. Level 9 gives the smallest one and takes longest.
std::string compress(std::string_view bytes, int level = 9);
}  // namespace zlib

// Encodes a text for addresses and forms: everything but plain letters, digits and "-._~" becomes "%" and two digits,
// byte by byte.
std::string percentEncoded(std::string_view text);
// Writes fields as "name=value&...", with encoded values, in the order given.
std::string queryText(const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace engine
