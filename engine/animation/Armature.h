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
    // Without a model nothing shows, and every movement ends in the next frame, so that code that waits for its end
    // goes on.
    Armature(std::string name, std::shared_ptr<const Model> model);

    const std::string& animationName() const { return ownName; }
    // Lookups also find the armature by its animation's name, whatever a layout calls it.
    bool answersTo(std::string_view name) const override { return name == ownName || Figure::answersTo(name); }

    enum class Run { AsTheFileSays, Once, Looping };
    bool hasMovement(std::string_view name) const { return movement(name); }
    // Plays a movement from its first frame. An unknown name is logged and changes nothing.
    bool play(std::string_view name, Run run = Run::AsTheFileSays);
    bool play(int index, Run run = Run::AsTheFileSays);  // 0 is the default movement
    void stop() { running = false; }                     // the figure keeps its present pose
    // Shows the movement's first frame until something is played.
    void hold(std::string_view name) {
        if (play(name)) stop();
    }
    bool isPlaying() const { return running; }
    const std::string& currentMovement() const { return asked; }

    // Called at the end of every pass, whether the movement plays once or in a loop. The callback may play, hide or
    // remove the armature.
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

// The files that armatures are made from, in one registry that outlives restarts of the game. Removing a file leaves
// existing armatures intact.
class Armatures {
public:
    // Adds a file. Its armature is named like the file, without the extension. This is a variable so that code can
    // replace it with a function that wraps it.
    std::function<bool(const std::string& file)> addFile = [this](const std::string& file) { return add(file); };
    void removeFile(const std::string& file);
    // Returns null, and logs the name, if no file of that name has been added.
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
