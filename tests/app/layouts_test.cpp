#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Layout.h"

using namespace engine;
namespace fs = std::filesystem;

// Every layout loads, and every picture it names exists, upper and lower case included.
TEST(Layouts, AllLoadWithAllTheirPictures) {
    const Files before = files;
    files = Files(PROJECT_ROOT, testing::TempDir());
    auto paths = files.searchPaths();
    paths.insert(paths.end(), {BUILD_ROOT "/pictures/res", BUILD_ROOT "/pictures"});
    files.setSearchPaths(paths);
    Loop loop;

    const fs::path root = fs::path(PROJECT_ROOT) / "res" / "layouts";
    int count = 0;
    for (const auto& file : fs::recursive_directory_iterator(root)) {
        if (file.path().extension() != ".xml") continue;
        ++count;
        const std::string name = fs::relative(file.path(), root).replace_extension("").generic_string();
        LogCapture log;
        EXPECT_TRUE(layouts.build(name).root) << name;
        for (const std::string& line : log.lines) ADD_FAILURE() << name << ": " << line;
    }
    EXPECT_GT(count, 0);
    files = before;
    layouts.forget();
}

TEST(Layouts, WhatIsNestedBeyondReasonIsCutOff) {
    Loop loop;
    const Files before = files;
    const TemporaryFolder folder;
    files = Files(folder.path, folder.path);
    std::string open, close;
    for (int depth = 0; depth < 60'000; ++depth) open += "<Node>", close += "</Node>";
    files.write("deep.xml", open + close);
    LogCapture log;
    EXPECT_TRUE(layouts.build("deep").root);
    EXPECT_EQ(log.lines.size(), 1u);
    files = before;
    layouts.forget();
}
