#include "engine/draw/Canvas.h"

namespace engine {

Canvas::Canvas(std::shared_ptr<TexturePage> texture) : page(std::move(texture)) {
    gl.GenFramebuffers(1, &framebuffer);
    enter();
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page->texture, 0);
    leave();
}

Canvas::~Canvas() {
    if (page->context == gl.context) gl.DeleteFramebuffers(1, &framebuffer);
}

void Canvas::enter() {
    gl.GetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void Canvas::leave() const { gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(before)); }

}  // namespace engine
