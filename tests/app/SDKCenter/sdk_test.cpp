#include "ClientTest.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/events/LoginEvents.h"
#include "engine/Platform.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A client on a phone whose native side records the calls.
struct SDKTest : ClientTest {
    explicit SDKTest(Country country = Country::Korea) : ClientTest(country) { become("android", 0); }
    ~SDKTest() override { platform = Platform(); }

    void become(const char* device, int channel) {
        platform.name = device;
        platform.globals["info"]["platform"] = channel;
        SDKCenter.load();
        phone.calls.clear();
    }
    // "class.method" of each call since this was last asked for.
    std::vector<std::string> called() {
        std::vector<std::string> calls;
        for (const auto& call : phone.calls) calls.push_back(call.type + "." + call.method);
        phone.calls.clear();
        return calls;
    }
    Value lastRecord() const {
        const auto& arguments = phone.calls.back().arguments;
        return arguments.at(0).isText() ? fromJson(arguments.at(0).text()).value() : arguments.at(0);
    }
    void answer(const char* callback, const Value& record) {
        platform.call(callback, platform.name == "android" ? Value(toJson(record)) : record);
    }

    RecordedBridge phone;
};

TEST_F(SDKTest, EveryChannelHasItsClasses) {
    struct Case {
        int channel;
        const char *sdk, *main, *push, *download;
    };
    const char *quor = "com.tarvik.quor.Quor", *receiver = "com.tarvik.quor.QuorReceiver",
               *helper = "com.tarvik.quor.DownloadHelper";
    for (const Case& test : std::vector<Case>{
             {0, "com.tarvik.zelk.Zelk", quor, receiver, helper},
             {39, "com.tarvik.quor.rendosabrel1.SDKQuor", quor, receiver, helper},
             {68, "com.tarvik.lomu.SDKZelk", "com.tarvik.lomu.Zelk", "com.tarvik.lomu.ZelkReceiver",
              "com.tarvik.lomu.DownloadHelper"},
             {89, "com.tarvik.zelk.SDKZelk", "com.tarvik.zelk.Zelk", "com.tarvik.zelk.ZelkReceiver", helper},
             {72, "com.tarvik.quor.SDKQuor", quor, receiver, helper},
         }) {
        SCOPED_TRACE(test.channel);
        become("android", test.channel);
        SDKCenter->onSDKLogin();
        SDKCenter->onOpenReportUrl("https://example.com");
        SDKCenter->setPushState("lunch", true);
        EXPECT_EQ(lastRecord(), Value(Value::Map{{"type", "lunch"}, {"isPush", true}}));
        EXPECT_TRUE(SDKCenter->downloadOneAsset("/a", "https://b"));
        SDKCenter->bindingAccount();  // not in this build
        const auto name = [](const char* type, const char* method) { return std::string(type) + "." + method; };
        EXPECT_THAT(called(), ElementsAre(name(test.sdk, "onSDKLogin"), name(test.main, "onOpenReportUrl"),
                                          name(test.push, "setPushState"), name(test.download, "downloadSyn")));
    }
}

TEST_F(SDKTest, LeavingAndSwitchingTheAccountFollowTheChannel) {
    phone.answers["checkSDKExit"] = 1;
    struct Case {
        const char* device;
        int channel;
        std::vector<std::string> exit;
        const char* account;
        std::vector<std::string> logout;  // none: the game restarts at once
    };
    for (const Case& test : std::vector<Case>{
             {"android", 44, {"com.tarvik.quor.SDKQuor.onSDKExit"}, "0", {}},
             {"android", 68, {"com.tarvik.lomu.SDKZelk.onCloseGame"}, "0", {"com.tarvik.lomu.SDKZelk.onSDKLoginOut"}},
             {"android", 72, {"com.tarvik.quor.Quor.checkSDKExit"}, "0", {"com.tarvik.quor.SDKQuor.onSDKLoginOut"}},
             {"android", 133, {"com.tarvik.quor.Quor.checkSDKExit"}, "0", {}},
             {"android", 39, {}, "89", {"com.tarvik.quor.rendosabrel1.SDKQuor.onSDKLoginOut"}},
             {"android", 39, {}, "600", {}},
             {"ios", 133, {}, "0", {"IOS_SDK.iosSDKLoginOut"}},
             {"windows", 68, {}, "0", {}},
         }) {
        SCOPED_TRACE(test.device + std::to_string(test.channel));
        become(test.device, test.channel);
        SDKCenter->onSDKExit();
        EXPECT_EQ(called(), test.exit);
        pass(4);  // until the farewell is over
        SDKCenter->login.platform = test.account;
        restarts = 0;
        SDKCenter->onSDKLoginOut();
        step();
        EXPECT_EQ(called(), test.logout);
        EXPECT_EQ(restarts, test.logout.empty() ? 1 : 0);
        platform.call("onLoginOut");
        step();
        EXPECT_EQ(restarts, test.logout.empty() ? 2 : 1);
    }
}

TEST_F(SDKTest, ALoginKeepsTheOneBefore) {
    watch(QvEvent::SDKLoginSuccess);
    watch(QvEvent::UpdateBinding);
    SDKCenter->onSDKLogin();
    answer("onSDKLoginSuccess", Value::Map{{"RoleID", "first"}, {"platform", "89"}, {"U9_channel", "c"}});
    answer("onSDKLoginSuccess", Value::Map{{"RoleID", "second"}, {"accessToken", "t"}});
    EXPECT_EQ(events.size(), 4u);
    EXPECT_EQ(DyHeadIcon->SDKCenterData->RoleID, "first");
    EXPECT_EQ(SDKCenter->login.RoleID, "second");
    EXPECT_EQ(SDKCenter->platform(), 0);
    EXPECT_EQ(SDKCenter->login.U9_channel, "");

    platform.call("onSDKLoginSuccess", "{\"RoleID\":");
    EXPECT_EQ(SDKCenter->login.RoleID, "second");
    ASSERT_EQ(dialogs.size(), 1u);
    dialogs[0].callback(true);
    step();
    EXPECT_EQ(restarts, 1);
}

TEST_F(SDKTest, ADesktopPlaysAsAGuest) {
    become("windows", 0);
    watch(QvEvent::SDKLoginSuccess);
    SDKCenter->onSDKLogin();
    EXPECT_THAT(events, IsEmpty()) << "the answer comes later, as on a phone";
    step();
    EXPECT_EQ(events.size(), 1u);
    EXPECT_EQ(SDKCenter->platform(), SDKCenterModule::japan_edition);
    EXPECT_EQ(SDKCenter->getDeviceId(), "windows");
    EXPECT_EQ(SDKCenter->getIMEI(), "");
    EXPECT_FALSE(SDKCenter->downloadOneAsset("/a", "https://b"));
}

TEST_F(SDKTest, PurchasesGoToTheServerOfTheBuild) {
    const SDKCenterModule::Purchase purchase{
        .serverId = 3, .user_id = "u", .productId = 7, .money = 4.5, .orderID = "o"};
    platform.globals["origin_info"] = Value::Map{};
    SDKCenter->onSDKPay(purchase);
    EXPECT_THAT(called(), IsEmpty());
    EXPECT_EQ(dialogs.size(), 1u);

    platform.globals["origin_info"]["android_pay_server"] = "https://pay";
    SDKCenter->onSDKPay(purchase);
    const Value record = lastRecord();
    EXPECT_EQ(record["android_pay_server"].text(), "https://pay");
    EXPECT_EQ(record["roleId"].text(), "u");
    EXPECT_EQ(record["money"].number(), 4.5);

    become("ios", 0);
    SDKCenter->onSDKPay(purchase);
    EXPECT_TRUE(phone.calls.back().functions.contains("PayResultFunction"));
}

TEST_F(SDKTest, ReportsCarryTheirType) {
    SDKCenter->onSDKEvent({{"userid", "1"}}, 3);
    EXPECT_EQ(toJson(lastRecord()), R"({"type":3,"userid":"1"})");
    called();
    SDKCenter->setEventInfo({{"userid", "1"}}, 101);  // an event of another edition
    EXPECT_THAT(called(), IsEmpty());
    platform.globals["origin_info"]["push_url"] = "https://push";
    for (const auto& [type, push] :
         std::map<std::optional<int>, std::string>{{{}, ""}, {2, "https://push"}, {14, ""}}) {
        SDKCenter->setUserInfo("", "", type);
        EXPECT_EQ(lastRecord()["type"].integer(), type.value_or(2));
        EXPECT_EQ(lastRecord()["push_url"].text(), push);
    }
}

TEST_F(SDKTest, ThePhonesDownloadsAreReported) {
    watch(QvEvent::DownloadUpdate);
    watch(QvEvent::DownloadErr);
    answer("onDownloadCallback", Value::Map{{"name", "a"}, {"current", 5}, {"total", 9}, {"isComp", false}});
    EXPECT_EQ(SDKCenter->downloadInfo.current, 5u);
    answer("onDownloadErr", Value::Map{{"err", "no space"}});
    EXPECT_EQ(SDKCenter->downloadeErr, "no space");
    platform.call("onDownloadCallback", "broken");
    EXPECT_THAT(events, ElementsAre("Global.DownloadUpdate", "Global.DownloadErr", "Global.DownloadErr"));
}

}  // namespace
