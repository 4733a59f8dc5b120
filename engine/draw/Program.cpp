#include "engine/draw/Program.h"

#include "engine/Log.h"

namespace engine {
namespace {

// Texture coordinates of large pages need more than the ten bits of medium precision.
constexpr const char* precision =
    "#ifdef GL_FRAGMENT_PRECISION_HIGH\nprecision highp float;\n#else\nprecision mediump float;\n#endif\n#line 1\n";

GLuint compiled(const std::string& name, GLenum type, const std::string& text) {
    const GLuint shader = gl.CreateShader(type);
    const char* parts[] = {type == GL_FRAGMENT_SHADER ? precision : "", text.c_str()};
    gl.ShaderSource(shader, 2, parts, nullptr);
    gl.CompileShader(shader);
    GLint good = GL_TRUE;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char reason[512] = "";
    gl.GetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    log("{} shader of program {} is faulty: {}", type == GL_VERTEX_SHADER ? "Vertex" : "Fragment", name, reason);
    gl.DeleteShader(shader);
    return 0;
}

}  // namespace

Program::~Program() {
    if (id && context == gl.context) gl.DeleteProgram(id);
}

std::shared_ptr<Program> Program::compile(const std::string& name, const std::string& vertex,
                                          const std::string& fragment) {
    auto program = std::make_shared<Program>(Kind::Custom);
    program->texts = {name, vertex, fragment};
    return program->build() ? program : nullptr;
}

void Program::use() const {
    if (context != gl.context) build();
    gl.UseProgram(id);
}

bool Program::build() const {
    const auto& [name, vertex, fragment] = texts;
    places.clear();
    context = gl.context;
    id = gl.CreateProgram();
    if (id == 0) return true;  // no context: nothing is drawn anyway
    const GLuint shaders[] = {compiled(name, GL_VERTEX_SHADER, vertex), compiled(name, GL_FRAGMENT_SHADER, fragment)};
    for (const GLuint shader : shaders)
        if (shader) gl.AttachShader(id, shader);
    gl.BindAttribLocation(id, Position, "position");
    gl.BindAttribLocation(id, TexCoord, "texCoord");
    gl.BindAttribLocation(id, Tint, "color");
    gl.BindAttribLocation(id, Choice, "choice");
    if (shaders[0] && shaders[1]) gl.LinkProgram(id);
    for (const GLuint shader : shaders)
        if (shader) gl.DeleteShader(shader);
    if (!shaders[0] || !shaders[1]) return false;

    GLint good = GL_TRUE;
    gl.GetProgramiv(id, GL_LINK_STATUS, &good);
    if (good) return true;
    char reason[512] = "";
    gl.GetProgramInfoLog(id, sizeof reason, nullptr, reason);
    log("Program {} does not link: {}", name, reason);
    return false;
}

GLint Program::uniform(const std::string& name) const {
    const auto [place, isNew] = places.try_emplace(name, -1);
    if (isNew) place->second = gl.GetUniformLocation(id, name.c_str());
    return place->second;
}

}  // namespace engine
