#pragma once

#include <random>
#include <string>
#include <vector>

#include "engine/draw/Texture.h"
#include "engine/scene/Node.h"

namespace engine {

// Snow, sparks, stars: small lights that brighten what lies behind them, and are scaled and moved with their node.
//
// The description file is a property list. Most of its numbers (not rate, duration and gravity) may have a second one,
// `<key>Spread`: the most by which a single particle differs.
//     picture               a path; without one a soft dot
//     rate, duration        particles a second, and for how long; without a duration for ever
//     life                  seconds; a particle fades in and out within them
//     x, y                  where it begins
//     angle, speed          degrees clockwise from straight up, units a second
//     gravityX, gravityY    units a second, each second
//     size, endSize         units across, at the beginning and the end
//     spin                  degrees a second
//     color                 "#rrggbb"
class Particles : public Node {
public:
    // A missing or broken file is logged, and gives an emitter without particles.
    explicit Particles(const std::string& file);

    std::size_t count() const { return alive.size(); }
    void animate(double dt) override;

protected:
    void onEnter() override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    struct Range {
        double middle = 0, spread = 0;
    };
    struct Particle {
        Vec2 start, velocity;
        double size, endSize, spin, life, age;
    };
    void emit(double age);

    Frame picture;
    Color color;
    double rate = 0, secondsLeft = 0, owed = 0;
    Vec2 gravity;
    Range life, x, y, angle, speed, startSize, endSize, spin;
    std::vector<Particle> alive;
    std::minstd_rand chance;  // its own, so that mere decoration takes no random numbers from the game
};

}  // namespace engine
