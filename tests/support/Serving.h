#pragma once

#include <httplib.h>

#include <string>
#include <thread>

// Runs a server as long as this object exists. Declare it after everything that the server's routes use.
struct Serving {
    explicit Serving(httplib::Server& server)
        : server(server),
          port(server.bind_to_any_port("127.0.0.1")),
          thread([&server] { server.listen_after_bind(); }) {}
    ~Serving() {
        while (!server.is_running()) std::this_thread::yield();  // only then can it be stopped
        server.stop();
        thread.join();
    }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port); }

    httplib::Server& server;
    int port;
    std::thread thread;
};
