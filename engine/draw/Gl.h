#pragma once

#include <GLES2/gl2.h>

#include <cstdint>

// The OpenGL ES 2 functions the engine draws with, as a table. While no window with a context is open, every entry is
// an empty function, so that the whole engine runs without a display: for tests, and for measuring how much of a
// frame's time is the engine's own.
namespace engine {

// clang-format off
#define ENGINE_GL_FUNCTIONS(F)                                                                                        \
    F(ActiveTexture) F(AttachShader) F(BindAttribLocation) F(BindBuffer) F(BindFramebuffer) F(BindTexture)            \
    F(BlendFunc) F(BufferData) F(Clear) F(ClearColor) F(CompileShader) F(CreateProgram) F(CreateShader)               \
    F(DeleteBuffers) F(DeleteFramebuffers) F(DeleteProgram) F(DeleteShader) F(DeleteTextures) F(Disable)              \
    F(DrawElements) F(Enable) F(EnableVertexAttribArray) F(FramebufferTexture2D) F(GenBuffers) F(GenFramebuffers)     \
    F(GenTextures) F(GetIntegerv) F(GetProgramInfoLog) F(GetProgramiv) F(GetShaderInfoLog) F(GetShaderiv)             \
    F(GetUniformLocation) F(LinkProgram) F(PixelStorei) F(ReadPixels) F(Scissor) F(ShaderSource) F(TexImage2D)        \
    F(TexParameteri) F(TexSubImage2D) F(Uniform1f) F(Uniform1i) F(Uniform2f) F(Uniform3f) F(Uniform4f)                \
    F(UniformMatrix4fv) F(UseProgram) F(VertexAttribPointer) F(Viewport)
// clang-format on

struct Gl {
#define ENGINE_GL_MEMBER(name) decltype(&::gl##name) name;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_MEMBER)
#undef ENGINE_GL_MEMBER

    // A new number for every context. In another context, the id of a texture or buffer means something else, or
    // nothing.
    int context = 0;
    std::uint64_t revisions = 0;  // the last number that a texture page got by revise()
    bool connected = false;
    bool software = false;  // no graphics card: the processor paints each pixel

    void connect();     // to the context that has just been made
    void disconnect();  // back to empty functions
};
extern Gl gl;

}  // namespace engine
