#include "Painted.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "engine/draw/Gl.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr std::size_t cornerSize = 24;  // bytes per vertex; its position comes first

Painted painted;
std::vector<Vec2> corners;
std::vector<std::uint16_t> order;

void GL_APIENTRY keepData(GLenum target, GLsizeiptr size, const void* data, GLenum) {
    const auto bytes = static_cast<std::size_t>(size);
    if (target != GL_ARRAY_BUFFER) {
        const auto* all = static_cast<const std::uint16_t*>(data);
        return order.assign(all, all + bytes / sizeof(std::uint16_t));
    }
    corners.clear();
    for (std::size_t at = 0; at < bytes; at += cornerSize) {
        const auto* place = reinterpret_cast<const float*>(static_cast<const char*>(data) + at);
        corners.push_back({place[0], place[1]});
    }
}

double areaOnScreen(std::vector<Vec2> shape) {
    const Size screen = Loop::current()->screenSize();
    const std::function<double(Vec2)> inside[] = {[](Vec2 p) { return p.x; }, [](Vec2 p) { return p.y; },
                                                  [&](Vec2 p) { return screen.width - p.x; },
                                                  [&](Vec2 p) { return screen.height - p.y; }};
    for (const auto& depth : inside) {
        std::vector<Vec2> cut;
        for (std::size_t i = 0; i < shape.size(); ++i) {
            const Vec2 from = shape[i], to = shape[(i + 1) % shape.size()];
            const double a = depth(from), b = depth(to);
            if (a >= 0) cut.push_back(from);
            if ((a >= 0) != (b >= 0)) cut.push_back(from + (to - from) * (a / (a - b)));
        }
        shape = std::move(cut);
    }
    double twice = 0;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const Vec2 from = shape[i], to = shape[(i + 1) % shape.size()];
        twice += from.x * to.y - to.x * from.y;
    }
    return std::abs(twice) / 2 / (screen.width * screen.height);
}

void GL_APIENTRY count(GLenum, GLsizei number, GLenum, const void*) {
    for (GLsizei i = 0; i < number; i += 3) {
        const std::uint16_t* triangle = &order[static_cast<std::size_t>(i)];
        painted.screens += areaOnScreen({corners[triangle[0]], corners[triangle[1]], corners[triangle[2]]});
    }
    painted.triangles += number / 3;
}

}  // namespace

Painted paintedBy(const std::function<void()>& frame) {
    const Gl usual = gl;
    gl.BufferData = keepData;
    gl.DrawElements = count;
    painted = {};
    frame();
    gl = usual;
    return painted;
}
