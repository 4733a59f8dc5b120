#include "engine/files/Codecs.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <cassert>

#include "engine/files/Files.h"

namespace engine {

namespace {

std::string hexadecimal(const unsigned char* digest, unsigned int size) {
    std::string text;
    for (unsigned int i = 0; i < size; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

std::string digest(const EVP_MD* kind, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    [[maybe_unused]] const int done = EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr);
    assert(done);
    return hexadecimal(digest, size);
}

}  // namespace

std::string md5(std::string_view bytes) { return digest(EVP_md5(), bytes); }
std::string sha256(std::string_view bytes) { return digest(EVP_sha256(), bytes); }

std::string md5OfFile(std::string_view name) {
    const auto content = files.readIfThere(name);
    return content ? md5(*content) : "NO_MD5";
}

FileDigest::FileDigest(std::string_view name)
    : file(files.fullPath(name), std::ios::binary),
      state(EVP_MD_CTX_new(), [](void* context) { EVP_MD_CTX_free(static_cast<EVP_MD_CTX*>(context)); }) {
    EVP_DigestInit_ex(static_cast<EVP_MD_CTX*>(state.get()), EVP_md5(), nullptr);
}

bool FileDigest::step() {
    if (!file.is_open()) return false;
    auto* context = static_cast<EVP_MD_CTX*>(state.get());
    char piece[64 << 10];
    file.read(piece, sizeof piece);
    EVP_DigestUpdate(context, piece, static_cast<std::size_t>(file.gcount()));
    if (file) return true;
    if (file.eof()) {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned int size = 0;
        EVP_DigestFinal_ex(context, digest, &size);
        text = hexadecimal(digest, size);
    }
    file.close();
    return false;
}

std::string zlib::compress(std::string_view bytes, int level) {
    uLongf size = compressBound(bytes.size());
    std::string packed(size, '\0');
    [[maybe_unused]] const int done = compress2(reinterpret_cast<Bytef*>(packed.data()), &size,
                                                reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(), level);
    assert(done == Z_OK);
    packed.resize(size);
    return packed;
}

std::string percentEncoded(std::string_view text) {
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::string encoded;
    for (const char c : text) {
        if (plain.find(c) != plain.npos) {
            encoded += c;
            continue;
        }
        const auto byte = static_cast<unsigned char>(c);
        encoded += '%';
        encoded += "0123456789ABCDEF"[byte >> 4];
        encoded += "0123456789ABCDEF"[byte & 15];
    }
    return encoded;
}

std::string queryText(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string text;
    for (const auto& [name, value] : fields) {
        if (!text.empty()) text += '&';
        text += percentEncoded(name) + '=' + percentEncoded(value);
    }
    return text;
}

}  // namespace engine
