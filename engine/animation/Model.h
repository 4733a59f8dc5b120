#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Rig.h"
#include "engine/draw/Texture.h"

namespace engine {

// A rig with the pictures and the build of one figure.
struct Model {
    struct Piece {
        Frame frame;
        Rect rect;  // on its bone
    };

    std::shared_ptr<const Rig> rig;
    std::vector<Pose> rest;     // of each bone
    std::vector<Piece> pieces;  // for each picture of the rig; a figure may do without some
    Color tint;
    Rect box;  // around the first pose

    // Movements go by the figure's own names or, where it has none, by those of the rig.
    const Rig::Movement* movement(std::string_view name) const;
    const Rig::Movement* movement(std::size_t index) const;  // 0 is the one to fall back on
    std::vector<std::pair<std::string, const Rig::Movement*>> names;

    // Where each bone stands in the figure's own space.
    static void place(const Rig& rig, const std::vector<Pose>& poses, std::vector<Affine>& places,
                      std::vector<float>& alphas);
};

// Reads figures. A model file holds a rig itself, or names one that it shares with others and tells what is its own:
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
    // Nothing for a missing or broken file, with one line in the log. An empty atlas name: the one beside the file.
    std::shared_ptr<const Model> load(const std::string& file, std::string atlas = "");

private:
    std::shared_ptr<const Rig> rig(const std::string& file);

    std::map<std::string, std::weak_ptr<const Rig>> rigs;  // as long as a figure uses them
};

inline Models models;

}  // namespace engine
