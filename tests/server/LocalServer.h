#pragma once

#include <sys/types.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

// Sets the edition for the servers that are started, or asked, while this object exists.
struct ServedEdition {
    explicit ServedEdition(const char* name) { setenv("QV_COUNTRY", name, 1); }
    ~ServedEdition() { unsetenv("QV_COUNTRY"); }
};

// The game server in its own process, on free ports. Its players are deleted with this object.
class LocalServer {
public:
    // `options` are passed to the program, besides those for its ports and folders.
    explicit LocalServer(std::vector<std::string> options = {});
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    void start();
    void kill();  // without warning
    // Asks it to end. Returns the program's exit code: 0 if all went well, and no memory has leaked.
    int stop();
    // Pauses the process, or lets it go on. What is sent to it meanwhile waits.
    void hold(bool held);

    int port = 0;
    int http_port = 0;
    const std::filesystem::path data;

private:
    std::vector<std::string> options;
    pid_t process = 0;
};
