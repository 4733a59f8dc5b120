#include "engine/animation/Armature.h"

#include "engine/Log.h"

namespace engine {
namespace {

constexpr double longestFirstFrame = 1.0 / 30;  // so that the time spent building the screen doesn't skip the beginning

std::string nameOf(const std::string& file) {
    const std::string last = file.substr(file.rfind('/') + 1);
    return last.substr(0, last.rfind('.'));
}

}  // namespace

Armature::Armature(std::string name, std::shared_ptr<const Model> model)
    : Figure(std::move(model), 1), ownName(std::move(name)) {
    setAnchor({0.5, 0.5});
    setName(ownName);
}

bool Armature::play(std::string_view name, Run run) {
    if (const Rig::Movement* found = movement(name)) {
        start(*found, run);
        asked = name;
        return true;
    }
    if (model) {
        log("{} has no movement {}", ownName, name);
        return false;
    }
    asked = name;
    running = true;
    return true;
}

bool Armature::play(int index, Run run) {
    if (!model) return play(ownName, run);
    const Rig::Movement* found = index < 0 ? nullptr : model->movement(std::size_t(index));
    if (!found) {
        log("{} has no movement {}", ownName, index);
        return false;
    }
    start(*found, run);
    asked = model->names.empty() ? found->name : model->names[std::size_t(index)].first;
    return true;
}

void Armature::start(const Rig::Movement& next, Run run) {
    ++plays;
    looping = run == Run::AsTheFileSays ? next.loop : run == Run::Looping;
    running = fresh = true;
    begin(next, model->rig->blend);
}

void Armature::animate(double dt) {
    if (!running) return;
    const double duration = model ? shown()->duration : dt;
    if (fresh) dt = std::min(dt, longestFirstFrame);
    fresh = false;
    blendFor(dt);
    double now = time() + dt;
    const int played = plays;
    const Ref<Node> held(this);
    // A long frame may contain several passes of a loop. After each of them, the handler may stop the next.
    while (running && now >= duration) {
        running = looping && model;
        now = running ? now - duration : duration;
        setTime(now);
        if (const Report told = report) told(asked);
        if (plays != played || !isRunning()) return;
    }
    if (running) setTime(now);
}

// ---- the registry ----

bool Armatures::add(const std::string& file) {
    const std::string name = nameOf(file);
    if (const auto known = entries.find(name); known != entries.end() && known->second.file == file)
        return known->second.model != nullptr;
    Entry entry{file, models.load(file)};
    const bool good = entry.model != nullptr;
    entries.insert_or_assign(name, std::move(entry));
    return good;
}

void Armatures::removeFile(const std::string& file) {
    const auto known = entries.find(nameOf(file));
    if (known != entries.end() && known->second.file == file) entries.erase(known);
}

Ref<Armature> Armatures::create(const std::string& name) {
    const auto found = entries.find(name);
    if (found == entries.end()) {
        log("No armature {}: its file has not been added", name);
        return nullptr;
    }
    if (!found->second.model) return nullptr;  // already logged when its file was added
    return make<Armature>(name, found->second.model);
}

}  // namespace engine
