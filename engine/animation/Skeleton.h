#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "engine/animation/Figure.h"

namespace engine {

// A figure whose animations wait in a queue: portraits, and guides that act out a little scene.
class Skeleton : public Figure {
public:
    // Returns null for a missing or broken file, which is logged.
    static Ref<Skeleton> load(const std::string& file, const std::string& atlas, double scale = 1);

    Skeleton(std::string file, std::shared_ptr<const Model> model, double scale);

    bool hasAnimation(std::string_view name) const { return movement(name); }
    // These log and skip unknown names.
    void set(std::string_view name, bool loop = false);    // at once, and empties the queue
    void queue(std::string_view name, bool loop = false);  // after the current pass, even that of a loop
    void clear();                                          // the pose stays
    // Sets how long the first animation takes to pass into the second.
    void mix(std::string_view from, std::string_view to, double seconds);
    // The animation that plays, or that has played last; empty after clear().
    const std::string& currentAnimation() const;

    // Called when an animation that plays once has come to its end, but not when it was cut off.
    using Report = std::function<void(const std::string& animation)>;
    void whenEnded(Report report) { this->report = std::move(report); }

    void animate(double dt) override;

private:
    struct Wish {
        const Rig::Movement* animation;
        bool loop;
    };
    const Rig::Movement* find(std::string_view name) const;
    void start(Wish wish);

    const std::string file;
    std::deque<Wish> waiting;
    const Rig::Movement* playing = nullptr;
    bool looping = false, ended = true, fresh = false;
    int starts = 0;
    std::map<std::pair<const Rig::Movement*, const Rig::Movement*>, double> mixes;
    Report report;
};

}  // namespace engine
