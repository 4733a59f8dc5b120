#include "app/HotUpdater/Manifest.h"

#include <algorithm>

#include "app/public/QvFileUtils.h"
#include "engine/Log.h"
#include "engine/files/Value.h"

namespace {

// Packages lie beside the files by which an update is known, and must neither leave the folder nor take their place.
bool mayBeName(std::string_view name) {
    if (name.empty() || name.front() == '.' || name.find_first_of("/\\:") != name.npos) return false;
    if (std::any_of(name.begin(), name.end(), [](unsigned char byte) { return byte < ' '; })) return false;
    if (name.ends_with(".temp") || name.ends_with(".new") || name.ends_with(".manifest")) return false;
    return name != "res" && name != "src" && name != "success" && name != "unpacked";
}

}  // namespace

std::string versionIn(std::string_view json) {
    const auto decoded = engine::fromJson(json);
    return decoded ? (*decoded)["version"].text() : "";
}

std::optional<Manifest> Manifest::parse(std::string_view json) {
    const auto decoded = engine::fromJson(json);
    if (!decoded) return std::nullopt;
    Manifest manifest;
    manifest.version = (*decoded)["version"].text();
    if (manifest.version.empty()) return std::nullopt;
    for (const auto& [name, asset] : (*decoded)["assets"].map()) {
        if (!mayBeName(name)) {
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
