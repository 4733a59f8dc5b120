#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct zip;

namespace engine {

// Unpacks a downloaded package into the folder where it lies, or into another one, in small steps, so that the game can
// go on meanwhile. The whole package is refused, before anything is written, if an entry would land outside the folder
// or is a link, or if the content is larger than that of any package of ours.
class Unpacking {
public:
    explicit Unpacking(std::string_view archive, std::string_view into = {});
    Unpacking(const Unpacking&) = delete;
    ~Unpacking();

    enum class State { going, done, failed };
    State state() const { return now; }
    // Whether unpacking failed because of the package itself, not because of the disk. Another try would then fail,
    // too.
    bool isDamaged() const { return damaged; }
    // Unpacks the next piece. A file replaces an older one only once it is complete.
    State step();

    int unpacked() const { return next; }
    int total() const { return count; }

private:
    struct File;
    void unpackPiece(const std::string& name);
    std::string_view fault();  // empty when the package may be unpacked
    void fail(std::string_view why);
    void refuse(std::string_view why);
    bool isSafe(int entry, std::uint64_t& size);

    std::string path, folder;
    zip* archive = nullptr;
    std::unique_ptr<File> file;  // the file being unpacked
    int next = 0, count = 0;
    State now = State::going;
    bool damaged = false;
};

// Unpacks a whole package at once. Returns 1 if that has succeeded, else 0.
int QvDecompress(std::string_view archive);

}  // namespace engine
