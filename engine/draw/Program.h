#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/draw/Gl.h"

namespace engine {

class Program {
public:
    // What the sprite's own program can do as well, without a draw call of its own.
    enum class Kind { Custom, Plain, Grey };

    explicit Program(Kind kind) : kind(kind), context(gl.context) {}
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    // Nothing, and log lines that name the fault, when the texts do not compile.
    static std::shared_ptr<Program> compile(const std::string& name, const std::string& vertex,
                                            const std::string& fragment);
    GLint uniform(const std::string& name) const;

    // Those that a lost context took along are compiled again.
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
