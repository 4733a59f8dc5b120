#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "engine/text/Catalogue.h"
#include "rules/Days.h"

// The server serves the edition that it is started with, by the same variable as the client.
inline std::string servedEdition() {
    const char* edition = std::getenv("QV_COUNTRY");
    return edition ? edition : "Korea";
}
inline bool servesEdition(std::string_view name) { return name == servedEdition(); }

// The time that an edition keeps, and the language that it speaks.
struct EditionCustoms {
    EditionCustoms(const std::filesystem::path& root, const std::string& name) : zone(days::zoneOf(name == "China")) {
        std::ostringstream po;
        po << std::ifstream(root / "res" / "lang" / (name + ".po")).rdbuf();
        language = engine::Catalogue(po.view());
    }

    int zone;  // hours ahead of UTC
    engine::Catalogue language;
};
