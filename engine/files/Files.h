#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The files of the game: what ships with it, what was downloaded over it, and what the player's device keeps.
// Relative names are looked for along the search paths when reading, and stand below the writable path when writing.
// Names are case-sensitive on every system, and may hold any character.
class Files {
public:
    Files() = default;
    // The files of the package may be named from its root, from its "res" or from the layouts' root.
    Files(std::string_view package, std::string_view writable);

    // Where the device keeps the player's data, ending in a separator. Empty until set: nothing can be written then.
    const std::string& writablePath() const { return writable; }
    void setWritablePath(std::string_view folder);

    const std::vector<std::string>& searchPaths() const { return paths; }
    void setSearchPaths(const std::vector<std::string>& folders);
    void addSearchPathInFront(std::string_view folder);

    // Returns the path of the file that a name leads to; empty if there is no such file.
    std::string fullPath(std::string_view name) const;
    bool exists(std::string_view name) const { return !fullPath(name).empty(); }
    // Returns the whole content of a file; empty for a missing file.
    std::string read(std::string_view name) const;
    std::optional<std::string> readIfThere(std::string_view name) const;
    std::uint64_t size(std::string_view name) const;

    // Call this when something other than this object has changed files. Paths that were found are remembered, misses
    // are not.
    void forgetFoundPaths() { found.clear(); }

    enum class Readers { everybody, owner };
    // Replaces the file in one step: anyone who reads it, even after the program was killed, finds either the old
    // content or the new. Missing folders are created. False, with a line in the log, if it could not be written.
    bool write(std::string_view name, std::string_view content, Readers readers = Readers::everybody);
    // These functions return whether they have succeeded. They log failures, except when the file to remove isn't
    // there.
    bool rename(std::string_view from, std::string_view to);
    bool remove(std::string_view name);

    bool folderExists(std::string_view folder) const;
    bool createFolder(std::string_view folder);
    // Removes a folder with everything in it. A link is removed, not followed.
    bool removeFolder(std::string_view folder);

    struct Entry {
        std::string name;
        bool folder = false;
        friend bool operator==(const Entry&, const Entry&) = default;
    };
    // What lies directly in a folder, sorted by name.
    std::vector<Entry> list(std::string_view folder) const;

private:
    std::string writablePlace(std::string_view name) const;

    std::string writable;
    std::vector<std::string> paths{""};
    mutable std::map<std::string, std::string, std::less<>> found;
};

// The files of the running game. A test may put a fresh one in its place.
inline Files files;

}  // namespace engine
