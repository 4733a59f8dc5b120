#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// An archive of changed files.
struct ManifestPackage {
    std::string name;  // a plain file name
    std::string md5;
    std::uint64_t bytes = 0;
    std::string url;
    double order = 0;  // of download and unpacking
};

// Return the version that a manifest names; empty if it names none. versionIn() takes the manifest's text, versionOf()
// the name of its file.
std::string versionIn(std::string_view json);
std::string versionOf(std::string_view file);
// Whether `version` is newer than `than`. They are compared part by part, as numbers, and only as many parts as `than`
// has.
bool isNewerVersion(std::string_view version, std::string_view than);

// What `project.manifest` tells: a version of the game's files, and the packages that lead to it.
struct Manifest {
    // Returns nothing if the text is no manifest, or if a package has a name that mayBePackage() rejects.
    static std::optional<Manifest> parse(std::string_view json);

    std::string version;
    std::map<std::string, ManifestPackage> assets;

    // Whether the offered version is the same as this one or older, so that a game with this one needs no update.
    bool isCurrentFor(std::string_view offered) const;
    bool sharesPackageWith(const Manifest& other) const;
    // Returns the packages that `old` lacks or lists with other content, in the order of their download.
    std::vector<ManifestPackage> changedSince(const Manifest& old) const;
};
