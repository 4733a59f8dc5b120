#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct zip;

namespace engine {

// Unpacks a downloaded package into the folder that holds it, or another one, a small piece a step, so that a screen
// can go on meanwhile. The whole package is refused, before anything is written, when an entry would land outside the
// folder, is a link, or when the content is larger than any package of ours.
class Unpacking {
public:
    explicit Unpacking(std::string_view archive, std::string_view into = {});
    Unpacking(const Unpacking&) = delete;
    ~Unpacking();

    enum class State { going, done, failed };
    State state() const { return now; }
    // Whether it failed by the package's own fault, not the disk's: another try would end the same way.
    bool isDamaged() const { return damaged; }
    // Unpacks the next piece. A file takes the place of one that is there when it is whole.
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
    std::unique_ptr<File> file;  // the one under way
    int next = 0, count = 0;
    State now = State::going;
    bool damaged = false;
};

// All of it at once; 1 when it was unpacked whole.
int QvDecompress(std::string_view archive);

}  // namespace engine
