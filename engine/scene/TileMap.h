#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Node.h"
#include "engine/ui/Image.h"

namespace engine {

// An isometric grid from a map file (.tmx), with a sprite in every filled cell of a layer. Cell (0, 0) is the top
// corner; m grows toward the lower right, n toward the lower left.
class TileMap : public Node {
public:
    // Returns null for a missing or broken file, which is logged.
    static Ref<TileMap> load(const std::string& file);

    class Layer : public Node {
    public:
        // Null for an empty cell, and for a cell outside the map.
        Image* spriteAt(int m, int n) const;

    private:
        friend class TileMap;
        int columns = 0;
        std::vector<Image*> cells;  // line by line
    };
    Layer* layer(std::string_view name) const { return dynamic_cast<Layer*>(child(name)); }

    int columns = 0, rows = 0;
    Size tileSize;
    // The lower left corner of a cell's picture.
    Vec2 cornerOf(int m, int n) const;

private:
    void addLayer(const std::string& name, const std::string& csv, const std::string& picture);
};

}  // namespace engine
