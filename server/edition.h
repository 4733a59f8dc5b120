#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/text/Catalogue.h"
#include "rules/Days.h"
#include "server/files.h"

// The server serves the edition that it is started with, by the same variable as the client.
inline std::string servedEdition() {
    const char* edition = std::getenv("QV_COUNTRY");
    return edition ? edition : "Korea";
}
inline bool servesEdition(std::string_view name) { return name == servedEdition(); }

// The time that an edition keeps, and the language that it speaks.
struct EditionCustoms {
    EditionCustoms(const std::filesystem::path& root, const std::string& name) : zone(days::zoneOf(name == "China")) {
        language = engine::Catalogue(readFile(root / "res" / "lang" / (name + ".po")).value_or(""));
    }

    int zone;  // hours ahead of UTC
    engine::Catalogue language;
};
