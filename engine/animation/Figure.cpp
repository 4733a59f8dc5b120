#include "engine/animation/Figure.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/Loop.h"

namespace engine {

Figure::Figure(std::shared_ptr<const Model> model, double scale)
    : model(std::move(model)), shape(Affine::scaling(scale, scale)) {}

void Figure::onEnter() { Loop::current()->startAnimating(*this); }

void Figure::begin(const Rig::Movement& next, double blend) {
    const bool blends = current && blend > 0;
    if (blends) {
        pose();  // the pose of the old movement, or on the way into it
        before = poses;
    }
    blendTime = blends ? blend : 0;
    blended = 0;
    current = &next;
    setTime(0);
}

void Figure::blendFor(double dt) {
    if (blendTime <= 0) return;
    blended += dt;
    if (blended >= blendTime) blendTime = 0;
    posed = false;
}

void Figure::pose() {
    if (posed || !model) return;
    posed = true;
    poses = model->rest;
    if (current) {
        for (const Track& track : current->tracks) {
            float& value = poses[std::size_t(track.bone)].values[track.channel];
            const float moved = track.at(now);
            switch (track.channel) {
                case Pose::scaleX:
                case Pose::scaleY:
                    value *= moved;
                    break;
                case Pose::alpha:
                    value = moved;
                    break;
                default:
                    value += moved;
            }
        }
    }
    if (blendTime > 0) {
        const double t = blended / blendTime;
        const float share = float(t * t * (3 - 2 * t));
        for (std::size_t i = 0; i < poses.size(); ++i) {
            for (int channel = 0; channel < Pose::alpha; ++channel) {
                float& value = poses[i].values[channel];
                value = before[i].values[channel] + (value - before[i].values[channel]) * share;
            }
        }
    }
    Model::place(*model->rig, poses, places, alphas);
}

void Figure::draw(Renderer& renderer, const Affine& world, double opacity) {
    if (!model) return;
    pose();
    const Affine own = world * shape;
    const auto mixed = [](Color a, Color b) {
        const auto both = [](int x, int y) { return std::uint8_t(x * y / 255); };
        return Color{both(a.r, b.r), both(a.g, b.g), both(a.b, b.b), both(a.a, b.a)};
    };
    const Color all = mixed(tint(), model->tint);
    SpriteStyle style;
    for (const Rig::Part& part : current ? *current->view : *model->movement(0)->view) {
        const float alpha = alphas[std::size_t(part.bone)];
        const Model::Piece& piece = model->pieces[std::size_t(part.picture)];
        if (alpha <= 0 || !piece.frame) continue;
        style.additive = part.light;
        renderer.sprite(piece.frame, own * places[std::size_t(part.bone)], piece.rect, mixed(part.tint, all),
                        opacity * alpha, style);
    }
}

}  // namespace engine
