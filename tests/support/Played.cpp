#include "Played.h"

#include <cstdlib>
#include <ctime>
#include <stdexcept>

#include "Complaints.h"
#include "app/CTGuide/CTGuide.h"
#include "app/Game.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "app/public/Announcements.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "engine/Clock.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/ui/Layout.h"
#include "server/save.pb.h"

using namespace engine;

namespace {

// Notes what a module presents, and then lets the module present it.
template <class Shown>
struct Noting {
    std::function<void(Shown)> present;
    std::vector<std::string>* notes;

    void operator()(Shown shown) const {
        if constexpr (requires { shown.msg; })
            notes->push_back(shown.msg);
        else
            notes->push_back(shown);
        present(std::move(shown));
    }
};

template <class Shown>
void note(std::function<void(Shown)>& present, std::vector<std::string>& notes) {
    if (!present.template target<Noting<Shown>>()) present = Noting<Shown>{present, &notes};
}

}  // namespace

// Stands in for the client's device and build during the test.
struct Played::Surroundings {
    explicit Surroundings(Played& test) {
        QV_COUNTRY = test.beginning.edition;
        setenv("QV_COUNTRY", edition().name.data(), 1);
        setenv("TZ", test.beginning.timeZone.c_str(), 1);
        tzset();
        layouts.forget();  // a test without files may have noted some as missing
        standInClock = [&test] { return test.server.now() + test.deviceAhead; };
        standInUptime = [&test] { return test.server.uptime(); };
        http.standIn = [&test](const auto& url, const auto& form) {
            return test.server.answer(test.network, url, form);
        };
    }
    ~Surroundings() {
        http.standIn = nullptr;
        standInClock = standInUptime = nullptr;
        unsetenv("TZ");
        tzset();
        unsetenv("QV_COUNTRY");
        QV_COUNTRY = Country::Korea;
        settings = Settings();
        files = Files();
        platform = Platform();
    }

    const Offer<std::string> noPoster{Ways::noticePoster, [](const std::string&) {}};  // it would cover the main screen
};

struct Played::Client {
    Client(Size screen, const std::string& program, const std::string& folder)
        : loop(screen), game(loop, {.package = program, .pictures = BUILD_ROOT "/pictures", .writable = folder}) {}

    Loop loop;
    Game game;
};

Played::Played(Beginning how)
    : server(how.time, how.pace, std::string(editionOf(how.edition).name)),
      beginning(std::move(how)),
      surroundings(std::make_unique<Surroundings>(*this)) {
    longFrame = 0.1;
    network.delay = beginning.delay;
    server.newPlayers = [this](save::Player& player) {
        if (!beginning.tutorial) player.mutable_info()->set_guide(CTGuideManageModule::Finished);
        if (beginning.player) beginning.player(player);
    };
    startClient(Device::empty);
    if (beginning.entered) enter();
}

Played::~Played() {
    endClient();
    for (const std::string& line : log.lines) {
        if (isComplaint(line)) ADD_FAILURE() << "the client logged: " << line;
    }
}

// ---- time ----

void Played::playFrame(double dt, double real) {
    server.advance(real);
    if (!client) return;
    connectModules();
    client->loop.step(dt, real);
    network.forgetGivenUp();
}

// Doesn't wait for answers that the test holds back, as the test goes on meanwhile.
void Played::awaitAnswers() {
    constexpr double glance = 0.05, patience = 2;
    const auto isHeld = [this] { return !network.reachable || network.holdsRequests || network.holdsReplies; };
    for (double waited = 0; client && !network.isQuiet() && !isHeld() && waited < patience; waited += glance)
        step(glance);
}

// Called before every frame, since a restart of the game builds its modules anew.
void Played::connectModules() {
    NetEngine->open = [this](const std::string&, int) { return server.connect(network); };
    note(MoveMessage->present, toasts);
    note(Alert->present, dialogs);
    if (!hearsWhatIsMissing) Announcements->drop(Announcements->nobodyServed);
    if (RoleData->has_login) player_id = RoleData->player_info.player_id;
}

std::int64_t Played::at(const Date& date, Country edition) {
    return utcTime(date) - static_cast<std::int64_t>(editionOf(edition).zone * hour);
}

void Played::jump(double seconds) {
    step(frame, seconds);
    step();
    awaitAnswers();
}

void Played::jumpTo(const Date& date) {
    const std::int64_t ahead = at(date, beginning.edition) - server.now();
    if (ahead < 0) throw std::logic_error("that date has passed");
    jump(static_cast<double>(ahead));
}

void Played::settle() {
    step();
    const auto quiet = playUntil(
        [this] { return NetEngine->isNetConnected() && NetEngine->checkWaitingCount() && network.isQuiet(); });
    if (!quiet) throw std::runtime_error(std::string("connection and answers: ") + quiet.message());
}

// ---- the player on the server ----

save::Player Played::record() const { return server.record(player_id); }

void Played::give(int prop_id, std::int64_t count) {
    server.give(player_id, prop_id, count);
    step();
    awaitAnswers();
}

void Played::editRecord(const std::function<void(save::Player&)>& change) {
    endClient();
    server.edit(player_id, change);
    startClient();
    enter();
}

Player& Played::join(const std::string& name) {
    Player& other = *others.emplace_back(std::make_unique<Player>(server));
    if (const int ret = other.login("user of " + name, name).ret())
        throw std::runtime_error(formatted("{} is refused with code {}", name, ret));
    return other;
}

// ---- the client's life ----

void Played::endClient() { client.reset(); }

void Played::startClient(Device device) {
    endClient();
    if (device == Device::empty) deviceFolder = std::make_unique<TemporaryFolder>();
    settings = Settings();
    client = std::make_unique<Client>(beginning.screen, program, deviceFolder->path);
    client->game.start();
    if (beginning.tutorial) return;
    for (const char* lesson : CTGuide::lessons) settings.set(lesson, int{CTGuide::Finished});
}

void Played::restartClient(Device device) {
    startClient(device);
    enter();
}

void Played::agreeToTerms() {
    const auto consent = editionOf(beginning.edition).consent;
    if (consent == Edition::Consent::withTheName) return;
    if (consent == Edition::Consent::onOnePage) {
        tap("Image_chosen");
        return tap("Button_YES");
    }
    tap("Node_1/CheckBox_yes");
    tap("Node_2/CheckBox_yes");
    tap("Button_YES2");
}

void Played::nameRestaurant(const std::string& name) {
    type("TextField_name", name);
    if (editionOf(beginning.edition).consent == Edition::Consent::withTheName && !shows("Image_gou"))
        tap("Image_chosen");
    tap("Button_exchange");
}

void Played::enter(const std::string& name) {
    const auto comesBefore = [this](const char* usual, std::vector<const char*> first) {
        const auto shown = [&] { return std::ranges::any_of(first, [this](const char* name) { return shows(name); }); };
        return playUntil([&] { return shows(usual) || shown(); }) && !shows(usual);
    };
    if (comesBefore("Image_start", {"CheckBox_yes", "Image_chosen"})) agreeToTerms();
    tapAt(reach("Image_start"));
    if (comesBefore("MainScene", {"TextField_name"})) nameRestaurant(name);
    // The restaurant is built behind a screen that takes every touch.
    waitFor("Image_loadingbg");
    waitUntilGone("Image_loadingbg");
    settle();
    if (!Announcements->waits(Announcements->offlineEarnings)) return;
    waitFor("AtlasLabel_gold");
    tap("Button_YES");
}
