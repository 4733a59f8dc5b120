#pragma once

#include <memory>
#include <vector>

#include "engine/animation/Model.h"
#include "engine/scene/Node.h"

namespace engine {

// A figure of bones and pictures that plays one movement at a time: the base of Armature and Skeleton. Time runs on
// while it is hidden, but its pose is computed only for drawing.
class Figure : public Node {
public:
    // The box around the figure's first pose, whatever its pose is now.
    Rect boundingBox() const override { return toParent().apply(shape.apply(model ? model->box : Rect{})); }

protected:
    Figure(std::shared_ptr<const Model> model, double scale);

    const Rig::Movement* movement(std::string_view name) const { return model ? model->movement(name) : nullptr; }
    // Plays a movement from its beginning. The present pose passes into the movement within `blend` seconds.
    void begin(const Rig::Movement& next, double blend);
    void setTime(double time) { now = time, posed = false; }
    const Rig::Movement* shown() const { return current; }
    double time() const { return now; }
    void blendFor(double dt);

    void onEnter() override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

    const std::shared_ptr<const Model> model;  // may be missing

private:
    void pose();

    const Affine shape;  // from the file's units to design units
    const Rig::Movement* current = nullptr;
    double now = 0;
    bool posed = false;

    std::vector<Pose> poses, before;  // `before`: the pose in which the last movement was left
    double blendTime = 0, blended = 0;
    std::vector<Affine> places;
    std::vector<float> alphas;
};

}  // namespace engine
