#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/text/Catalogue.h"
#include "rules/Edition.h"
#include "server/files.h"

// The server serves the edition that it is started with, by the same variable as the client.
inline const Edition& servedEdition() {
    const char* name = std::getenv("QV_COUNTRY");
    const Edition* edition = editionNamed(name ? name : "");
    return edition ? *edition : editionOf(Country::Korea);
}

// The time that an edition keeps, and the language that it speaks.
struct EditionCustoms {
    EditionCustoms(const std::filesystem::path& root, const Edition& edition) : zone(edition.zone) {
        language =
            engine::Catalogue(readFile(root / "res" / "lang" / (std::string(edition.name) + ".po")).value_or(""));
    }

    int zone;  // hours ahead of UTC
    engine::Catalogue language;
};
