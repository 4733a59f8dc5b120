#pragma once

#include "app/DataCenter/TilePoint.h"
#include "engine/ui/Image.h"

// Picks one thing of the map out: the street pales, and the thing is drawn over everything in a white outline.
class Spotlight : public engine::Node {
public:
    Spotlight();

    // As it stands: a figure, something on a wall.
    void shineOn(Node& thing);
    // What stands or lies on the floor hovers over its cells, and the floor shows its grid.
    void raise(Node& piece);
    void switchOff();

    void visit(engine::Renderer& renderer, const engine::Affine& map, double opacity) override;

private:
    void quietenStreet(engine::Renderer& renderer, const engine::Affine& map) const;
    void drawInPlace(engine::Renderer& renderer, const engine::Affine& map) const;
    void drawCell(engine::Renderer& renderer, const engine::Affine& space, double margin, engine::Color color) const;
    void drawSlab(engine::Renderer& renderer, Node& tile, const engine::Affine& space) const;
    void drawRaised(engine::Renderer& renderer, const engine::Affine& map);

    engine::Weak<Node> hero;
    engine::Ref<Node> grid;
    engine::Art footing;
    engine::Frame edge;
    TilePoint edgeOf;  // the room that it was made for
    bool raised = false;
    double strength = 0;  // 0 to 1, while it comes on
};
