#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/animation/Figure.h"

namespace engine {

// A figure with named movements, of which it plays one at a time: people on the map, and effects.
class Armature : public Figure {
public:
    // Without a model nothing shows, and every movement has ended in the next frame: whoever waits for it goes on.
    Armature(std::string name, std::shared_ptr<const Model> model);

    const std::string& animationName() const { return ownName; }
    // Also under its animation's name, whatever a layout calls it.
    bool answersTo(std::string_view name) const override { return name == ownName || Figure::answersTo(name); }

    enum class Run { AsTheFileSays, Once, Looping };
    bool hasMovement(std::string_view name) const { return movement(name); }
    // From the first frame. An unknown movement is logged and changes nothing.
    bool play(std::string_view name, Run run = Run::AsTheFileSays);
    bool play(int index, Run run = Run::AsTheFileSays);  // 0 is the one to fall back on
    void stop() { running = false; }                     // where it stands
    // The movement's first frame, until something is played.
    void hold(std::string_view name) {
        if (play(name)) stop();
    }
    bool isPlaying() const { return running; }
    const std::string& currentMovement() const { return asked; }

    // Called at the end of every pass, of a single play and of a loop alike. It may play, hide or remove the armature.
    using Report = std::function<void(const std::string& movement)>;
    void whenPassed(Report report) { this->report = std::move(report); }

    void animate(double dt) override;

private:
    void start(const Rig::Movement& next, Run run);

    const std::string ownName;
    std::string asked;
    bool running = false, looping = false, fresh = false;
    int plays = 0;
    Report report;
};

// The files that armatures are made from. It outlives reloads; removing a file leaves running armatures whole.
class Armatures {
public:
    // The armature is named as the file, without its ending. May be wrapped: put another function in its place.
    std::function<bool(const std::string& file)> addFile = [this](const std::string& file) { return add(file); };
    void removeFile(const std::string& file);
    // Nothing for a name that no file has brought, which is logged.
    Ref<Armature> create(const std::string& name);

private:
    bool add(const std::string& file);

    struct Entry {
        std::string file;
        std::shared_ptr<const Model> model;
    };
    std::map<std::string, Entry> entries;
};

inline Armatures armatures;

}  // namespace engine
