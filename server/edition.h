#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/text/Catalogue.h"
#include "rules/Edition.h"
#include "server/files.h"

// The edition that the server was started with, in the same environment variable as for the client.
inline const Edition& servedEdition() {
    const char* name = std::getenv("QV_COUNTRY");
    const Edition* edition = editionNamed(name ? name : "");
    return edition ? *edition : editionOf(Country::Korea);
}

// The time zone and the language of an edition.
struct EditionCustoms {
    EditionCustoms(const std::filesystem::path& root, const Edition& edition) : zone(edition.zone) {
        language =
            engine::Catalogue(readFile(root / "res" / "lang" / (std::string(edition.name) + ".po")).value_or(""));
    }

    int zone;  // hours ahead of UTC
    engine::Catalogue language;
};
