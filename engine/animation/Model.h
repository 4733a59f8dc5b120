#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Rig.h"
#include "engine/draw/Texture.h"

namespace engine {

// A rig with the pictures and the proportions of one figure.
struct Model {
    struct Piece {
        Frame frame;
        Rect rect;  // on its bone
    };

    std::shared_ptr<const Rig> rig;
    std::vector<Pose> rest;     // of each bone
    std::vector<Piece> pieces;  // one for each picture of the rig; empty if the figure does without it
    Color tint;
    Rect box;  // around the first pose

    // Finds a movement by one of the figure's own `names` or by the rig's. An index counts in `names`, or in the rig's
    // movements if the figure has no names of its own.
    const Rig::Movement* movement(std::string_view name) const;
    const Rig::Movement* movement(std::size_t index) const;  // 0 is the default movement
    std::vector<std::pair<std::string, const Rig::Movement*>> names;

    // Computes where each bone stands in the figure's own space, and how opaque it is.
    static void place(const Rig& rig, const std::vector<Pose>& poses, std::vector<Affine>& places,
                      std::vector<float>& alphas);
};

// Reads figures. A model file contains a rig, or names one that it shares with others and adds only what is its own:
//
//     {"rig": "battle/figure.rig", "bones": [{"name": "head", "scale": 1.1}]}
//     {"rig": "TX/halo.rig", "atlas": "TX/shapes.atlas", "tint": "#ffd04f", "names": {"shine": "turn"}}
//
// The atlas says where its pictures lie on a sheet, and which point of each lies on the bone:
//
//     sheet PET_6001.png 2              two pixels a unit
//     head  0 0 104 96  52 80           left, top, width, height; the point, from the upper left corner
class Models {
public:
    // Returns null for a missing or broken file, with one line in the log. If `atlas` is empty, it is the one that the
    // file names, or else the one beside the file.
    std::shared_ptr<const Model> load(const std::string& file, std::string atlas = "");

private:
    std::shared_ptr<const Rig> rig(const std::string& file);

    std::map<std::string, std::weak_ptr<const Rig>> rigs;  // as long as a figure uses them
};

inline Models models;

}  // namespace engine
