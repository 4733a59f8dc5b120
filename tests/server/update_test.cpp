// An update on its way from the server into the game: played through, cut off anywhere, damaged, and malicious.
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <atomic>
#include <functional>
#include <mutex>

#include "Serving.h"
#include "app/HotUpdater/HotFileCheck.h"
#include "app/HotUpdater/HotUpdater.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/Language.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/QvFileUtils.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "engine/Log.h"
#include "engine/Patience.h"
#include "engine/Platform.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widget.h"
#include "server/LocalServer.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr int killed = 9;
int changesLeft = -1;  // changes of folders until the game is killed; -1 = it isn't killed
std::atomic_bool diskIsSlow = false, diskAtWork = false;

// Every change of folders goes through here, so that a game can be killed before any of them.
void beforeChange() {
    if (changesLeft >= 0 && changesLeft-- == 0) _exit(killed);
}
template <class Function>
Function* original(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

extern "C" {
int rename(const char* from, const char* to) noexcept {
    beforeChange();
    return original<int(const char*, const char*)>("rename")(from, to);
}
int mkdir(const char* path, mode_t mode) noexcept {
    beforeChange();
    return original<int(const char*, mode_t)>("mkdir")(path, mode);
}
int remove(const char* path) noexcept {
    beforeChange();
    return original<int(const char*)>("remove")(path);
}
void sync() noexcept {  // no test cuts the power, so nothing is written out
    diskAtWork = true;
    diskIsSlow.wait(true);
}
int unlinkat(int folder, const char* path, int flags) noexcept {
    beforeChange();
    return original<int(int, const char*, int)>("unlinkat")(folder, path, flags);
}
}

namespace {

struct Entry {
    std::string name, content;
    std::uint32_t kind = S_IFREG;
};

std::string packed(const std::vector<Entry>& entries) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "package.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const Entry& entry : entries) {
        const auto index = zip_file_add(archive, entry.name.c_str(),
                                        zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0), 0);
        zip_file_set_external_attributes(archive, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX,
                                         (entry.kind | 0644) << 16);
    }
    EXPECT_EQ(zip_close(archive), 0);
    return files.read(path);
}

// How one run of the game went, from its start to the login or a restart.
struct Played {
    std::string end;   // "login", "restart", "button", "closed"
    std::string seen;  // the version of both files that updates change, as the game would read them
    std::vector<std::string> said;
    std::string log;
    bool hasMore = false;  // a picture that not every version has
};

// The modules of the game that an updater needs. They are unloaded before the next run.
struct Running {
    Running() {
        QvEventCenter.load();
        GlobalSchedulerHelper.load();
        SDKCenter.load();
        QVutil.load();
        QvFileUtils.load();
        Alert.load();
        QvSound.load();
        MyApp.load();
    }
    ~Running() {
        loop.clear();
        MyApp.unload();
        QvSound.unload();
        Alert.unload();
        QvFileUtils.unload();
        QVutil.unload();
        SDKCenter.unload();
        GlobalSchedulerHelper.unload();
        QvEventCenter.unload();
        files = Files();
        // The open connections are closed too, as a forked game would share them.
        std::destroy_at(&http);
        std::construct_at(&http);
    }

    Loop loop;
};

struct UpdateTest : testing::Test {
    UpdateTest() { ship("1.0.0"); }
    ~UpdateTest() override {
        Language.unload();
        platform.globals = globalsBefore;
    }

    void ship(const std::string& version) {
        files.write(package + "res/project.manifest", toJson(Value::Map{{"version", version}}));
        files.write(package + "res/data/st_dish.json", version);
        files.write(package + "res/UI/dish.png", version);
    }

    // Puts a version on the server: a table in one package, a picture in the other.
    void publish(const std::string& version) {
        offer(version, {{"picture.zip", packed({{"res/UI/dish.png", version}, {"res/UI/big.png", noise}})},
                        {"table.zip", packed({{"res/data/st_dish.json", version}, {"res/data/st_more.json", "x"}})}});
    }
    void offer(const std::string& version, const std::map<std::string, std::string>& packages) {
        Value assets = Value::Map{};
        int order = 0;
        for (const auto& [name, content] : packages) {
            if (name.find('/') == name.npos) files.write(server.folder.path + name, content);
            assets[name] = Value::Map{
                {"md5", md5(content)}, {"bytes", content.size()}, {"url", address + name}, {"order", ++order}};
        }
        files.write(server.folder.path + "project.manifest",
                    toJson(Value::Map{{"version", version}, {"assets", assets}}));
        files.write(server.folder.path + "version.manifest", toJson(Value::Map{{"version", version}}));
    }

    // Plays in a process of its own, which leaves nothing but its files, and kills it before the given change of
    // folders. True if it was killed before its end.
    bool playUntilChange(int killedBefore) {
        const pid_t game = fork();
        if (game == 0) {
            changesLeft = killedBefore;
            play();
            _exit(0);
        }
        int status = 0;
        waitpid(game, &status, 0);
        EXPECT_TRUE(WIFEXITED(status) && (WEXITSTATUS(status) == 0 || WEXITSTATUS(status) == killed)) << "it crashed";
        return WIFEXITED(status) && WEXITSTATUS(status) == killed;
    }

    // Starts the game and lets it update, up to where the launch scene goes on.
    Played play() {
        LogCapture log;
        files = Files(package, device);
        auto paths = files.searchPaths();
        for (const char* below : {"/", "/res/", "/res/layouts/"}) paths.push_back(PROJECT_ROOT + std::string(below));
        paths.push_back(BUILD_ROOT "/pictures/res");
        files.setSearchPaths(paths);
        platform.globals["info"] = Value::Map{{"cpp_version", 1}, {"updater", updater}};
        platform.globals["origin_info"] = Value::Map{{"manifest_base", address}, {"log_server", logServer}};
        UpdateFolders::loadSearchPaths([] {
            if (files.read("res/data/st_dish.json") == "[{") throw std::runtime_error("a broken table");
        });
        const std::string table = files.read("res/data/st_dish.json"), picture = files.read("UI/dish.png");
        const bool hasMore = files.exists("UI/more.png");
        if (dies) return {"", table == picture ? table : "a mixture", {}, ""};

        http.limits = {.connect = patience, .whole = patience, .downloadSilence = patience};
        if (!Language) Language.load();
        Running game;
        Loop& loop = game.loop;
        std::string end;
        std::vector<std::string> said;
        MyApp->fix_restart_runtime = [&] { end = "restart"; };
        Alert->present = [&](const AlertModule::Dialog& dialog) {
            said.emplace_back(dialog.msg);
            loop.atFrameEnd([this, dialog] {
                if (dialog.callback)
                    dialog.callback(yes && (declined.empty() || dialog.msg.find(declined) == std::string::npos));
            });
        };
        loop.enterScene(make<Node>());
        LayoutMap screen = updateScreen();
        const auto chosen = HotUpdater::create(
            {.getUpdateNode = [&]() -> LayoutMap& { return screen; }, .EnterGame = [&] { end = "login"; }});
        chosen->initHotUpdateManager();
        chosen->checkUpdate();
        for (int frame = 1; end.empty() && frame < 1000; ++frame) {
            while (http.isBusy())
                http.poll(1s);  // no frames pass meanwhile, so their number is the same on any machine
            loop.step(0.1);
            if (const Node* way = loop.scene()->descendant(wayButton); way && frame % 10 == 0) {
                loop.dispatcher.fingerDown(0, way->worldPosition());
                loop.dispatcher.fingerUp(0);
            }
            if (end.empty() && screen["Button_update"].isVisible()) end = "button";
            if (diskIsSlow && diskAtWork) end = "closed";
        }
        diskIsSlow = diskAtWork = false;
        diskIsSlow.notify_all();
        std::string lines;
        for (const auto& line : log.lines) lines += line + "\n";
        UpdateFolders::gameEnded();
        return {end, table == picture ? table : "a mixture", said, lines, hasMore};
    }

    static LayoutMap updateScreen() {
        const auto root = make<Node>();
        const auto add = [&](const Ref<Node>& widget, const char* name) {
            widget->setName(name);
            root->addChild(widget);
        };
        add(make<LoadingBar>(), "LoadingBar");
        add(make<Label>(), "Text_process");
        add(make<Widget>(), "Button_update");
        add(make<Widget>(), "Button_ok");
        return LayoutMap(root);
    }

    // Changes the notes that the game has left, so that they seem to come from another program.
    void installNewerProgram() {
        for (const char* note : {"proved", "put_aside"}) {
            const std::string path = device + "CTdownloaded/" + note;
            std::string text = files.read(path);
            for (auto end = text.find(']'); end != text.npos; end = text.find(']', end + 2)) text.insert(end, "0");
            files.write(path, text);
        }
    }

    void newDevice() {
        std::filesystem::remove_all(device);
        std::filesystem::create_directory(device);
    }

    struct Server {
        TemporaryFolder folder;
        LocalServer process{{"--update", folder.path}};
    } server;
    const std::string address = "http://127.0.0.1:" + std::to_string(server.process.http_port) + "/update/";
    TemporaryFolder folder;
    const std::string package = folder.path + "package/", device = folder.path + "device/";
    const std::string noise = [] {
        std::string bytes(300'000, '\0');
        unsigned state = 1;
        for (char& byte : bytes) byte = static_cast<char>((state = state * 1103515245 + 12345) >> 16);
        return bytes;
    }();

    const decltype(platform.globals) globalsBefore = platform.globals;
    std::string updater = "divide";
    bool yes = true;       // the answer to every question
    std::string declined;  // but questions with these words get a "no"
    bool dies = false;     // ends the game as soon as it has loaded
    std::string wayButton = "Button_Y";
    std::string logServer;
};

TEST_F(UpdateTest, BringsNewFilesAtTheNextStart) {
    for (const char* kind : {"divide", "single", "package"}) {
        SCOPED_TRACE(updater = kind);
        newDevice();
        publish("1.0.0");
        EXPECT_EQ(play().end, "login") << "nothing is new";
        offer("1.0.1", {{"withdrawn.zip", packed({{"res/UI/dish.png", "1.0.1"}, {"res/UI/more.png", "x"}})}});
        play();
        play();
        for (const char* version : {"1.1.0", "1.2.0"}) {
            publish(version);
            const Played fetched = play();
            EXPECT_EQ(fetched.end, "restart") << fetched.log;
            EXPECT_NE(fetched.seen, version);
            if (updater != "package") {
                EXPECT_THAT(fetched.said, ElementsAre(HasSubstr("KB")));
            }
            const Played updated = play();
            EXPECT_EQ(updated.seen, version) << updated.log;
            EXPECT_EQ(updated.end, "login");
            EXPECT_THAT(updated.said, IsEmpty());
            EXPECT_FALSE(updated.hasMore) << "what the first one brought alone";
        }
        // A newer build of the game brings newer files itself.
        ship("2.0.0");
        EXPECT_EQ(play().seen, "2.0.0");
        EXPECT_EQ(play().end, "login");
        ship("1.0.0");
    }
}

TEST_F(UpdateTest, WhatDoesNotLoadIsPutAsideForTheFilesBeforeIt) {
    files.write(package + "res/layouts/Launch.xml", "<Node><Button name='Button_ok'/></Node>");
    for (const char* kind : {"divide", "single"}) {
        for (const Entry& bad : std::vector<Entry>{{"res/data/st_dish.json", "[{"},
                                                   {"res/layouts/Launch.xml", "<Node><Image name='Button_ok'/></Node>"},
                                                   {"res/Launch.xml", "<Node>"},
                                                   {"res/build.json", "{}"}}) {
            SCOPED_TRACE((updater = kind) + ", " + bad.name);
            newDevice();
            publish("1.1.0");
            play();
            offer("1.2.0", {{"bad.zip", packed({{"res/UI/dish.png", "1.2.0"}, bad})}});
            ASSERT_EQ(play().end, "restart");
            for (const std::size_t words : {1, 0}) {
                const Played run = play();
                EXPECT_EQ(std::tuple(run.end, run.seen, run.said.size()), std::tuple("login", "1.1.0", words))
                    << run.log;
            }
            publish("1.3.0");
            play();
            EXPECT_EQ(play().seen, "1.3.0");
        }
    }
}

TEST_F(UpdateTest, WhatTheGameDiesOfTwiceIsPutAsideUnlessItWasEverEntered) {
    for (const bool entered : {false, true}) {
        newDevice();
        publish("1.1.0");
        play();
        play();
        publish("1.2.0");
        ASSERT_EQ(play().end, "restart");
        dies = true;
        EXPECT_EQ(play().seen, "1.2.0");
        if (entered) UpdateFolders::gameEntered();
        EXPECT_EQ(play().seen, "1.2.0");
        dies = false;
        for (int start = 0; start < 2; ++start) {
            const Played run = play();
            EXPECT_EQ(std::tuple(run.end, run.seen), std::tuple("login", entered ? "1.2.0" : "1.1.0")) << run.log;
        }
    }
}

TEST_F(UpdateTest, WhatCannotBeUnpackedIsNotFetchedAgain) {
    for (const char* kind : {"divide", "single", "package"}) {
        SCOPED_TRACE(updater = kind);
        newDevice();
        publish("1.1.0");
        play();
        offer("1.2.0", {{"table.zip", "no archive"}});
        ASSERT_EQ(play().end, "restart");
        const Played run = play();
        EXPECT_EQ(std::tuple(run.end, run.seen), std::tuple("login", "1.1.0")) << run.log;
        publish("1.3.0");
        play();
        EXPECT_EQ(play().seen, "1.3.0");
    }
}

TEST_F(UpdateTest, ANewerStateTriesAnewWhatTheOlderOneTookOrRefused) {
    httplib::Server service;
    std::string told;
    std::mutex listening;  // several reports may come at once
    service.Post("/log", [&](const httplib::Request& request, httplib::Response&) {
        const std::lock_guard alone(listening);
        told += request.body;
    });
    const Serving serving(service);
    logServer = serving.address() + "/log";
    const auto shipsWidget = [this](const std::string& name) {
        files.write(package + "res/layouts/Mail.xml", "<Node><Button name='" + name + "'/></Node>");
    };
    const auto offerWidget = [this](const std::string& version, const std::string& name) {
        offer(version, {{"update.zip", packed({{"res/layouts/Mail.xml", "<Node><Button name='" + name + "'/></Node>"},
                                               {"res/data/st_dish.json", version},
                                               {"res/UI/dish.png", version}})}});
    };

    const std::string table = package + "res/data/guide/guide.json";
    for (const bool isProgram : {true, false}) {
        SCOPED_TRACE(isProgram ? "program" : "one table");
        newDevice();
        files.write(table, "old");
        shipsWidget("Button_old");
        offerWidget("1.1.0", "Button_old");
        play();
        dies = true;
        ASSERT_EQ(play().seen, "1.1.0");
        UpdateFolders::gameEntered();
        dies = false;
        offerWidget("1.2.0", "Button_new");
        play();
        EXPECT_EQ(play().seen, "1.1.0");
        EXPECT_THAT(told, AllOf(HasSubstr("1.2.0"), HasSubstr("Button_old")));

        shipsWidget("Button_new");
        isProgram ? installNewerProgram() : void(files.write(table, "new"));
        Played run = play();
        EXPECT_EQ(std::tuple(run.seen, run.end), std::tuple("1.0.0", "restart")) << run.log;
        EXPECT_EQ(play().seen, "1.2.0");
    }
}

TEST_F(UpdateTest, WhoCannotHaveTheUpdateStillEntersTheGame) {
    struct Case {
        const char* what;
        std::function<void()> spoil;
    };
    const auto occupy = [this](const std::string& place) { files.write(device + place + "/there", ""); };
    for (const char* kind : {"divide", "single", "package"}) {
        const std::string making = kind == std::string("divide") ? "CTdownloaded/CT1/" : "CTdownloaded_Temp/";
        for (const Case& test : std::vector<Case>{
                 {"no room for the manifest", [&] { occupy(making + "project.manifest.temp"); }},
                 {"no room for a package", [&] { occupy(making + "table.zip.temp"); }},
                 {"no room for the files", [&] { occupy(making + "version.manifest"); }},
                 {"broken manifests",
                  [&] {
                      for (const char* file : {"version.manifest", "project.manifest"})
                          files.write(server.folder.path + file, "{");
                  }},
                 {"a package is missing", [&] { files.remove(server.folder.path + "table.zip"); }},
             }) {
            SCOPED_TRACE((updater = kind) + ", " + test.what);
            newDevice();
            files.write(device + "CTdownloaded/qvversion", "1");
            publish("1.1.0");
            test.spoil();
            declined = "다시 ";  // refuses another try
            Played run = play();
            EXPECT_EQ(std::tuple(run.end, run.seen), std::tuple("login", "1.0.0")) << run.log;
            declined.clear();
            newDevice();
            publish("1.1.0");
            play();
            EXPECT_EQ(play().seen, "1.1.0");
        }
    }
}

TEST_F(UpdateTest, WhoDeclinesMayStillUpdate) {
    publish("1.1.0");
    yes = false;
    EXPECT_EQ(play().end, "button");
    updater = "package";
    wayButton = "Button_close";
    EXPECT_EQ(play().end, "button");
}

TEST_F(UpdateTest, WhoClosesTheGameInItsLastSecondsHasItAllTheSame) {
    publish("1.1.0");
    diskIsSlow = true;
    EXPECT_EQ(play().end, "closed");
    const Played next = play();
    EXPECT_EQ(next.seen, "1.1.0");
    EXPECT_EQ(next.end, "login");
}

// Whichever change of the disk is the last one, the game starts with the old files or with the new ones.
TEST_F(UpdateTest, CutOffAnywhereItLeavesOneVersion) {
    publish("1.1.0");
    for (const char* kind : {"divide", "single"}) {
        updater = kind;
        for (const bool whileInstalled : {false, true}) {
            int cuts = 0;
            for (bool wasKilled = true; wasKilled; ++cuts) {
                SCOPED_TRACE(updater + ", cut before change " + std::to_string(cuts));
                newDevice();
                if (whileInstalled) {
                    ASSERT_EQ(play().end, "restart");
                }
                wasKilled = playUntilChange(cuts);
                Played last;
                int starts = 0;
                do {
                    last = play();
                    ASSERT_THAT(last.seen, testing::AnyOf("1.0.0", "1.1.0")) << last.log;
                } while (last.end == "restart" && ++starts < 3);
                ASSERT_EQ(last.end, "login") << last.log;
                ASSERT_EQ(last.seen, "1.1.0");
            }
            EXPECT_GT(cuts, 3);
        }
    }
}

TEST_F(UpdateTest, CutOffWhileAnOutdatedOneIsClearedAwayNothingOfItStays) {
    for (const auto& [kind, folder] : {std::pair("divide", "CTdownloaded/CT1/"), {"single", "CTdownloaded/"}}) {
        bool wasKilled = true;
        for (int cuts = 0; wasKilled; ++cuts) {
            SCOPED_TRACE((updater = kind) + ", cut before change " + std::to_string(cuts));
            newDevice();
            const std::string update = device + folder;
            for (const char* file : {"data/st_dish.json", "UI/dish.png"}) files.write(update + "res/" + file, "0.9.0");
            for (const char* file : {"project", "version"})
                files.write(update + file + ".manifest", R"({"version": "0.9.0"})");
            files.write(device + "CTdownloaded/qvversion", "1");
            wasKilled = playUntilChange(cuts);
            EXPECT_EQ(play().seen, "1.0.0");
            EXPECT_FALSE(files.folderExists(update + "res"));
        }
    }
}

TEST_F(UpdateTest, WhatAnEarlierTryLeftIsUsedIfItIsSound) {
    publish("1.1.0");
    const std::string picture = files.read(server.folder.path + "picture.zip"),
                      table = files.read(server.folder.path + "table.zip");
    const std::string half = picture.substr(0, picture.size() / 2);
    std::string damaged = picture;
    damaged[1000] ^= 1;
    struct Case {
        const char* what;
        std::map<std::string, std::string> left;
        int questions = 1;
    };
    for (const Case& test : std::vector<Case>{
             {"a first byte", {{"picture.zip.temp", picture.substr(0, 1)}}},
             {"half a download", {{"picture.zip.temp", half}}},
             {"all but a byte", {{"picture.zip.temp", picture.substr(0, picture.size() - 1)}}},
             {"a whole download", {{"picture.zip.temp", picture}}},
             {"more than a download", {{"picture.zip.temp", picture + "x"}}},
             {"a damaged half", {{"picture.zip.temp", damaged.substr(0, half.size())}}},
             {"a package", {{"picture.zip", picture}}},
             {"a damaged package", {{"picture.zip", damaged}}},
             {"every package, not yet unpacked", {{"picture.zip", picture}, {"table.zip", table}}, 0},
         }) {
        SCOPED_TRACE(test.what);
        newDevice();
        for (const auto& [name, content] : test.left) files.write(device + "CTdownloaded/CT1/" + name, content);
        files.write(device + "CTdownloaded/qvversion", "1");
        const Played run = play();
        EXPECT_EQ(run.end, "restart") << run.log;
        EXPECT_EQ(run.said.size(), test.questions);
        EXPECT_EQ(play().seen, "1.1.0");
    }
}

TEST_F(UpdateTest, WhatIsDamagedOrReachesOutIsRefused) {
    const std::string good = packed({{"res/data/st_dish.json", "bad"}, {"res/UI/dish.png", "bad"}});
    const auto replace = [this](const char* file, const std::string& content) {
        return [=, this] { files.write(server.folder.path + file, content); };
    };
    const auto entry = [](const std::string& name, std::uint32_t kind = S_IFREG) {
        return packed({{"res/data/st_dish.json", "bad"}, {name, "../../../../", kind}});
    };
    std::string flipped = good;
    flipped[good.size() / 2] ^= 1;
    struct Case {
        const char* what;
        std::string name, content;
        std::function<void()> spoil = [] {};
        std::string end = "restart";
    };
    for (const Case& test : std::vector<Case>{
             {"a flipped bit", "a.zip", good, replace("a.zip", flipped)},
             {"a shorter package", "a.zip", good, replace("a.zip", good.substr(0, 40))},
             {"a longer package", "a.zip", good, replace("a.zip", good + "x")},
             {"no package", "a.zip", good, [this] { files.remove(server.folder.path + "a.zip"); }},
             {"no archive", "a.zip", "no archive"},
             {"an archive without the folder", "a.zip", packed({{"data/st_dish.json", "bad"}})},
             {"a bomb", "a.zip", packed({{"res/zeros", std::string(20 << 20, 0)}})},
             {"a file above", "a.zip", entry("../../../above")},
             {"a file above, the other way", "a.zip", entry("..\\..\\above")},
             {"a file from the root", "a.zip", entry(folder.path + "above")},
             {"a link", "a.zip", entry("res/link", S_IFLNK)},
             {"a package above", "../../above", good, [] {}, "login"},
             {"a package in the place of content", "res", good, [] {}, "login"},
             {"a broken version", "a.zip", good, replace("version.manifest", "{\"version\":")},
             {"a broken manifest", "a.zip", good, replace("project.manifest", "{\"version\":\"1.1.0\""), "login"},
         }) {
        SCOPED_TRACE(test.what);
        newDevice();
        offer("1.1.0", {{test.name, test.content}});
        test.spoil();
        yes = test.end == "restart";  // refuses another try of the same update
        const Played run = play();
        EXPECT_EQ(run.end, test.end) << run.log;
        EXPECT_THAT(run.said, testing::Not(IsEmpty())) << "the player is told";
        EXPECT_THAT(files.list(folder.path), ElementsAre(Files::Entry{"device", true}, Files::Entry{"package", true}));
        EXPECT_THAT(files.list(device), ElementsAre(Files::Entry{"CTdownloaded", true}));

        yes = true;
        publish("1.2.0");
        EXPECT_EQ(play().seen, "1.0.0");
        EXPECT_EQ(play().seen, "1.2.0") << "a sound update is taken after it";
    }
}

}  // namespace
