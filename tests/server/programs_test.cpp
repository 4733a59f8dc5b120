// The two programs as ./play starts them, but off screen.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "Complaints.h"
#include "engine/Patience.h"
#include "engine/TemporaryFolder.h"
#include "server/LocalServer.h"
#include "server/files.h"

namespace {

// Starts the game in `folder`, through a link there: it must find its files by the place of the real program.
pid_t startGame(std::vector<std::string> environment, const std::string& folder, const std::string& log) {
    std::vector<char*> variables;
    for (std::string& variable : environment) variables.push_back(variable.data());
    variables.push_back(nullptr);
    std::string link = folder + "game";
    std::filesystem::create_symlink(GAME, link);
    char* arguments[] = {link.data(), nullptr};

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, log.c_str(), O_WRONLY | O_CREAT, 0600);
    posix_spawn_file_actions_addchdir_np(&files, folder.c_str());
    pid_t game = 0;
    const int error = posix_spawn(&game, link.c_str(), &files, nullptr, arguments, variables.data());
    posix_spawn_file_actions_destroy(&files);
    if (error) throw std::runtime_error("the game does not start");
    return game;
}

// Whether the client has stored the list of servers. By then the launch scene was drawn, and has looked for updates.
bool hasListOfServers(const std::string& device) {
    std::error_code error;  // the game is at work in there
    for (std::filesystem::recursive_directory_iterator file(device, error), end; !error && file != end;
         file.increment(error)) {
        if (file->path().filename() == "server_list.json") return true;
    }
    return false;
}

TEST(Programs, TheGameReachesItsFirstScreenAndEndsCleanly) {
    LocalServer server;
    const engine::TemporaryFolder device, elsewhere;
    const std::string log = device.path + "log";
    const pid_t game = startGame({"SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy", "GAME_DATA=" + device.path,
                                  "GAME_SERVICES=http://127.0.0.1:" + std::to_string(server.http_port),
                                  "QV_COUNTRY=Japan"},  // in this edition, nothing has to be tapped before
                                 elsewhere.path, log);
    int status = 0;
    bool ended = false;
    const auto deadline = std::chrono::steady_clock::now() + patience;
    while (!hasListOfServers(device.path) && !ended && std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        ended = waitpid(game, &status, WNOHANG) == game;
    }
    EXPECT_TRUE(hasListOfServers(device.path));
    EXPECT_FALSE(ended) << "by itself";
    if (!ended) {
        kill(game, SIGTERM);  // reaches it as the closing of its window does
        waitpid(game, &status, 0);
    }

    std::ifstream lines(log);
    std::string all;
    for (std::string line; std::getline(lines, line); all += line + '\n') EXPECT_FALSE(isComplaint(line)) << line;
    EXPECT_EQ(status, 0) << all;
    EXPECT_EQ(server.stop(), 0);
}

TEST(Programs, WithoutADisplayTheGameSaysSoAndEnds) {
    const engine::TemporaryFolder device;
    const pid_t game =
        startGame({"SDL_AUDIODRIVER=dummy", "GAME_DATA=" + device.path}, device.path, device.path + "log");
    int status = 0;
    const auto deadline = std::chrono::steady_clock::now() + patience;
    while (waitpid(game, &status, WNOHANG) != game) {
        if (std::chrono::steady_clock::now() > deadline) kill(game, SIGKILL);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 1) << status;
    std::ifstream log(device.path + "log");  // a display's library may add a line before
    bool saysSo = false;
    for (std::string line; std::getline(log, line);) saysSo |= line == "There is no display to open the game on.";
    EXPECT_TRUE(saysSo);
}

// The files of a clone that a server is installed from.
struct Clone {
    Clone() {
        for (const std::string part : {"res/data", "res/lang", "res/project.manifest", "server/activity"}) {
            std::filesystem::create_directories(std::filesystem::path(folder.path + part).parent_path());
            std::filesystem::copy(PROJECT_ROOT "/" + part, folder.path + part,
                                  std::filesystem::copy_options::recursive);
        }
    }
    std::string read(const std::string& file) const { return readFile(folder.path + file).value_or(""); }
    void write(const std::string& file, const std::string& text) const { std::ofstream(folder.path + file) << text; }
    // Runs a command in the clone's folder. Returns whether it succeeds. The file "said" gets its error output.
    bool run(const std::string& command) const {
        return std::system(("cd " + folder.path + " && " + command + " >/dev/null 2>said").c_str()) == 0;
    }

    engine::TemporaryFolder folder;
};

TEST(Installing, IsRefusedByNameAndLineForWhatTheServerCannotRead) {
    const Clone clone;
    const std::string check = "\"" GAME_SERVER "\" --check";
    const struct {
        std::string file, from, to, said;
    } mistakes[] = {
        {"res/data/st_shop.json", "[\n", "[\n<<<<<<< Updated upstream\n", "res/data/st_shop.json:2: git"},
        {"res/data/st_shop.json", "},", "}", "res/data/st_shop.json:3:"},
        {"res/data/st_shop.json", "\"price\"", "\"prize\"", "st_shop.json:2, column prize"},
        {"res/lang/Japan.po", "\n\n", "\n>>>>>>> Stashed changes\n", "res/lang/Japan.po:3: git"},
        {"res/project.manifest", "{", "", "res/project.manifest:1:"},
        {"server/activity/exchange.json", "{\n", "{\n<<<<<<< HEAD\n", "server/activity/exchange.json:2: git"},
        {"server/activity/exchange.json", "\"number\": 11", "\"number\": 111", "exchange.json is not read"},
    };
    EXPECT_TRUE(clone.run(check)) << clone.read("said");
    for (const auto& [file, from, to, said] : mistakes) {
        const std::string sound = clone.read(file);
        std::string broken = sound;
        ASSERT_NE(broken.find(from), broken.npos) << said;
        clone.write(file, broken.replace(broken.find(from), from.size(), to));
        EXPECT_FALSE(clone.run(check)) << said;
        EXPECT_THAT(clone.read("said"), testing::HasSubstr(said));
        clone.write(file, sound);
    }
}

TEST(Installing, LeavesTheOldServerWhereTheNewOneCannotStart) {
    const Clone clone;
    // Runs the build's own install script, with the project's paths replaced by the clone's.
    std::string script = readFile(std::filesystem::path(GAME_SERVER).parent_path() / "cmake_install.cmake").value();
    for (const std::string part : {"res/", "server/"}) {
        const std::string quoted = "\"" PROJECT_ROOT "/" + part;
        for (std::size_t at; (at = script.find(quoted)) != script.npos;)
            script.replace(at, quoted.size(), "\"" + clone.folder.path + part);
    }
    clone.write("install.cmake", script);
    const std::string install = "cmake -DCMAKE_INSTALL_PREFIX=$PWD -P install.cmake";
    const std::string table = "res/data/st_shop.json", old = clone.read(table);

    ASSERT_TRUE(clone.run(install)) << clone.read("said");
    clone.write("game-server/players", "of who has started it by hand");
    clone.write(table, "<<<<<<< Updated upstream\n" + old);
    EXPECT_FALSE(clone.run(install));
    EXPECT_TRUE(clone.read("game-server/" + table) == old);
    EXPECT_TRUE(clone.run("game-server/game_server --root game-server --check"));

    clone.write(table, old + "\n");
    EXPECT_TRUE(clone.run("{ " + install + " & " + install + " && wait $!; }"))
        << "two at once: " << clone.read("said");
    EXPECT_TRUE(clone.read("game-server/" + table) == old + "\n");
    EXPECT_NE(clone.read("game-server/players"), "");
}

}  // namespace
