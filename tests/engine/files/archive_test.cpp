#include "engine/files/Archive.h"

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <zip.h>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct ArchiveTest : testing::Test {
    TemporaryFolder folder;
    std::string inner = folder.path + "packages/";
    LogCapture log;

    struct Entry {
        std::string name, content;
        std::uint32_t kind = S_IFREG;
    };
    std::string packed(const std::vector<Entry>& entries) {
        files.createFolder(inner);
        const std::string path = inner + "package.zip";
        files.remove(path);
        zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
        for (const Entry& entry : entries) {
            const auto content = [&] {
                return zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
            };
            const auto index = entry.name.back() == '/' ? zip_dir_add(archive, entry.name.c_str(), 0)
                                                        : zip_file_add(archive, entry.name.c_str(), content(), 0);
            zip_file_set_external_attributes(archive, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX,
                                             (entry.kind | 0644) << 16);
        }
        EXPECT_EQ(zip_close(archive), 0);
        return path;
    }
};

TEST_F(ArchiveTest, UnpacksOverWhatIsThereStepByStep) {
    files.write(inner + "res/UI/a.png", "a longer old one");
    const std::string archive =
        packed({{"res/UI/a.png", "new"}, {"res/empty/", "", S_IFDIR}, {"b..c", std::string(200000, 'b')}});
    Unpacking unpacking(archive);
    EXPECT_EQ(unpacking.total(), 3);
    EXPECT_EQ(unpacking.step(), Unpacking::State::going);
    EXPECT_EQ(unpacking.unpacked(), 1);
    EXPECT_EQ(files.read(inner + "res/UI/a.png"), "new");
    EXPECT_EQ(QvDecompress(archive), 1);
    EXPECT_TRUE(files.folderExists(inner + "res/empty"));
    EXPECT_EQ(files.size(inner + "b..c"), 200000u);
}

TEST_F(ArchiveTest, ALargeFileTakesManyStepsAndABombNone) {
    Unpacking unpacking(packed({{"large", std::string(4 << 20, 'x')}}));
    int steps = 1;
    for (; unpacking.step() == Unpacking::State::going; ++steps) ASSERT_FALSE(files.exists(inner + "large"));
    EXPECT_GE(steps, 16);
    EXPECT_EQ(files.size(inner + "large"), 4u << 20);
    EXPECT_EQ(Unpacking(packed({{"bomb", std::string(17 << 20, 'x')}})).state(), Unpacking::State::failed);
}

TEST_F(ArchiveTest, RefusesWhatWouldLeaveTheFolder) {
    for (const Entry& entry : std::vector<Entry>{{"../out", "x"},
                                                 {"a/../../out", "x"},
                                                 {"/tmp/out", "x"},
                                                 {"..\\out", "x"},
                                                 {"C:out", "x"},
                                                 {"link", folder.path, S_IFLNK}}) {
        EXPECT_EQ(QvDecompress(packed({{"first", "x"}, entry})), 0) << entry.name;
        EXPECT_THAT(files.list(inner), ElementsAre(Files::Entry{"package.zip", false})) << "nothing of it is written";
    }
    EXPECT_THAT(files.list(folder.path), ElementsAre(Files::Entry{"packages", true}));
}

TEST_F(ArchiveTest, DamageIsAFailure) {
    const std::string archive = packed({{"a", "some text that is stored"}});
    std::string bytes = files.read(archive);
    bytes[bytes.find("text")] ^= 1;
    files.write(archive, bytes);
    EXPECT_EQ(QvDecompress(archive), 0);
    EXPECT_FALSE(files.exists(inner + "a"));
    files.write(archive, bytes.substr(0, 50));
    EXPECT_EQ(QvDecompress(archive), 0);
    EXPECT_EQ(QvDecompress(inner + "missing"), 0);
    EXPECT_THAT(log.lines,
                ElementsAre(HasSubstr("damaged at a"), HasSubstr("not an archive"), HasSubstr("not an archive")));
}

}  // namespace
