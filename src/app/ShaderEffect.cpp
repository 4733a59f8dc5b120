#include "app/ShaderEffect.h"

#include "engine/Log.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Program.h"

using namespace engine;

namespace ShaderEffect {

namespace {

constexpr const char* vertexSource = R"(
attribute vec4 position;
attribute vec2 texCoord;
attribute vec4 color;
uniform mat4 projection;
varying vec2 place;
void main() {
    gl_Position = projection * position;
    place = texCoord;
}
)";

constexpr const char* darkGraySource = R"(
precision mediump float;
uniform sampler2D picture;
varying vec2 place;
void main() {
    vec4 c = texture2D(picture, place);
    gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.3, 0.15, 0.11))), c.a);
}
)";

// Mixes nine samples along a line, the middle ones counting most. `sampleNum` is the distance between them, as a share
// of the radius.
constexpr const char* blurSource = R"(
precision mediump float;
uniform sampler2D picture;
uniform vec2 pix_size;
uniform float blurRadius;
uniform float sampleNum;
varying vec2 place;
void main() {
    vec2 way = blurRadius * sampleNum / pix_size;
    gl_FragColor = 0.05 * (texture2D(picture, place - 4.0 * way) + texture2D(picture, place + 4.0 * way)) +
                   0.09 * (texture2D(picture, place - 3.0 * way) + texture2D(picture, place + 3.0 * way)) +
                   0.12 * (texture2D(picture, place - 2.0 * way) + texture2D(picture, place + 2.0 * way)) +
                   0.15 * (texture2D(picture, place - way) + texture2D(picture, place + way)) +
                   0.16 * texture2D(picture, place);
}
)";

// Creates the two shader programs; the renderer keeps them by name.
void init(Renderer& renderer) {
    renderer.keep("pGrayProgram", std::make_shared<Program>(Program::Kind::Grey));
    renderer.keep("pRemoveGrayProgram", std::make_shared<Program>(Program::Kind::Plain));
}

}  // namespace

void addGrayNode(PictureWidget& node) {
    Renderer& renderer = graphics().renderer;
    if (!renderer.program("pGrayProgram")) init(renderer);
    node.setEffect(Effect{renderer.program("pGrayProgram"), {}});
}

void addDarkGrayNode(PictureWidget& node) {
    node.setEffect(Effect{graphics().renderer.program("pDarkGrayProgram", vertexSource, darkGraySource), {}});
}

void removeGrayNode(PictureWidget& node) { node.setEffect({}); }

void addGrayButton(Button* button) {
    if (!button) return logLine("param can't be nil");
    setGrayAndChild(button, true);
    addGrayNode(*button);
}

void removeGrayButton(Button* button) {
    if (!button) return logLine("param can't be nil");
    removeGrayNode(*button);
}

void setGrayAndChild(Node* node, bool onlyChildren) {
    if (!node) return;
    for (const auto& child : node->children()) {
        if (auto* picture = dynamic_cast<PictureWidget*>(child.get())) addGrayNode(*picture);
        if (!onlyChildren) setGrayAndChild(child.get());
    }
}

void AddBlur(PictureWidget& node, double width, double height) {
    Effect blur{graphics().renderer.program("pBlurProgram", vertexSource, blurSource), {}};
    blur.uniforms["pix_size"] = {static_cast<float>(width), static_cast<float>(height)};
    blur.uniforms["blurRadius"] = {20.0f};
    blur.uniforms["sampleNum"] = {0.1f};
    node.setEffect(std::move(blur));
}

}  // namespace ShaderEffect
