#include "app/HotUpdater/Manifest.h"

#include <algorithm>

#include "app/HotUpdater/UpdateFiles.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"

namespace {

double nextPart(std::string_view& rest) {
    const auto end = std::min(rest.find('.'), rest.size());
    const auto part = engine::parseNumber(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return part.value_or(0);
}

}  // namespace

std::string versionIn(std::string_view json) {
    const auto decoded = engine::fromJson(json);
    return decoded ? (*decoded)["version"].text() : "";
}

std::string versionOf(std::string_view file) { return versionIn(engine::files.read(file)); }

bool isNewerVersion(std::string_view version, std::string_view than) {
    while (!than.empty()) {
        const double ours = nextPart(version), theirs = nextPart(than);
        if (ours != theirs) return ours > theirs;
    }
    return false;
}

std::optional<Manifest> Manifest::parse(std::string_view json) {
    const auto decoded = engine::fromJson(json);
    if (!decoded) return std::nullopt;
    Manifest manifest;
    manifest.version = (*decoded)["version"].text();
    if (manifest.version.empty()) return std::nullopt;
    for (const auto& [name, asset] : (*decoded)["assets"].map()) {
        if (!UpdateFiles::mayBePackage(name)) {
            engine::log("manifest {}: \"{}\" is no name for a package", manifest.version, name);
            return std::nullopt;
        }
        const auto bytes = std::max<std::int64_t>(0, asset["bytes"].integer());
        manifest.assets[name] = {name, asset["md5"].text(), static_cast<std::uint64_t>(bytes), asset["url"].text(),
                                 asset["order"].number()};
    }
    return manifest;
}

bool Manifest::isCurrentFor(std::string_view offered) const {
    return version == offered || isNewerVersion(version, offered);
}

bool Manifest::sharesPackageWith(const Manifest& other) const { return changedSince(other).size() < assets.size(); }

std::vector<ManifestPackage> Manifest::changedSince(const Manifest& old) const {
    std::vector<ManifestPackage> changed;
    for (const auto& [name, package] : assets) {
        const auto known = old.assets.find(name);
        if (known == old.assets.end() || known->second.md5 != package.md5) changed.push_back(package);
    }
    std::stable_sort(changed.begin(), changed.end(), [](const auto& a, const auto& b) { return a.order < b.order; });
    return changed;
}
