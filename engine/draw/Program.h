#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/draw/Gl.h"

namespace engine {

class Program {
public:
    // Plain and Grey have no shaders of their own: the renderer's do the same, without a separate draw call.
    enum class Kind { Custom, Plain, Grey };

    explicit Program(Kind kind) : kind(kind), context(gl.context) {}
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    // Compiles and links both shaders. If that fails, returns null and logs the reason.
    static std::shared_ptr<Program> compile(const std::string& name, const std::string& vertex,
                                            const std::string& fragment);
    GLint uniform(const std::string& name) const;

    // Makes this the current program. Compiles it again if its context has been lost.
    void use() const;

    const Kind kind;

private:
    struct Texts {
        std::string name, vertex, fragment;
    };
    bool build() const;

    Texts texts;
    mutable int context;
    mutable GLuint id = 0;
    mutable std::unordered_map<std::string, GLint> places;
};

// Attribute slots, the same in every program.
enum Attribute : GLuint { Position, TexCoord, Tint, Choice };

}  // namespace engine
