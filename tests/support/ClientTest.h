#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Driver.h"
#include "ScriptedServer.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvInit.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/models/ModelsManager.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"

// A fresh client without a window. It talks to a scripted server, and time passes only when a test says so.
class ClientTest : public testing::Test, public Driver {
protected:
    using Fields = SDKCenterModule::Fields;

    explicit ClientTest(Country country = Country::Korea);
    ~ClientTest() override;

    // Uses the shipped files and the painted pictures. `writable` is the folder of the player's device.
    static void useGameFiles(const std::string& writable = "");

    void logIn();

    void receive(const google::protobuf::Message& message);
    template <class Request>
    std::vector<Request> sent() const {
        return server.requests<Request>();
    }
    // The last report of this type to the platform.
    Fields reported(int type) const;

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
    std::vector<Reward> rewards;
    std::vector<std::string> events;
    int restarts = 0;

private:
    void playFrame(double dt, double real) override;
};
