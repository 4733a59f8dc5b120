// tools/scripts/build.sh, with which ./play, ./test and the tools build.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <string>

#include "engine/TemporaryFolder.h"

namespace fs = std::filesystem;

TEST(Building, BeginsAnewWhereACheckoutWasMovedToOrConfiguringFailsAndOnlyThere) {
    const engine::TemporaryFolder root;
    const fs::path first = root.path + "a place", second = root.path + "another place";
    const fs::path compiled = "build/CMakeFiles/compiled";
    const auto configure = [](const fs::path& checkout) {
        fs::current_path(checkout);
        return std::system("bash -euc '. \"$0\"; configure build' '" PROJECT_ROOT
                           "/tools/scripts/build.sh' >/dev/null");
    };
    const std::string project = "cmake_minimum_required(VERSION 3.25)\nproject(any NONE)\n";
    fs::create_directory(first);
    std::ofstream(first / "CMakeLists.txt") << project << "set(system 12 CACHE STRING \"\")\n";
    EXPECT_EQ(configure(first), 0);
    std::ofstream(first / compiled).put('x');
    EXPECT_EQ(configure(first), 0);
    EXPECT_TRUE(fs::exists(first / compiled));

    fs::rename(first, second);
    EXPECT_EQ(configure(second), 0);
    EXPECT_FALSE(fs::exists(second / compiled));
    EXPECT_TRUE(fs::exists(second / "build/build.ninja"));

    std::ofstream(second / compiled).put('x');
    std::ofstream(second / "CMakeLists.txt") << project << "set(system 13 CACHE STRING \"\")\n"
                                             << "if(system EQUAL 12)\nmessage(FATAL_ERROR gone)\nendif()\n";
    EXPECT_EQ(configure(second), 0);
    EXPECT_FALSE(fs::exists(second / compiled));
    fs::current_path(PROJECT_ROOT);
}

// Otherwise, adding a file would compile all the others anew.
TEST(Building, HasTheSameCommandsAtTheNextRunOfCMakeInAnyFolder) {
    const engine::TemporaryFolder root;
    const std::string checkout = root.path + "my game [x]", build = root.path + "build";
    fs::create_directory_symlink(PROJECT_ROOT, checkout);
    const auto commands = [&] {
        EXPECT_EQ(std::system(("cmake -G Ninja -S '" + checkout + "' -B '" + build + "' >/dev/null").c_str()), 0);
        std::ifstream file(build + "/build.ninja");
        std::set<std::string> found;
        for (std::string line; std::getline(file, line);)
            if (line.starts_with("  FLAGS = ") || line.starts_with("  INCLUDES = ")) found.insert(line);
        return found;
    };
    const auto first = commands();
    EXPECT_FALSE(first.empty());
    EXPECT_EQ(commands(), first);
}
