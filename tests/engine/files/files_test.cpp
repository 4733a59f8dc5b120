#include "engine/files/Files.h"

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct FilesTest : testing::Test {
    TemporaryFolder folder;
    std::string package = folder.path + "package/", writable = folder.path + "device/";
    Files files{package, writable};
};

TEST_F(FilesTest, AreFoundWhateverRootTheNameStartsFrom) {
    files.write(package + "res/UI/a+b.png", "shipped");
    files.write(package + "res/layouts/MainUI/Scene.xml", "layout");
    EXPECT_EQ(files.read("res/UI/a+b.png"), "shipped");
    EXPECT_EQ(files.read("UI/a+b.png"), "shipped");
    EXPECT_EQ(files.read("MainUI/Scene.xml"), "layout");
    EXPECT_FALSE(files.exists("ui/a+b.png")) << "names are case-sensitive";
    EXPECT_FALSE(files.exists("UI")) << "a folder is no file";

    files.addSearchPathInFront(folder.path + "patch");
    files.write(folder.path + "patch/UI/a+b.png", "patched");
    EXPECT_EQ(files.read("UI/a+b.png"), "patched");
    files.removeFolder(folder.path + "patch");
    EXPECT_EQ(files.read("UI/a+b.png"), "shipped");
    EXPECT_FALSE(files.readIfThere("new.txt")) << "a miss is not remembered";
    std::filesystem::create_directory(folder.path + "patch");
    std::filesystem::copy_file(package + "res/UI/a+b.png", folder.path + "patch/new.txt");
    EXPECT_EQ(files.read("new.txt"), "shipped");
}

TEST_F(FilesTest, WritingReplacesTheWholeFileAndLeavesNothingBeside) {
    const std::string path = writable + "deep/er/file";
    EXPECT_TRUE(files.write(path, "a longer text"));
    EXPECT_TRUE(files.write("deep/er/file", std::string("\0\n", 2), Files::Readers::owner));
    EXPECT_EQ(files.read(path), std::string("\0\n", 2));
    EXPECT_EQ(files.size(path), 2u);
    struct stat status;
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    EXPECT_THAT(files.list("deep/er"), ElementsAre(Files::Entry{"file", false}));
    EXPECT_THAT(files.list("deep"), ElementsAre(Files::Entry{"er", true}));

    LogCapture log;
    EXPECT_FALSE(files.write("deep/er", "a folder is in the way"));
    EXPECT_FALSE(Files().write("lost", "no place to write to"));
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("deep/er"), HasSubstr("lost")));
    EXPECT_THAT(files.list("deep"), ElementsAre(Files::Entry{"er", true}));
}

TEST_F(FilesTest, RemovingAFolderDoesNotFollowLinks) {
    files.write(folder.path + "precious/file", "kept");
    files.createFolder("cache/inner");
    ASSERT_EQ(symlink((folder.path + "precious").c_str(), (writable + "cache/link").c_str()), 0);
    EXPECT_TRUE(files.removeFolder("cache/"));
    EXPECT_FALSE(files.folderExists("cache"));
    EXPECT_FALSE(files.removeFolder("cache"));
    EXPECT_FALSE(files.remove("cache"));
    EXPECT_EQ(files.read(folder.path + "precious/file"), "kept");
}

}  // namespace
