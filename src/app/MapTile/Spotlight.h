#pragma once

#include "app/DataCenter/AdornNode.h"
#include "engine/draw/Renderer.h"

// Highlights a piece that stands or lies on the floor: it hovers over everything else, with a bright rim and the marks
// of its cells on top, and the floor shows its grid.
class Spotlight : public engine::Node {
public:
    void raise(AdornNode& piece);
    void switchOff();

    void visit(engine::Renderer& renderer, const engine::Affine& map, double opacity) override;

private:
    void drawRim(engine::Renderer& renderer, Node& art);

    engine::Weak<AdornNode> piece;
    engine::Ref<Node> grid = engine::make<Node>();
    engine::Weak<Node> rimmed;  // the art that `rim` was made for; turning the piece replaces it
    engine::Frame rim;
    engine::Rect rimPlace;
};
