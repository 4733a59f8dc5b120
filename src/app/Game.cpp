#include "app/Game.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Edition.h"
#include "app/EscapeKey.h"
#include "app/HotUpdater/FaultScreen.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/MyApp.h"
#include "app/QvFixEngineBug.h"
#include "app/QvInit.h"
#include "app/Warmup.h"
#include "app/models/ModelsManager.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/Alert.h"
#include "engine/Calendar.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Decoding.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/text/Catalogue.h"
#include "engine/text/Fonts.h"
#include "engine/text/LineBreaks.h"
#include "engine/ui/Layout.h"
#include "rules/TableRelations.h"

using namespace engine;

namespace {

constexpr const char* localServices = "http://127.0.0.1:8480";

std::string environment(const char* name, const char* fallback) {
    const char* value = std::getenv(name);
    return value && *value ? value : fallback;
}

Country countryNamed(const std::string& name) {
    if (const Edition* edition = editionNamed(name)) return edition->country;
    log("QV_COUNTRY: there is no edition {}, only {}; taking Korea", name, namesOfEditions());
    return Country::Korea;
}

GameTables tablesIn(const std::string& folder) {
    GameTables tables;
    tables.load([&folder](const std::string& file) { return files.readIfThere(folder + file); });
    return tables;
}

// Throws if the tables of an update are unsound, before anything relies on them. `shipped` is the folder of the tables
// that ship with the game.
void requireSoundTables(const std::string& shipped) {
    const GameTables tables = tablesIn("res/data/");
    for (const auto& found : {forgottenIn(tables, tablesIn(shipped)), contradictionsIn(tables)})
        if (!found.empty()) throw std::runtime_error(found.front());
}

// Replaces the placeholder {services}, which stands at the start of addresses in the build's records, by the address of
// the services.
void fillIn(Value& value, const std::string& services) {
    constexpr std::string_view mark = "{services}";
    if (value.isMap()) {
        for (auto& [key, inner] : value.map()) fillIn(inner, services);
    } else if (value.isText() && value.text().starts_with(mark)) {
        value = services + value.text().substr(mark.size());
    }
}

}  // namespace

Game::Game(Loop& loop, const Folders& folders) : loop(loop), package(folders.package) {
    files = Files(folders.package, folders.writable);
    if (!folders.pictures.empty()) {
        auto paths = files.searchPaths();
        // The edition's own pictures come first: those with captions are painted again for each edition that translates
        // them. Some pictures are asked for with "res/" before their path, most without, so both folders are searched.
        const std::string painted = folders.pictures + "/res";
        paths.insert(paths.end(),
                     {painted + "/edition/" + environment("QV_COUNTRY", "Korea"), painted, folders.pictures});
        files.setSearchPaths(paths);
        paintedPictures = painted + "/";
    }
    settings.open(files.writablePath() + "settings.json");

    loop.eachFrameFirst([](double dt) {
        if (NetEngine) NetEngine->tick(dt);
        http.poll();
        audio.poll();
    });
    loop.eachFrameLast([] { settings.flush(); });
    loop.keyboard.back = [this] {
        if (failed) return this->loop.end();
        platform.isPhone() ? void(platform.call("android_back")) : pressEscape();
    };
    // Enter closes a notice, as Escape does. It doesn't answer questions.
    loop.keyboard.enter = [] {
        if (Alert && Alert->isNotice()) pressEscape();
    };
}

Game::~Game() {
    if (!failed) UpdateFolders::gameEnded();
    clear();
    settings.save();
    audio.close();
}

void Game::readSettings() {
    QV_COUNTRY = countryNamed(environment("QV_COUNTRY", "Korea"));
    if (platform.name == "linux") platform.name = "windows";  // the game's name for every desktop except a Mac
    platform.globals["DEBUG"] = std::atoi(environment("DEBUG", "0").c_str());
    platform.globals["REMOTE_LOG"] = std::atoi(environment("REMOTE_LOG", "1").c_str());

    // Reads the file that ships with the game, not one on the search paths: an update must not change where updates,
    // logins and payments go.
    auto build = fromJson(files.read(std::filesystem::absolute(package + "/res/build.json").string()));
    if (!build) return log("build.json is missing or broken: no service has an address");
    std::string services = environment("GAME_SERVICES", localServices);
    while (services.ends_with('/')) services.pop_back();  // the paths in the records begin with a slash
    fillIn(*build, services);
    for (const auto& [name, record] : build->map()) platform.globals[name] = record;
}

void Game::loadModules() {
    readSettings();
    UpdateFolders::loadSearchPaths([this] {
        requireSoundTables(std::filesystem::absolute(package + "/res/data/").string());
        loadShared();
    });
    seedRandom(static_cast<std::uint64_t>(now()));
    loadShared();
}

void Game::loadShared() {
    unloadShared();
    speakEdition();
    fonts.find(fonts.family(""), U',');  // opens the main font, which takes half a frame: better now than in play
    NetEngine.load();
    QvInit();
    MyApp.load();
    MyApp->fix_restart_runtime = [this] { restart(); };
    ConfigData->init();
    DyDataManager->init();
    ModelsManager->init();
}

void Game::speakEdition() {
    const auto ofEdition = [](const char* ending) {
        return files.readIfThere(formatText("res/lang/%s.%s", edition().name, ending)).value_or("");
    };
    translated = Catalogue(ofEdition("po"));
    fonts.setLanguage(translated.language());
    lineBreaks::keepWhole(ofEdition("words"));
}

void Game::unloadShared() {
    MyApp.unload();
    QvUnload();
    NetEngine.unload();
    translated = {};
    layouts.forget();  // an update may change any file
}

void Game::start() {
    failed = false;
    try {
        loadModules();
        MyApp->enterScene("LaunchScene");
        warmUp();
    } catch (const std::exception& fault) {
        fail(fault);
    }
}

void Game::restart() {
    if (!failed) UpdateFolders::gameEnded();
    clear();
    start();
}

void Game::clear() {
    http.cancelAll();
    audio.reset();
    loop.clear();
    Object::freeReleased();  // also frees the pictures that the scene held
    if (QvFixEngineBug) QvFixEngineBug->clearArmatureCache();
    unloadShared();
    graphics().textures.dropUnused();
}

void Game::fail(const std::exception& fault) {
    const std::string report = fault.what();
    if (std::exchange(failed, true)) throw std::runtime_error(report);
    log("the game can't go on: {}", report);
    clear();
    speakEdition();
    showFault(report, [this] { loop.atFrameEnd([this] { restart(); }); });
}
