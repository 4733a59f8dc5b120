#include "engine/animation/Skeleton.h"

#include "engine/Log.h"

namespace engine {

constexpr double longestFirstFrame = 1.0 / 30;  // so that the time spent building the screen doesn't skip the beginning

Ref<Skeleton> Skeleton::load(const std::string& file, const std::string& atlas, double scale) {
    auto model = models.load(file, atlas);
    if (!model) return nullptr;
    return make<Skeleton>(file, std::move(model), scale);
}

Skeleton::Skeleton(std::string file, std::shared_ptr<const Model> model, double scale)
    : Figure(std::move(model), scale), file(std::move(file)) {}

const Rig::Movement* Skeleton::find(std::string_view name) const {
    const Rig::Movement* found = movement(name);
    if (!found && model) log("{} has no animation {}", file, name);
    return found;
}

void Skeleton::set(std::string_view name, bool loop) {
    const Rig::Movement* found = find(name);
    if (!found) return;
    waiting.clear();
    start({found, loop});
}

void Skeleton::queue(std::string_view name, bool loop) {
    const Rig::Movement* found = find(name);
    if (!found) return;
    if (ended)
        start({found, loop});
    else
        waiting.push_back({found, loop});
}

void Skeleton::clear() {
    waiting.clear();
    playing = nullptr;
    ended = true;
    ++starts;
}

void Skeleton::mix(std::string_view from, std::string_view to, double seconds) {
    const Rig::Movement *first = find(from), *second = find(to);
    if (first && second) mixes[{first, second}] = seconds;
}

const std::string& Skeleton::currentAnimation() const {
    static const std::string none;
    return playing ? playing->name : none;
}

void Skeleton::start(Wish wish) {
    const auto mixed = mixes.find({shown(), wish.animation});
    ++starts;
    playing = wish.animation;
    looping = wish.loop;
    ended = false;
    fresh = true;
    begin(*wish.animation, mixed == mixes.end() ? model->rig->blend : mixed->second);
}

void Skeleton::animate(double dt) {
    if (fresh) dt = std::min(dt, longestFirstFrame);
    fresh = false;
    blendFor(dt);
    if (ended) return;
    double now = time() + dt;
    const Ref<Node> held(this);
    while (!ended && now >= playing->duration) {
        const double over = now - playing->duration;
        const std::string* done = looping ? nullptr : &playing->name;
        if (!waiting.empty()) {
            const Wish next = waiting.front();
            waiting.pop_front();
            start(next);
            fresh = false;
        } else if (!looping) {
            ended = true;
        }
        now = ended ? playing->duration : over;
        setTime(now);
        if (!done) continue;
        const int started = starts;
        if (const Report told = report) told(*done);
        if (starts != started || !isRunning()) return;
    }
    if (!ended) setTime(now);
}

}  // namespace engine
