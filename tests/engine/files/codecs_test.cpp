#include "engine/files/Codecs.h"

#include <gmock/gmock.h>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/files/Value.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST(Value, JsonKeepsWhatNobodyReadsAndNumbersInTextsCount) {
    const std::string text =
        R"({"assets":{"a.zip":{"bytes":"1024","md5":"x"}},"id":9007199254740993,"list":[1,2.5,null,true],"version":"1.2"})";
    const auto value = fromJson(text);
    ASSERT_TRUE(value);
    EXPECT_EQ(toJson(*value), text);
    const Value& read = *value;
    EXPECT_EQ(read["assets"]["a.zip"]["bytes"].integer(), 1024);
    EXPECT_EQ(read["id"].text(), "9007199254740993");
    EXPECT_EQ(read["list"][1].integer(), 2);
    EXPECT_EQ(read["list"][9]["no"]["such"].integer(-1), -1);
    EXPECT_EQ(read["version"].number(), 1.2);

    EXPECT_EQ(toJson(Value::List{3.0, "\xFF"}), "[3,\"\xEF\xBF\xBD\"]");
    for (const std::string& broken :
         {std::string(), std::string("{\"a\":1"), std::string("1 2"), std::string(100000, '[')})
        EXPECT_FALSE(fromJson(broken));
}

TEST(Value, PropertyListsGiveBackWhatWasWritten) {
    Value value;
    value["text"] = " <한글> & \r\n";
    value["blank"] = " ";
    value["empty"] = "";
    value["numbers"] = Value::List{1, -0.1, std::int64_t{9007199254740993}, true, false};
    value["nested"]["6001"]["from"] = 3;
    value["nothing"] = Value::List{Value::Map{}, Value::List{}};
    EXPECT_EQ(fromPropertyList(toPropertyList(value)), value);

    EXPECT_EQ(fromPropertyList("<plist><dict> </dict></plist>"), Value(Value::Map{}));
    for (const char* broken :
         {"", "<plist/>", "<plist><dict><key>a</key></dict></plist>", "<plist><array><odd/></array></plist>"})
        EXPECT_FALSE(fromPropertyList(broken)) << broken;
}

TEST(Codecs, DigestsAndAddresses) {
    EXPECT_EQ(md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(md5OfFile("no/such/file"), "NO_MD5");
    EXPECT_EQ(queryText({{"b", "한 &"}, {"a", "x-y_z.~"}}), "b=%ED%95%9C%20%26&a=x-y_z.~");
}

struct SettingsTest : testing::Test {
    TemporaryFolder folder;
    std::string path = folder.path + "settings.json";

    Settings reopened() const {
        Settings settings;
        settings.open(path);
        return settings;
    }
};

TEST_F(SettingsTest, ChangesCountAtOnceAndLastFromTheEndOfTheFrame) {
    Settings settings = reopened();
    settings.set("sound_work", false);
    settings.set("volume", 0.5);
    settings.set("count", 3.0);
    settings.set("name", "한");
    settings.set("gone", 1);
    settings.remove("gone");
    settings.remove("never there");
    EXPECT_FALSE(settings.getTruth("sound_work", true));
    EXPECT_FALSE(reopened().has("volume"));
    settings.flush();

    const Settings later = reopened();
    EXPECT_FALSE(later.getTruth("sound_work", true));
    EXPECT_EQ(later.getNumber("volume", 1), 0.5);
    EXPECT_EQ(later.getInteger("count"), 3);
    EXPECT_EQ(later.getNumber("count"), 3);
    EXPECT_EQ(later.getText("name"), "한");
    EXPECT_EQ(later.getInteger("gone", 7), 7);
}

TEST_F(SettingsTest, ABrokenFileIsKeptAside) {
    files.write(path, "{\"a\":1");
    LogCapture log;
    Settings settings = reopened();
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr(path)));
    EXPECT_EQ(files.read(path + ".broken"), "{\"a\":1");
    settings.set("b", 2);
    settings.flush();
    EXPECT_EQ(reopened().getInteger("b"), 2);
    EXPECT_EQ(log.lines.size(), 1u);
}

// The file is damaged or gone, as after a power cut, a full disk or a slip in an editor.
TEST_F(SettingsTest, WhateverBefallsTheFileTheKeyInItIsKept) {
    Settings settings = reopened();
    settings.set("key", "secret");
    settings.flush();
    settings.set("volume", 0.5);
    settings.flush();
    LogCapture log;
    for (const char* left : {"", "{\"key\":\"sec", "[1]", "gone"}) {
        SCOPED_TRACE(left);
        files.write(path, left);
        if (left == std::string("gone")) files.remove(path);
        Settings later = reopened();
        EXPECT_EQ(later.getText("key"), "secret");
        later.flush();
        EXPECT_EQ(reopened().getText("key"), "secret");
        later.set("volume", std::string(left).size());
        later.flush();
    }
}

TEST_F(SettingsTest, WhatTheDiskHadNoRoomForIsWrittenOnceThereIs) {
    LogCapture log;
    Settings settings = reopened();
    files.write(path + ".new/taken", "");  // blocks the place where the new file is made
    settings.set("key", "secret");
    EXPECT_FALSE(settings.save());
    EXPECT_FALSE(settings.isSaved("key"));
    for (int frames = 0; frames < 100; ++frames) settings.flush();
    EXPECT_LE(log.lines.size(), 2u) << "not in every frame";
    files.removeFolder(path + ".new");
    for (int frames = 0; frames < 600; ++frames) settings.flush();
    EXPECT_TRUE(settings.isSaved("key"));
    EXPECT_EQ(reopened().getText("key"), "secret");
}

}  // namespace
