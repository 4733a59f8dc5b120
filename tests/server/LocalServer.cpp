#include "server/LocalServer.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>

namespace {

std::filesystem::path newFolder() {
    std::string name = std::filesystem::temp_directory_path() / "players-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
    return name;
}

}  // namespace

LocalServer::LocalServer(std::vector<std::string> options) : data(newFolder()), options(std::move(options)) { start(); }

LocalServer::~LocalServer() {
    if (process) kill();
    std::filesystem::remove_all(data);
}

void LocalServer::start() {
    int ready[2];
    if (pipe(ready) != 0) throw std::runtime_error("no pipe");
    std::vector<std::string> words{GAME_SERVER,  "--data",       data,       "--root",
                                   PROJECT_ROOT, "--print-port", "--parent", std::to_string(getpid())};
    words.insert(words.end(), options.begin(), options.end());
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    process = fork();
    if (process == 0) {
        dup2(ready[1], STDOUT_FILENO);
        close(ready[0]);
        close(ready[1]);
        execv(GAME_SERVER, arguments.data());
        _exit(127);
    }
    close(ready[1]);
    FILE* ports = fdopen(ready[0], "r");
    const int read = std::fscanf(ports, "%d %d", &port, &http_port);
    std::fclose(ports);
    if (read != 2) throw std::runtime_error("the game server did not start");
}

void LocalServer::kill() {
    ::kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    process = 0;
}

void LocalServer::hold(bool held) { ::kill(process, held ? SIGSTOP : SIGCONT); }

int LocalServer::stop() {
    int status = 0;
    ::kill(process, SIGTERM);
    waitpid(process, &status, 0);
    process = 0;
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
