#pragma once

#include <sys/types.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

// What a server serves that is started, or asked, meanwhile.
struct ServedEdition {
    explicit ServedEdition(const char* name) { setenv("QV_COUNTRY", name, 1); }
    ~ServedEdition() { unsetenv("QV_COUNTRY"); }
};

// The game server as a program of its own, on free ports, with players that go away with it.
class LocalServer {
public:
    // With options of the program besides those for its ports and folders.
    explicit LocalServer(std::vector<std::string> options = {});
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    void start();
    void kill();  // without warning
    // Asks it to end. The result is what the program returns: 0 if all went well, leaks included.
    int stop();
    // While it is held, what is sent to it waits on the way.
    void hold(bool held);

    int port = 0;
    int http_port = 0;
    const std::filesystem::path data;

private:
    std::vector<std::string> options;
    pid_t process = 0;
};
