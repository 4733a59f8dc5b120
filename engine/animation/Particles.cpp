#include "engine/animation/Particles.h"

#include <limits>

#include "engine/Log.h"
#include "engine/animation/Rig.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {
namespace {

constexpr double mostParticles = 2000;
constexpr double fading = 0.2;  // of a life, at each end

Frame softDot() {
    constexpr int side = 32;
    Picture dot{side, side, {}};
    for (int i = 0; i < side * side; ++i) {
        const double far = Vec2{i % side + 0.5 - side / 2, i / side + 0.5 - side / 2}.length() / (side / 2);
        dot.pixels.insert(dot.pixels.end(), {255, 255, 255, std::uint8_t(255 * easeInOut(std::max(0.0, 1 - far)))});
    }
    return graphics().textures.frame(dot);
}

}  // namespace

Particles::Particles(const std::string& file) {
    const Value description = fromPropertyList(files.read(file)).value_or(Value());
    if (!description.isMap()) {
        log("error in particles: {} is missing or broken", file);
        return;
    }
    const auto range = [&](const std::string& key) {
        return Range{description[key].number(), description[key + "Spread"].number()};
    };
    life = range("life"), x = range("x"), y = range("y"), angle = range("angle"), speed = range("speed");
    startSize = range("size"), spin = range("spin");
    endSize = description["endSize"].isAbsent() ? Range{-1} : range("endSize");
    gravity = {description["gravityX"].number(), description["gravityY"].number()};
    secondsLeft = description["duration"].number(std::numeric_limits<double>::infinity());
    const double longest = std::max(life.middle + std::abs(life.spread), 1.0);
    rate = std::clamp(description["rate"].number(), 0.0, mostParticles / longest);
    alive.reserve(std::size_t(rate * longest) + 1);
    guarded("particles", [&] { color = Rig::color(description["color"].text("#ffffff")); });
    const std::string path = description["picture"].text();
    picture = path.empty() ? softDot() : graphics().textures.frame(path);
}

void Particles::onEnter() { Loop::current()->startAnimating(*this); }

void Particles::animate(double dt) {
    for (Particle& particle : alive) particle.age += dt;
    const double emitting = std::clamp(secondsLeft, 0.0, dt);
    secondsLeft -= emitting;
    // Each particle gets the age that it would have by now, so that a long frame doesn't emit a clump.
    for (owed += rate * emitting; owed >= 1;) emit(--owed / rate + dt - emitting);
    std::erase_if(alive, [](const Particle& particle) { return particle.age >= particle.life; });
}

void Particles::emit(double age) {
    const auto any = [this](Range range) {
        return range.middle + range.spread * std::uniform_real_distribution(-1.0, 1.0)(chance);
    };
    const double way = radians(any(angle)), size = any(startSize);
    alive.push_back({.start = {any(x), any(y)},
                     .velocity = Vec2{std::sin(way), std::cos(way)} * any(speed),
                     .size = size,
                     .endSize = endSize.middle < 0 ? size : any(endSize),
                     .spin = any(spin),
                     .life = any(life),
                     .age = age});
}

void Particles::draw(Renderer& renderer, const Affine& world, double opacity) {
    for (const Particle& particle : alive) {
        const double age = particle.age, share = age / particle.life;
        const Vec2 at = particle.start + particle.velocity * age + gravity * (age * age / 2);
        const double size = particle.size + (particle.endSize - particle.size) * share;
        const double cos = std::cos(radians(particle.spin * age)), sin = std::sin(radians(particle.spin * age));
        renderer.sprite(picture, world * Affine{cos, -sin, sin, cos, at.x, at.y}, {-size / 2, -size / 2, size, size},
                        color, opacity * std::min({1.0, share / fading, (1 - share) / fading}), {.additive = true});
    }
}

}  // namespace engine
