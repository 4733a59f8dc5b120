#pragma once

#include <memory>
#include <vector>

#include "engine/animation/Model.h"
#include "engine/scene/Node.h"

namespace engine {

// A figure of bones and pictures that plays one movement at a time: what both kinds of animation share. Time runs on
// while it is hidden; only what is drawn is posed.
class Figure : public Node {
public:
    // Around the figure's first pose, however it stands now.
    Rect boundingBox() const override { return toParent().apply(shape.apply(model ? model->box : Rect{})); }

protected:
    Figure(std::shared_ptr<const Model> model, double scale);

    const Rig::Movement* movement(std::string_view name) const { return model ? model->movement(name) : nullptr; }
    // From its beginning.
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

    const Affine shape;  // the file's units to ours
    const Rig::Movement* current = nullptr;
    double now = 0;
    bool posed = false;

    std::vector<Pose> poses, before;  // before: where the movement before was left
    double blendTime = 0, blended = 0;
    std::vector<Affine> places;
    std::vector<float> alphas;
};

}  // namespace engine
