#include "engine/Shell.h"

#include <gmock/gmock.h>

#include "engine/Log.h"

using namespace engine;
using testing::ElementsAre;

namespace {

TEST(Shell, AbsentNamesAnswerAbsent) {
    Shell shell;
    shell.globals["origin_info"]["push_url"] = "https://push";
    EXPECT_EQ(shell.global("origin_info")["push_url"].text(), "https://push");
    EXPECT_TRUE(shell.global("QV_COUNTRY").isAbsent());
    EXPECT_TRUE(shell.global("QV_COUNTRY")["deeper"].isAbsent());

    EXPECT_FALSE(shell.call("onGameExit"));
    shell.offer("onGameExit", [&](const Value& argument) {
        shell.withdraw("onGameExit");
        return argument;
    });
    EXPECT_EQ(shell.call("onGameExit", 5), Value(5));
    EXPECT_FALSE(shell.offers("onGameExit"));
}

TEST(Shell, OnlyWebPagesReachTheBrowser) {
    Shell shell;
    LogCapture log;
    std::vector<std::string> opened;
    shell.browser = [&](const std::string& url) {
        opened.push_back(url);
        return true;
    };
    EXPECT_TRUE(shell.openBrowser("https://a/?b=c"));
    for (const char* url : {"file:///etc/passwd", "calculator", "", "--help"}) EXPECT_FALSE(shell.openBrowser(url));
    EXPECT_THAT(opened, ElementsAre("https://a/?b=c"));
}

TEST(Shell, TheDesktopRecordsCallsOfThePhones) {
    EXPECT_FALSE(shell.callStatic({.type = "a.B", .method = "getIMEI"}));
    {
        RecordedBridge bridge;
        bridge.answers["getIMEI"] = "123";
        EXPECT_EQ(shell.callStatic({.type = "a.B", .method = "getIMEI"}), Value("123"));
        EXPECT_EQ(shell.callStatic({.type = "a.B", .method = "login", .arguments = {"{}"}}), Value());
        ASSERT_EQ(bridge.calls.size(), 2u);
        EXPECT_EQ(bridge.calls[1].arguments[0].text(), "{}");
    }
    EXPECT_FALSE(shell.callStatic({.type = "a.B", .method = "getIMEI"}));
}

}  // namespace
