// Checks what is connected only by name or number, so that the compiler can't find a missing end.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "app/Way.h"
#include "rules/Edition.h"
#include "server/domain.h"
#include "server/tables.h"

namespace {

// Returns the first group of every match in the lines that contain `hint`. Leaves out modules that no screen opens.
std::set<std::string> foundIn(const std::string& folder, std::string_view hint, const char* pattern) {
    const std::regex wanted(pattern);
    std::set<std::string> found;
    for (const auto& file : std::filesystem::recursive_directory_iterator(PROJECT_ROOT "/" + folder)) {
        const auto feature = file.path().parent_path().filename();
        if (!file.is_regular_file() || feature == "Spare" || feature == "Bag") continue;  // no screen opens these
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
    const auto names = foundIn("src", "constexpr Way<", R"(\{"(\w+)\"\})");
    ASSERT_TRUE(names.contains("mailbox"));
    for (const std::string& name : names) EXPECT_FALSE(ways::offersFor(name).empty()) << name;
}

// The message's number, or 0 for a record that is only part of other messages.
int numberOf(const std::string& name) {
    wire::game_cmd::Id number = wire::game_cmd::NONE;
    wire::game_cmd::Id_Parse(name, &number);
    return number;
}

TEST(Wiring, TheServerAnswersEveryRequestOfTheClient) {
    Duties duties;
    const auto requests = foundIn("src", "wire::C", R"(wire::(C\w+))");
    ASSERT_TRUE(requests.contains("CMailList"));
    for (const std::string& name : requests) EXPECT_TRUE(!numberOf(name) || duties.find(numberOf(name))->run) << name;
}

TEST(Wiring, TheClientKnowsEveryMessageOfTheServer) {
    const auto sent = foundIn("server", "wire::S", R"(wire::(S\w+))"),
               known = foundIn("src", "wire::S", R"(wire::(S\w+))");
    ASSERT_TRUE(sent.contains("SMailList"));
    for (const std::string& name : sent) EXPECT_TRUE(!numberOf(name) || known.contains(name)) << name;
}

// Without its terms, an edition's players would agree to nothing. Without its prices, they would pay as many yen as a
// product costs won.
TEST(Wiring, EveryEditionHasItsTermsAndPrices) {
    const Tables tables(PROJECT_ROOT "/res/data");
    for (const Edition& edition : editions) {
        const std::string name(edition.name);
        for (const char* document : {"terms", "privacy"}) {
            const std::string file = "res/terms/" + name + "/" + document + ".txt";
            EXPECT_TRUE(std::filesystem::exists(PROJECT_ROOT "/" + file)) << file;
        }
        if (edition.country == Country::Korea) continue;  // its prices are those of the table itself
        for (const PayRow& product : tables.st_pay) {
            const std::string key = "price_" + name + "_" + std::to_string(product.money);
            EXPECT_TRUE(tables.st_const_data.find(key)) << key;
        }
    }
}

}  // namespace
