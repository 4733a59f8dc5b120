#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "ScriptedServer.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvInit.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/models/ModelsManager.h"
#include "app/net/NetEngine.h"
#include "app/public/Alert.h"
#include "app/public/MoveMessage.h"
#include "app/public/RewardTip.h"
#include "app/public/ServerTime.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"

// A fresh client without a window. It talks to a scripted server, and time passes only when a test says so.
class ClientTest : public testing::Test {
protected:
    using Fields = SDKCenterModule::Fields;

    explicit ClientTest(Country country = Country::Korea) {
        QV_COUNTRY = country;
        NetEngine.load();
        NetEngine->open = [this](const std::string&, int) { return server.accept(); };
        MyApp.load();
        MyApp->fix_restart_runtime = [this] { ++restarts; };
        QvInit();
        ServerTime->deviceTime = [this] { return deviceStart + static_cast<std::int64_t>(elapsed); };
        SDKCenter->bridge = [this](std::string_view, const engine::Value& record) -> std::optional<engine::Value> {
            Fields fields;
            for (const auto& [name, value] : record.map()) fields[name] = value.text();
            if (fields.contains("type")) reports.push_back(std::move(fields));
            return std::nullopt;
        };
        Alert->present = [this](AlertModule::Dialog dialog) { dialogs.push_back(std::move(dialog)); };
        MoveMessage->present = [this](const std::string& msg) { toasts.push_back(msg); };
        RewardTip->present = [this](const auto& reward, engine::Node*) { rewards.push_back(reward); };
        ModelsManager->init();
    }
    ~ClientTest() override {
        loop.clear();
        QvUnload();
        MyApp.unload();
        NetEngine.unload();
    }

    // What ships, with the painted pictures. `writable` is the player's device.
    static void useGameFiles(const std::string& writable = "") {
        engine::files = engine::Files(PROJECT_ROOT, writable);
        auto paths = engine::files.searchPaths();
        paths.insert(paths.end(), {BUILD_ROOT "/pictures/res", BUILD_ROOT "/pictures"});
        engine::files.setSearchPaths(paths);
    }

    // One frame. `real` is the time that really went by, when the device slept.
    void step(double dt = 1.0 / 60, double real = 0) {
        elapsed += std::max(dt, real);
        NetEngine->tick(dt);
        loop.step(dt, std::max(dt, real));
    }
    void pass(double seconds) {
        for (const double end = elapsed + seconds; elapsed < end;) step(0.25);
    }

    void logIn() {
        NetEngine->connect("server", 8400);
        step();
        step();
        server.handled.clear();
    }

    void receive(const google::protobuf::Message& message) {
        server.push(message);
        step();
    }
    template <class Request>
    std::vector<Request> sent() const {
        return server.requests<Request>();
    }
    // What the platform was last told under this number.
    Fields reported(int type) const {
        for (auto report = reports.rbegin(); report != reports.rend(); ++report) {
            if (report->at("type") == std::to_string(type)) return *report;
        }
        return {};
    }

    // Notes the event each time it is dispatched.
    template <class Param>
    void watch(const Event<Param>& event) {
        QvEventCenter->RegisterEvent(event, this, [this, name = event.name] { events.emplace_back(name); });
    }

    engine::LogCapture log;
    engine::Loop loop;
    ScriptedServer server;
    std::int64_t deviceStart = 1'600'000'000;
    double elapsed = 0;

    std::vector<Fields> reports;
    std::vector<AlertModule::Dialog> dialogs;
    std::vector<std::string> toasts;
    std::vector<RewardTipModule::Reward> rewards;
    std::vector<std::string> events;
    int restarts = 0;
};
