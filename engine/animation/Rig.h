#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

class Value;

// Where a bone stands on its parent, or how far a movement takes it from there.
struct Pose {
    enum Channel { x, y, turn, scaleX, scaleY, alpha, channels };
    float values[channels] = {0, 0, 0, 1, 1, 1};

    void read(const Value& bone);  // values that the file doesn't give stay
};

// One value over the time of a movement, as a chain of curves.
class Track {
public:
    // `keys` is one number or a list. The values of `[1, 4, 1]` are spread evenly over the time; those of
    // `[[0, 1], [0.2, 4, "back"]]` have times of their own. Values are joined smoothly: a curve comes to rest at its
    // highest and lowest keys, and passes through the keys between them without a stop.
    Track(const Value& keys, double duration, bool loops);

    float at(double time) const;

    int bone = 0;
    Pose::Channel channel = Pose::x;
    double delay = 0;  // in seconds; lets copies of a bone move one after another

    struct Key;

private:
    struct Curve {
        float start, perSecond;  // the time runs from 0 to 1 along a curve
        float a, b, c, d;
    };
    void join(const std::vector<Key>& keys, bool round);

    std::vector<Curve> curves;
    float first = 0, last = 0;
    double duration;
    bool loops;
};

// Bones, the pictures on them, and their movements. Many figures may share one rig. Its file is JSON:
//
//     {
//       "bones": [{"name": "body", "y": 20}, {"name": "head", "in": "body", "y": 30}],
//       "views": {"front": ["body", "head", "hat@head #ffcc00"]},
//       "movements": {"nod": {"time": 0.5, "loop": true, "head.turn": [0, 8, 0]}}
//     }
//
// art/README.md explains it all.
class Rig {
public:
    struct Bone {
        std::string name;
        int parent = -1;  // index in the list, where it comes before its children
        Pose rest;
    };
    // A picture on a bone. Its place on the bone comes with the picture.
    struct Part {
        int picture = 0, bone = 0;
        Color tint;
        bool light = false;  // brightens what lies behind
    };
    using View = std::vector<Part>;  // back to front
    struct Movement {
        std::string name;
        double duration = 1;
        bool loop = false;
        const View* view = nullptr;
        std::vector<Track> tracks;
    };

    // Throws std::runtime_error with what is wrong.
    explicit Rig(const Value& file);
    Rig(const Rig&) = delete;
    Rig& operator=(const Rig&) = delete;

    const Movement* movement(std::string_view name) const;
    static Color color(const std::string& text);  // "#ffcc00"

    std::vector<Bone> bones;
    std::vector<std::string> pictures;
    std::string props;  // an atlas with the pictures that all its figures share
    std::map<std::string, View, std::less<>> views;
    std::vector<Movement> movements;  // the default one comes first
    double blend = 0;                 // seconds in which one movement passes into the next

private:
    void addBones(const Value& list);
    void addViews(const Value& list);
    void addMovement(const std::string& name, const Value& all);

    struct Copy {
        int bone;
        double delay;
    };
    std::map<std::string, std::vector<Copy>, std::less<>> copies;  // the bones that a name in the file stands for
};

}  // namespace engine
