#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "Driver.h"
#include "Player.h"
#include "SteppedServer.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "engine/Calendar.h"
#include "engine/Log.h"

// How a played test begins: struct InJapan : Played { InJapan() : Played({.edition = Country::Japan}) {} };
struct Beginning {
    Country edition = Country::Korea;
    engine::Size screen{1200, 800};
    bool tutorial = false;                            // true: it still lies ahead
    std::function<void(save::Player&)> player{};      // changes the new player's record before the first login
    std::int64_t time = SteppedServer::usualStart;    // see Played::at
    std::string timeZone = "KST-9";                   // of the device, as TZ spells it
    int pace = 1;                                     // how many times as often as usual guests come
    bool entered = true;                              // false: the client has only just been started
    SteppedServer::Network::Delay delay{0.05, 0.25};  // of the connection
};

// The whole client against the real local server, in one process and on one stepped clock. The test begins on the main
// screen, after a real first login. It fails if the client logs an error, or misses a picture or a layout.
class Played : public testing::Test, public Driver {
protected:
    static constexpr const char* restaurantName = "몽이네";
    static constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

    explicit Played(Beginning beginning = {});
    ~Played() override;

    // ---- time: see also the driver's pass and playUntil ----
    // The moment at which the players' clock shows this date.
    static std::int64_t at(const engine::Date& date, Country edition = Country::Korea);
    // Moves the clocks on in one frame, as when the phone has slept.
    void jump(double seconds);
    void jumpTo(const engine::Date& date);
    // Waits until the connection stands, no answer is awaited and nothing is under way.
    void settle();

    // ---- the player on the server: see also SteppedServer ----
    int playerId() const { return player_id; }
    save::Player record() const;
    // Gives the player an item; the client hears of it, as of any reward. Enough experience also raises the level.
    void give(int prop_id, std::int64_t count);
    // Ends the client, changes the record, and enters again.
    void editRecord(const std::function<void(save::Player&)>& change);
    template <class Request>
    std::vector<Request> sent() const {
        std::vector<Request> found;
        for (const net::Frame& frame : network.requests) {
            if (frame.number == wire::numberOf<Request>()) found.emplace_back().ParseFromString(frame.body);
        }
        return found;
    }
    // Logs in another player, who sends only what the test tells him to.
    Player& join(const std::string& name);

    // ---- the connection: see also `network` ----
    // Cuts the connection. The client resumes its session by itself, unless the network is unreachable.
    void cutConnection() { ++network.cuts; }

    // ---- the client's life ----
    enum class Device { same, empty };
    void endClient();
    void startClient(Device device = Device::same);
    // Goes from the launch scene to the main screen, through whatever lies on the way: terms, server, name.
    void enter(const std::string& name = restaurantName);
    void agreeToTerms();
    void nameRestaurant(const std::string& name);
    std::string program = PROJECT_ROOT;  // the folder of the game that is started, with its res/
    // Ends the client, starts it again and enters the game.
    void restartClient(Device device = Device::same);

    engine::LogCapture log;
    SteppedServer server;
    SteppedServer::Network network;    // holds back and cuts off the HTTP services too
    std::int64_t deviceAhead = 0;      // seconds by which the device's clock is wrong
    std::vector<std::string> toasts;   // the texts of all toasts so far
    std::vector<std::string> dialogs;  // the texts of all dialogs that the game has asked for
    bool hearsWhatIsMissing = false;   // the usual player has neither staff nor dishes, and would be told so

private:
    struct Surroundings;
    struct Client;
    void playFrame(double dt, double real) override;
    void awaitAnswers() override;
    void connectModules();

    const Beginning beginning;
    std::unique_ptr<Surroundings> surroundings;
    std::unique_ptr<engine::TemporaryFolder> deviceFolder;
    std::unique_ptr<Client> client;
    std::vector<std::unique_ptr<Player>> others;
    int player_id = 0;
};
