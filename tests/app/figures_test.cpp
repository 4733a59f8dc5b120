// The figures that the game plays: their rigs are whole and know the movements that code asks for by name.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/animation/Rig.h"
#include "engine/files/Value.h"

namespace {

engine::Rig rigFrom(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    const auto value = engine::fromJson(text.str());
    if (!value) throw std::runtime_error("no JSON");
    return engine::Rig(*value);
}

}  // namespace

TEST(Figures, RigsAreWhole) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(PROJECT_ROOT "/res")) {
        if (file.path().extension() != ".rig") continue;
        EXPECT_NO_THROW(rigFrom(file)) << file.path();
    }
}

TEST(Figures, KnowTheirMovements) {
    const engine::Rig person = rigFrom(PROJECT_ROOT "/res/battle/figure.rig");
    for (const std::string base : {"walk", "serve", "stand", "sithappy", "sitangry", "sulk", "eat"}) {
        for (const char* side : {"01", "02"}) EXPECT_TRUE(person.movement(base + side)) << base << side;
    }
    EXPECT_TRUE(person.movement("cook"));
    EXPECT_EQ(person.movements.front().name, "stand01");  // is played in place of an unknown movement

    const engine::Rig portrait = rigFrom(PROJECT_ROOT "/res/battle/portrait.rig");
    for (const std::string mood : {"normal", "happy", "angry"}) {
        for (const char* part : {"_start", "", "_end"}) EXPECT_TRUE(portrait.movement(mood + part)) << mood << part;
    }
}
