#include "server/secrets.h"

#include <openssl/rand.h>
#include <openssl/sha.h>

#include <stdexcept>

std::string newSecret() {
    std::string bytes(16, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
        throw std::runtime_error("no randomness for a key");
    return hexOf(bytes);
}

std::string digestOf(std::string_view text) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest);
    return {std::begin(digest), std::end(digest)};
}

std::string hexOf(std::string_view bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
        for (const int digit : {byte >> 4, byte & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}
