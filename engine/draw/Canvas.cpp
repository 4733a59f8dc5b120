#include "engine/draw/Canvas.h"

namespace engine {
namespace {

// Most phones have stencils only together with depth; the others know the plain kind.
GLuint attachStencil(int width, int height) {
    constexpr GLenum depthAndStencil = 0x88F0;
    GLuint stencil = 0;
    gl.GenRenderbuffers(1, &stencil);
    gl.BindRenderbuffer(GL_RENDERBUFFER, stencil);
    gl.RenderbufferStorage(GL_RENDERBUFFER, depthAndStencil, width, height);
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, stencil);
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
        gl.RenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
    }
    return stencil;
}

}  // namespace

Canvas::Canvas(std::shared_ptr<TexturePage> texture, bool withStencil) : page(std::move(texture)) {
    gl.GenFramebuffers(1, &framebuffer);
    enter();
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page->texture, 0);
    if (withStencil) stencil = attachStencil(page->width, page->height);
    leave();
}

Canvas::~Canvas() {
    if (page->context != gl.context) return;
    gl.DeleteFramebuffers(1, &framebuffer);
    if (stencil) gl.DeleteRenderbuffers(1, &stencil);
}

void Canvas::enter() {
    gl.GetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void Canvas::leave() const { gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(before)); }

}  // namespace engine
