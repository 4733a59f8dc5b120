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

// Of any manifest, as a text or in a file; empty where none is named.
std::string versionIn(std::string_view json);
std::string versionOf(std::string_view file);
// Whether the first version is newer, part by part as numbers. Only as many parts as the second has are compared.
bool isNewerVersion(std::string_view version, std::string_view than);

// What `project.manifest` tells: a version of the game's files, and the packages that lead to it.
struct Manifest {
    // Nothing for a text that is no manifest, or names a package that could not lie beside the others.
    static std::optional<Manifest> parse(std::string_view json);

    std::string version;
    std::map<std::string, ManifestPackage> assets;

    // Whoever has this version needs nothing from the other one: it is the same, or an older one.
    bool isCurrentFor(std::string_view offered) const;
    bool sharesPackageWith(const Manifest& other) const;
    // The packages that the old one lacks or lists with other content, in their order.
    std::vector<ManifestPackage> changedSince(const Manifest& old) const;
};
