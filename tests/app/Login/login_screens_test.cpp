#include "ClientTest.h"
#include "app/Login/GonggaoLayer.h"
#include "app/Login/ServerListLayer.h"
#include "app/PayUI/PayMarketJPLayer.h"
#include "app/public/QvFileUtils.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

struct LoginScreens : ClientTest {
    explicit LoginScreens(Country country = Country::Japan) : ClientTest(country) {
        files = Files(PROJECT_ROOT, testing::TempDir());
        settings = Settings();
        platform.globals["origin_info"]["inherit_code"] = "https://game.example/check";
        loop.enterScene(make<Node>());
    }
    ~LoginScreens() override {
        files = Files();
        settings = Settings();
        platform.name = "windows";
        platform.browser = nullptr;
        QV_COUNTRY = Country::Korea;
    }
    // The id of the server that a tap on the screen enters, with this list of servers.
    int enteredServer(const char* list) {
        RoleData->has_login = false;
        loop.enterScene(make<Node>());
        loop.scene()->addChild(make<ServerListLayer>(*fromJson(list)));
        step();
        tapAt({600, 100});
        return RoleData->server_id;
    }
};

TEST_F(LoginScreens, TheLastServerIsChosenThenARecommendedOneThenTheFirst) {
    const char* list = R"({"server": {"3": {"state": 1}, "10": {"state": 1, "tj": 1}, "2": {"state": 1}}})";
    EXPECT_EQ(enteredServer(list), 10);
    settings.set("last_server", 3);
    EXPECT_EQ(enteredServer(list), 3);
    settings.set("last_server", 7);  // closed down meanwhile
    EXPECT_EQ(enteredServer(R"({"server": {"12": {"state": 1}, "4": {"state": 1}}})"), 4);
}

TEST_F(LoginScreens, PhonesOfTheJapanEditionOfferHelpInPlaceOfOtherServers) {
    std::string opened;
    platform.name = "android";
    SDKCenter->bridge = [&](std::string_view operation, const Value& record) {
        if (operation == "onOpenReportUrl") opened = record["url"].text();
        return std::optional(Value());
    };
    platform.globals["origin_info"]["support"] = "https://help.example/";
    settings.set("player_id", 100001);
    loop.scene()->addChild(make<ServerListLayer>(*fromJson(R"({"server": {"1": {"state": 1}}})")));
    step();
    Node& panel = *find("Button_notice").parent();
    EXPECT_FALSE(panel.child("Button_change")->isVisible());
    EXPECT_FALSE(panel.child("Button_changeAccount")->isVisible());
    EXPECT_EQ(panel.child("Button_notice")->position(), panel.child("Button_change")->position());
    for (const auto& child : panel.children()) {
        if (Node* support = child->child("Button_change")) tap(*support);
    }
    EXPECT_EQ(opened, "https://help.example/?transid=100001");
}

TEST_F(LoginScreens, TheNoticeShowsItsBeginningAndGoesWithTheBackKey) {
    std::string notice = "첫 줄";
    for (int line = 0; line < 60; ++line) notice += "\n소식";
    files.write(QvFileUtils->getServerListPath(), toJson(Value::Map{{"notice", notice}}));
    ScreenLayer::open<GonggaoLayer>();
    const auto& view = find<ScrollView>("ScrollView_1");
    const auto& text = find<Label>("Text_content");
    EXPECT_EQ(text.text(), notice);
    EXPECT_LE(text.boundingBox().top(), view.innerSize().height);
    EXPECT_GE(text.boundingBox().y, 0);
    EXPECT_EQ(view.innerPosition().y, view.size().height - view.innerSize().height);
    EXPECT_GE(text.boundingBox().height, text.layout().size().height);
    MyApp->popTopCloseLayer();
    step();
    EXPECT_FALSE(loop.scene()->descendant("Text_content"));
    files.remove(QvFileUtils->getServerListPath());
}

TEST_F(LoginScreens, OnAPhoneTheNoticeIsAWebPageForAsLongAsItStands) {
    platform.globals["origin_info"]["news"] = "https://game.example/news";
    struct Case {
        const char *device, *passed, *loaded;
    };
    for (const Case& test :
         {Case{"ios", "", "https://game.example/news?pf=1"}, Case{"android", "", "https://game.example/news?pf=2"},
          Case{"android", "https://game.example/staff", "https://game.example/staff"},
          Case{"android", "file:///etc/passwd", nullptr}, Case{"windows", "https://game.example/staff", nullptr}}) {
        platform.name = test.device;
        RecordedBridge phone;
        const auto notice = ScreenLayer::open<GonggaoLayer>(test.passed);
        pass(1);
        notice->removeFromParent();
        std::vector<std::string> asked;
        for (const auto& call : phone.calls) {
            if (call.type != "WebView") continue;
            asked.push_back(call.method);
            for (std::size_t i = 1; i < call.arguments.size(); ++i) asked.back() += " " + call.arguments[i].text();
        }
        if (test.loaded)
            EXPECT_THAT(asked,
                        testing::ElementsAre(std::string("open ") + test.loaded, "place 15 63 1170 720", "close"));
        else
            EXPECT_THAT(asked, testing::IsEmpty()) << test.passed;
    }
}

TEST_F(LoginScreens, BothLegalTextsShareOnePanel) {
    const auto notices = make<PayMarketJPLayer>();
    loop.scene()->addChild(notices);
    for (const int type : {1, 2}) {
        notices->showAgreement(type);
        notices->showAgreement(3 - type);  // already open: nothing changes
        EXPECT_EQ(find<Label>("Text_content").text(), notices->getShowContent(type).content_desc);
        EXPECT_FALSE(notices->getShowContent(type).content_desc.empty());
        tap("Button_YES");
    }
}

}  // namespace
