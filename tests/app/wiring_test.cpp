// What is tied together by name or number, where the compiler cannot see a loose end.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "app/Way.h"

namespace {

// The first group of every match in the client's sources, in the lines that hold the hint.
std::set<std::string> foundInSources(std::string_view hint, const char* pattern) {
    const std::regex wanted(pattern);
    std::set<std::string> found;
    for (const auto& file : std::filesystem::recursive_directory_iterator(PROJECT_ROOT "/src")) {
        if (!file.is_regular_file()) continue;
        std::ifstream source(file.path());
        for (std::string line; std::getline(source, line);) {
            if (line.find(hint) == line.npos) continue;
            for (std::sregex_iterator match(line.begin(), line.end(), wanted), end; match != end; ++match)
                found.insert((*match)[1]);
        }
    }
    return found;
}

TEST(Wiring, EveryWayIsOffered) {
    const auto names = foundInSources("constexpr Way<", R"(\{"(\w+)\"\})");
    ASSERT_TRUE(names.contains("mailbox"));
    for (const std::string& name : names) EXPECT_FALSE(ways::offersFor(name).empty()) << name;
}

}  // namespace
