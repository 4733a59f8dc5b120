#include "ClientTest.h"

#include "app/public/CTGuideManage.h"

#include "engine/Clock.h"
#include "engine/Platform.h"
#include "engine/net/Http.h"

ClientTest::ClientTest(Country country) {
    QV_COUNTRY = country;
    engine::standInClock = [this] { return deviceStart + static_cast<std::int64_t>(elapsed); };
    engine::standInUptime = [this] { return static_cast<std::int64_t>(elapsed); };
    NetEngine.load();
    NetEngine->open = [this](const std::string&, int) { return server.accept(); };
    MyApp.load();
    MyApp->fix_restart_runtime = [this] { ++restarts; };
    QvInit();
    CTGuideManage.load();  // no tutorial is under way
    SDKCenter->bridge = [this](std::string_view, const engine::Value& record) -> std::optional<engine::Value> {
        Fields fields;
        for (const auto& [name, value] : record.map()) fields[name] = value.text();
        if (fields.contains("type")) reports.push_back(std::move(fields));
        return std::nullopt;
    };
    Alert->present = [this](AlertModule::Dialog dialog) { dialogs.push_back(std::move(dialog)); };
    MoveMessage->present = [this](const std::string& msg) { toasts.push_back(msg); };
    RewardTip->present = [this](const auto& reward, engine::Node*) { rewards.push_back(reward); };
    loop.keyboard.back = [] { engine::platform.call("android_back"); };
    ModelsManager->init();
}

ClientTest::~ClientTest() {
    engine::http.cancelAll();
    loop.clear();
    QvUnload();
    MyApp.unload();
    NetEngine.unload();
    engine::standInClock = engine::standInUptime = nullptr;
}

void ClientTest::useGameFiles(const std::string& writable) {
    engine::files = engine::Files(PROJECT_ROOT, writable);
    auto paths = engine::files.searchPaths();
    paths.insert(paths.end(), {BUILD_ROOT "/pictures/res", BUILD_ROOT "/pictures"});
    engine::files.setSearchPaths(paths);
}

void ClientTest::playFrame(double dt, double real) {
    elapsed += real;
    NetEngine->tick(dt);
    loop.step(dt, real);
}

void ClientTest::logIn() {
    NetEngine->connect("server", 8400);
    step();
    step();
    server.handled.clear();
}

void ClientTest::receive(const google::protobuf::Message& message) {
    server.push(message);
    step();
}

ClientTest::Fields ClientTest::reported(int type) const {
    for (auto report = reports.rbegin(); report != reports.rend(); ++report) {
        if (report->at("type") == std::to_string(type)) return *report;
    }
    return {};
}
