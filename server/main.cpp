// The local game server.
#include <google/protobuf/stubs/logging.h>
#include <sys/stat.h>

#include <charconv>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <fstream>
#include <iostream>
#include <memory>
#include <string_view>

#include "engine/text/Readable.h"
#include "rules/Edition.h"
#include "server/activity_calendar.h"
#include "server/files.h"
#include "server/server.h"
#include "server/tables.h"

namespace {

constexpr const char* usage = R"(game_server [options]
  --data DIR          where the players are kept (data)
  --root DIR          the project's folder, with the static tables (.)
  --update DIR        hot-update files to serve (update, below that of the players)
  --port N            port of the game (that of the last start, if it is free)
  --http-port N       port of the HTTP services (the same)
  --public HOST:PORT  where players elsewhere reach the game: TLS has to answer there, and lead to its port
  --pace N            let guests come N times as often
  --clock-offset S    seconds to add to the server's clock
  --parent PID        end together with this process
  --check             only look whether all files in the project's folder can be read, and end
  --print-port        print "PORT HTTP-PORT" on the standard output as soon as both are open
)";

int number(std::string_view option, std::string_view text, int smallest, int largest) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || value < smallest || value > largest) {
        throw std::runtime_error(std::string(option) + ": " + std::string(text) + " is no number for it");
    }
    return value;
}

// Uses the ports of the last start if they are free: other players know the address, and a client that has lost the
// server looks for it there.
std::unique_ptr<Server> open(const Server::Settings& settings) {
    const auto notes = settings.data / "ports";
    Server::Settings before = settings;
    std::unique_ptr<Server> server;
    if (settings.port == 0 && settings.http_port == 0 && std::ifstream(notes) >> before.port >> before.http_port) try {
            server = std::make_unique<Server>(before);
        } catch (const std::exception&) {  // the ports are taken, or the next try reports what is wrong
        }
    if (!server) server = std::make_unique<Server>(settings);
    // The file isn't written again while the ports stay the same, as a full disk would leave it empty.
    if (!exists(notes) || server->port() != before.port || server->httpPort() != before.http_port)
        std::ofstream(notes) << server->port() << ' ' << server->httpPort() << '\n';
    return server;
}

// Throws if a file of the project would keep the server from starting, or would be ignored by it. The error names the
// place.
void requireReadable(const std::filesystem::path& root) {
    for (const char* part : {"res", "server/activity"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / part)) {
            if (entry.is_regular_file())
                engine::requireReadable(entry.path().lexically_relative(root), readFile(entry.path()).value_or(""));
        }
    }
    const Tables tables(root / "res" / "data");
    const ActivityCalendar activities(root, 0);
    if (!activities.faults.empty()) throw std::runtime_error(activities.faults.front());
}

}  // namespace

int main(int count, char** arguments) try {
    constexpr int most = std::numeric_limits<int>::max();
    Server::Settings settings;
    bool print_port = false, only_check = false;
    for (int i = 1; i < count; ++i) {
        const std::string_view option = arguments[i];
        if (option == "--print-port" || option == "--check") {
            (option == "--check" ? only_check : print_port) = true;
            continue;
        }
        if (i + 1 == count) {
            std::cerr << usage;
            return 2;
        }
        const std::string_view value = arguments[++i];
        if (option == "--data")
            settings.data = value;
        else if (option == "--root")
            settings.root = value;
        else if (option == "--update")
            settings.update = value;
        else if (option == "--port")
            settings.port = number(option, value, 0, 65535);
        else if (option == "--http-port")
            settings.http_port = number(option, value, 0, 65535);
        else if (option == "--public") {
            const auto colon = value.rfind(':');
            if (colon == value.npos || colon == 0) throw std::runtime_error("--public takes HOST:PORT");
            settings.public_host = value.substr(0, colon);
            settings.public_port = number(option, value.substr(colon + 1), 1, 65535);
        } else if (option == "--pace")
            settings.pace = number(option, value, 1, 1000);
        else if (option == "--clock-offset")
            settings.clock_offset = number(option, value, -most, most);
        else if (option == "--parent")
            settings.parent = number(option, value, 1, most);
        else {
            std::cerr << usage;
            return 2;
        }
    }
    if (const char* edition = std::getenv("QV_COUNTRY"); edition && *edition && !editionNamed(edition))
        std::cerr << "QV_COUNTRY: there is no edition " << edition << ", only " << namesOfEditions()
                  << "; serving Korea\n";
    if (only_check) {
        requireReadable(settings.root);
        return 0;
    }
    if (settings.update.empty()) settings.update = settings.data / "update";
    google::protobuf::SetLogHandler(nullptr);  // the server itself reports what is wrong with a message
    umask(077);                                // accounts are nobody else's business
    std::signal(SIGPIPE, SIG_IGN);             // the program that reads its output may end first
    const auto server = open(settings);
    if (print_port) std::cout << server->port() << ' ' << server->httpPort() << std::endl;
    server->run();
} catch (const std::exception& error) {
    std::cerr << "game_server: " << error.what() << std::endl;
    return 1;
}
