#include "engine/Platform.h"

#include <gmock/gmock.h>

#include "engine/Log.h"

using namespace engine;
using testing::ElementsAre;

namespace {

TEST(Platform, AbsentNamesAnswerAbsent) {
    Platform platform;
    platform.globals["origin_info"]["push_url"] = "https://push";
    EXPECT_EQ(platform.global("origin_info")["push_url"].text(), "https://push");
    EXPECT_TRUE(platform.global("QV_COUNTRY").isAbsent());
    EXPECT_TRUE(platform.global("QV_COUNTRY")["deeper"].isAbsent());

    EXPECT_FALSE(platform.call("onGameExit"));
    platform.offer("onGameExit", [&](const Value& argument) {
        platform.withdraw("onGameExit");
        return argument;
    });
    EXPECT_EQ(platform.call("onGameExit", 5), Value(5));
    EXPECT_FALSE(platform.offers("onGameExit"));
}

TEST(Platform, OnlyWebPagesReachTheBrowser) {
    Platform platform;
    LogCapture log;
    std::vector<std::string> opened;
    platform.browser = [&](const std::string& url) {
        opened.push_back(url);
        return true;
    };
    EXPECT_TRUE(platform.openBrowser("https://a/?b=c"));
    for (const char* url : {"file:///etc/passwd", "calculator", "", "--help"}) EXPECT_FALSE(platform.openBrowser(url));
    EXPECT_THAT(opened, ElementsAre("https://a/?b=c"));
}

TEST(Platform, TheDesktopRecordsCallsOfThePhones) {
    EXPECT_FALSE(platform.callStatic({.type = "a.B", .method = "getIMEI"}));
    {
        RecordedBridge bridge;
        bridge.answers["getIMEI"] = "123";
        EXPECT_EQ(platform.callStatic({.type = "a.B", .method = "getIMEI"}), Value("123"));
        EXPECT_EQ(platform.callStatic({.type = "a.B", .method = "login", .arguments = {"{}"}}), Value());
        ASSERT_EQ(bridge.calls.size(), 2u);
        EXPECT_EQ(bridge.calls[1].arguments[0].text(), "{}");
    }
    EXPECT_FALSE(platform.callStatic({.type = "a.B", .method = "getIMEI"}));
}

}  // namespace
