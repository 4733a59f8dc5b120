#include "engine/draw/Gl.h"

namespace engine {
namespace {

template <class Function>
struct Empty;
template <class Result, class... Arguments>
struct Empty<Result(GL_APIENTRY*)(Arguments...)> {
    static Result GL_APIENTRY call(Arguments...) { return Result(); }
};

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
}

void Gl::disconnect() {
#define ENGINE_GL_DISCONNECT(name) name = &Empty<decltype(&::gl##name)>::call;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_DISCONNECT)
#undef ENGINE_GL_DISCONNECT
    ++context;
    connected = false;
}

}  // namespace engine
