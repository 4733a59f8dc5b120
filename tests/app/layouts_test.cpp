#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextField.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

void eachField(Node& node, const std::function<void(TextField&)>& look) {
    if (auto* field = dynamic_cast<TextField*>(&node)) look(*field);
    for (const auto& child : node.children()) eachField(*child, look);
}

// Where the player sees the box to type in: the smallest picture behind the field's middle.
std::optional<Rect> boxOf(const TextField& field) {
    const Vec2 middle = field.toWorld().apply(Vec2{field.size().width / 2, field.size().height / 2});
    std::optional<Rect> box;
    for (const auto& sibling : field.parent()->children()) {
        if (!sibling->isVisible() || !dynamic_cast<Image*>(sibling.get())) continue;
        const Rect shown = sibling->toWorld().apply(sibling->area());
        if (shown.contains(middle) && (!box || shown.width * shown.height < box->width * box->height)) box = shown;
    }
    return box;
}

// A click anywhere in the box must open the field.
void expectWholeBox(TextField& field) {
    const auto box = boxOf(field);
    if (!box) return;
    EXPECT_LT(box->height, 250) << "a field without a box: the whole window would open the keyboard";
    for (const Vec2 corner : {Vec2{box->x + 1, box->y + 1}, Vec2{box->right() - 1, box->top() - 1}}) {
        EXPECT_TRUE(field.hits(corner));
        for (const auto& over : field.children()) EXPECT_TRUE(dynamic_cast<Widget&>(*over).hits(corner));
    }
}

}  // namespace

// Every layout loads, and every picture it names exists, upper and lower case included.
TEST(Layouts, AllLoadWithAllTheirPicturesAndTakeClicksInTheWholeBoxOfAField) {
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
        const Ref<Node> root = layouts.build(name).root;
        EXPECT_TRUE(root) << name;
        SCOPED_TRACE(name);
        if (root) eachField(*root, expectWholeBox);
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
