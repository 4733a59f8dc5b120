#include <cstdlib>
#if __has_include(<execinfo.h>)
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#endif

#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"
#include "engine/net/Http.h"

using namespace engine;

namespace {

// Returns the file's path within the sources: reports don't tell where the game was built.
std::string_view sourceFile(const SourcePlace& where) {
    const std::string_view file = where.file;
    const std::size_t root = file.rfind("src/");
    return root == file.npos ? file.substr(file.rfind('/') + 1) : file.substr(root);
}

}  // namespace

std::string QVutilModule::printCallStack(int first, int last) const {
    std::string stack = "\n";
#if __has_include(<execinfo.h>)
    std::vector<void*> frames(static_cast<std::size_t>(std::max(last, 0)));
    const int depth = backtrace(frames.data(), last);
    for (int level = std::max(first, 1); level <= depth; ++level) {
        // The program and the offset in it, from which debugging tools find the line.
        const auto* place = static_cast<const char*>(frames[static_cast<std::size_t>(level - 1)]) - 1;
        Dl_info about{};
        dladdr(place, &about);
        const std::string_view program = about.dli_fname ? about.dli_fname : "";
        const std::string name = about.dli_sname ? about.dli_sname : "";
        char* plain = abi::__cxa_demangle(name.c_str(), nullptr, nullptr, nullptr);
        stack += formatted("[string \"{}\"]:{}: function: {}\n", program.substr(program.rfind('/') + 1),
                           place - static_cast<const char*>(about.dli_fbase), plain ? plain : name);
        std::free(plain);
    }
#endif
    logLine(stack);
    return stack;
}

void QVutilModule::send_log(std::string_view message, LogType type, SourcePlace where) const {
    if (type == LogType::MissingResource && platform.global("DEBUG").integer() >= 2) {
        log("a resource is missing, which stops development builds: {}", message);
        std::abort();
    }
    log("{}", message);
    if (platform.global("REMOTE_LOG").integer(1) == 0) return;

    const bool battle = type == LogType::Battle;
    const std::string form =
        queryText({{"server_id", std::to_string(RoleData ? RoleData->server_id : 0)},
                   {"player_id", std::to_string(RoleData ? RoleData->player_info.player_id : 0)},
                   {"platform", std::to_string(platform.global("info")["platform"].integer())},
                   {"code_file", battle ? "a.txt" : std::string(sourceFile(where))},
                   {"code_line", std::to_string(where.line)},
                   {"log", battle ? std::string(message) : formatted("{}\n{}", where.function, message)},
                   {"type", std::to_string(static_cast<int>(type))}});
    if (const std::string server = platform.global("origin_info")["log_server"].text(); !server.empty()) {
        http.post(server, form, [](const HttpReply& reply) {
            log("Http Status Code:{}", reply.statusText);
            log("{}", reply.body);
        });
    }
    if (SDKCenter) SDKCenter->setEventInfo({{"errcode", std::string(message)}}, 107);
}
