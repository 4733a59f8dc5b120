#include "app/MapTile/Spotlight.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/DataCenter/CTTileData.h"
#include "app/Define.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr Color wash{255, 232, 190, 76};  // over the street
constexpr double spill = 1.8;             // cells: so far from the room it is still thinner
constexpr int fineness = 12;              // pixels a cell
constexpr double fadeTime = 0.15, hover = 12, wallHigh = 174;
constexpr double tileThick = 5;  // a floor tile in the hand
constexpr double throughArt = 0.5;
constexpr std::int64_t gridZ = 2;  // on the floor tiles

// From the outside in.
struct Rim {
    double width;
    Color color;
};
constexpr Rim rims[] = {{7.2, {255, 150, 20, 110}}, {6.5, {255, 150, 20}}, {4.6, {255, 255, 255, 130}}, {4, {}}};
constexpr int rimCopies = 16;
constexpr double solidOnly = 0.06;  // so faint that shadows and glows leave no trace in a stencil

Affine shifted(Vec2 way) { return {1, 0, 0, 1, way.x, way.y}; }

// How the wash begins around a room of so many cells, which keeps its colours.
Frame washAround(int wide, int deep) {
    Picture picture{int((wide + 2 * spill) * fineness), int((deep + 2 * spill) * fineness), {}};
    const auto outside = [](int pixel, int cells) {
        const double place = (pixel + 0.5) / fineness - spill;
        return std::max({0.0, -place, place - cells}) / spill;
    };
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const double share = std::min(1.0, std::hypot(outside(x, wide), outside(y, deep)));
            for (const std::uint8_t part : {wash.r, wash.g, wash.b, std::uint8_t(std::lround(wash.a * share))})
                picture.pixels.push_back(part);
        }
    }
    return graphics().textures.frame(picture);
}

void fillScreen(Renderer& renderer, Color color, double opacity) {
    const Size screen = Loop::current()->screenSize();
    renderer.rectangle({}, {0, 0, screen.width, screen.height}, color, opacity);
}

// What takes the space of the node's parent to the screen, when `map` does so for the map.
Affine spaceAround(const Node& node, const Affine& map) {
    return map * CTTileData->TileMapUI->toWorld().inverse() * node.parent()->toWorld();
}

void drawOutlined(Renderer& renderer, Node& node, const Affine& space) {
    for (const Rim& rim : rims) {
        renderer.pushStencil(false, [&] {
            for (int copy = 0; copy < rimCopies; ++copy) {
                const double angle = 2 * std::numbers::pi * copy / rimCopies;
                node.visit(renderer, space * shifted(Vec2{std::cos(angle), std::sin(angle)} * rim.width), solidOnly);
            }
        });
        fillScreen(renderer, rim.color, 1);
        renderer.popStencil();
    }
    node.visit(renderer, space, 1);
}

}  // namespace

Spotlight::Spotlight() : grid(make<Node>()) {
    footing.load("TileMaps/footing.png");
    eachFrame([this](double dt) { strength = hero ? std::min(1.0, strength + dt / fadeTime) : 0; });
}

void Spotlight::shineOn(Node& thing) {
    switchOff();
    hero = &thing;
    const TilePoint room{CTTileData->Tile_M, CTTileData->Tile_N};
    if (std::exchange(edgeOf, room) != room) edge = washAround(room.m, room.n);
    if (!parent()) CTTileData->TileMapUI->addChild(this, TileMap_Zorde::Tree + 1);
}

void Spotlight::raise(Node& piece) {
    shineOn(piece);
    raised = true;
    piece.setOpacity(0);  // it is drawn here instead
    for (int m = 1; m <= CTTileData->Tile_M; ++m) {
        for (int n = 1; n <= CTTileData->Tile_N; ++n) {
            const auto cell = make<Image>("TileMaps/grid.png");
            cell->setPosition(CTTileData->TileMapPointChangeForTouch({m, n}));
            grid->addChild(cell);
        }
    }
    parent()->addChild(grid, gridZ);
}

void Spotlight::switchOff() {
    if (hero && raised) hero->setOpacity(255);
    hero = {};
    raised = false;
    grid->removeAllChildren();
    grid->removeFromParent();
}

// ---- drawing ----

void Spotlight::visit(Renderer& renderer, const Affine& map, double) {
    if (!hero || !hero->isShown()) return;
    quietenStreet(renderer, map);
    raised ? drawRaised(renderer, map) : drawInPlace(renderer, map);
}

void Spotlight::quietenStreet(Renderer& renderer, const Affine& map) const {
    const Vec2 first = CTTileData->TileMapPointChangeForTouch({1, 1});
    const Vec2 back = first + Vec2{0, CTTileData->TileSize.height / 2}, up{0, wallHigh};
    const Vec2 alongM = CTTileData->TileMapPointChangeForTouch({2, 1}) - first;
    const Vec2 alongN = CTTileData->TileMapPointChangeForTouch({1, 2}) - first;
    const auto plane = [&](Vec2 a, Vec2 b) { return map * Affine{a.x, a.y, b.x, b.y, back.x, back.y}; };
    const Affine floor = plane(alongM, alongN);  // measured in cells
    const double wide = CTTileData->Tile_M, deep = CTTileData->Tile_N;
    const auto floorWith = [&](double more) { return Rect{-more, -more, wide + 2 * more, deep + 2 * more}; };
    renderer.pushStencil(true, [&] {
        renderer.rectangle(plane(alongM, up), {0, 0, wide, 1}, {});
        renderer.rectangle(plane(alongN, up), {0, 0, deep, 1}, {});
    });
    renderer.sprite(edge, floor, floorWith(spill), {}, strength);
    renderer.pushStencil(true, [&] { renderer.rectangle(floor, floorWith(spill), {}); });
    fillScreen(renderer, wash, strength);
    renderer.popStencil();
    renderer.popStencil();
}

// What stands before it goes on hiding its foot.
void Spotlight::drawInPlace(Renderer& renderer, const Affine& map) const {
    renderer.pushStencil(true, [&] {
        for (const auto& item : CTTileData->Prop_info) {
            StandingAdorn& other = *item->node;
            if (other.parent() == hero->parent() && other.z() > hero->z())
                other.visit(renderer, spaceAround(other, map), solidOnly);
        }
    });
    drawOutlined(renderer, *hero, spaceAround(*hero, map));
    renderer.popStencil();
}

// A cell's shape, larger by the margin.
void Spotlight::drawCell(Renderer& renderer, const Affine& space, double margin, Color color) const {
    const Size tile = CTTileData->TileSize;
    footing.draw(renderer, space, {-2 * margin, -margin, tile.width + 4 * margin, tile.height + 2 * margin}, {}, color,
                 1);
}

// A floor tile has no outline and no depth of its own.
void Spotlight::drawSlab(Renderer& renderer, Node& tile, const Affine& space) const {
    constexpr Rim edges[] = {
        {11, {255, 214, 90, 40}}, {7.5, {255, 170, 20}}, {5.5, {}}, {2, {90, 55, 34}}, {0.5, {201, 128, 63}}};
    for (const Rim& edge : edges) {
        for (double down = 0; down <= tileThick; ++down)
            drawCell(renderer, space * shifted(tile.position() - Vec2{0, down}), edge.width, edge.color);
    }
    tile.visit(renderer, space, 1);
}

// Its cells' marks lie in a border, and it hovers over them.
void Spotlight::drawRaised(Renderer& renderer, const Affine& map) {
    Node* marks = hero->descendant("judge_layer");
    const bool isTile = !marks;
    Node& art = isTile ? *hero->children().front() : *hero->descendant("prop_layer");
    if (isTile) marks = hero->children().back().get();

    // What stands before the house hides them.
    Node* frontage = CTTileData->TileMapUI->descendant("Node_frontage");
    renderer.pushStencil(true, [&] {
        if (frontage) frontage->visit(renderer, spaceAround(*frontage, map), solidOnly);
    });
    for (const Rim& edge : {Rim{5, {90, 55, 34}}, Rim{3.5, {}}}) {
        const auto border = [&](const Node& mark) {
            drawCell(renderer, spaceAround(mark, map) * mark.toParent(), edge.width, edge.color);
        };
        if (isTile) border(*marks);
        for (const auto& mark : marks->children()) border(*mark);
    }
    const auto drawMarks = [&](double opacity) {
        if (isTile) return marks->visit(renderer, spaceAround(*marks, map), opacity);
        for (const auto& mark : marks->children()) mark->visit(renderer, spaceAround(*mark, map), opacity);
    };
    drawMarks(1);
    renderer.popStencil();

    const double lift = std::max(0.0, (isTile ? 2 : 1) * hover * strength - art.position().y);
    const Affine space = spaceAround(art, map) * shifted({0, lift});
    if (isTile) return drawSlab(renderer, art, space);
    drawOutlined(renderer, art, space);
    drawMarks(throughArt);  // a large piece would hide what it collides with

    // The sign that nobody can reach it.
    for (const auto& sign : hero->children()) {
        if (dynamic_cast<Image*>(sign.get())) sign->visit(renderer, spaceAround(*sign, map), 1);
    }
}
