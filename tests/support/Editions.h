#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "rules/Edition.h"

// Returns the editions that `fits` accepts, so that a new edition takes part in a test by itself.
inline std::vector<Country> editionsWhere(const std::function<bool(const Edition&)>& fits) {
    std::vector<Country> found;
    for (const Edition& edition : editions)
        if (fits(edition)) found.push_back(edition.country);
    return found;
}
inline std::vector<Country> eachEdition() {
    return editionsWhere([](const Edition&) { return true; });
}
inline bool isTranslated(const Edition& edition) {
    return std::filesystem::exists(PROJECT_ROOT "/res/lang/" + std::string(edition.name) + ".po");
}
