// The two programs as ./play starts them, but off screen.
#include <fcntl.h>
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

namespace {

// From a folder of its own and through a link: it finds its files by where the program itself lies.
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

// The launch scene has been drawn, has looked for updates, and has kept the list of servers that it then shows.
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
                                  "QV_COUNTRY=Japan"},  // the edition that needs no tap before it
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

}  // namespace
