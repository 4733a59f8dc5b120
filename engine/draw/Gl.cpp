#include "engine/draw/Gl.h"

#include <algorithm>
#include <string_view>

namespace engine {
namespace {

template <class Function>
struct Empty;
template <class Result, class... Arguments>
struct Empty<Result(GL_APIENTRY*)(Arguments...)> {
    static Result GL_APIENTRY call(Arguments...) { return Result(); }
};

bool isSoftware() {
    const auto* told = reinterpret_cast<const char*>(::glGetString(GL_RENDERER));
    const std::string_view name = told ? told : "";
    constexpr std::string_view signs[] = {"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"};
    return std::ranges::any_of(signs, [&](std::string_view sign) { return name.find(sign) != name.npos; });
}

Gl emptyTable() {
    Gl table;
    table.disconnect();
    return table;
}

}  // namespace

Gl gl = emptyTable();

void Gl::connect() {
#define ENGINE_GL_CONNECT(name) name = &::gl##name;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_CONNECT)
#undef ENGINE_GL_CONNECT
    ++context;
    connected = true;
    software = isSoftware();
}

void Gl::disconnect() {
#define ENGINE_GL_DISCONNECT(name) name = &Empty<decltype(&::gl##name)>::call;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_DISCONNECT)
#undef ENGINE_GL_DISCONNECT
    ++context;
    connected = software = false;
}

}  // namespace engine
