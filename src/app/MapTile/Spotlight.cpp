#include "app/MapTile/Spotlight.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/CTTileData.h"
#include "app/Define.h"
#include "engine/draw/Graphics.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr double hover = 12;
constexpr std::int64_t gridZ = 2;                 // on the floor tiles
constexpr double aside = 48, tallest = 280;       // how far art reaches beyond its cells: sideways, and upwards
constexpr double fineness = 1.5;                  // pixels of the rim for each unit
constexpr double whiteRim = 4, coloredRim = 6.5;  // how far from the art each colour ends
constexpr Color rimColor{255, 150, 20};

Affine shifted(Vec2 way) { return {1, 0, 0, 1, way.x, way.y}; }

// Returns the transform from the space of the node's parent to the screen. `map` is the one from the map's space.
Affine spaceAround(const Node& node, const Affine& map) {
    return map * CTTileData->TileMapUI->toWorld().inverse() * node.parent()->toWorld();
}

// Returns a rim with soft edges, all around whatever the picture shows.
Picture rimAround(const Picture& art) {
    constexpr int reach = int((coloredRim + 1) * fineness);
    const auto isSolid = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < art.width && y < art.height &&
               art.pixels[(std::size_t(y) * std::size_t(art.width) + std::size_t(x)) * 4 + 3] > 127;
    };
    std::vector<float> away(art.pixels.size() / 4, reach);
    const auto spread = [&](int x, int y) {
        for (int v = std::max(0, y - reach); v <= std::min(art.height - 1, y + reach); ++v) {
            for (int u = std::max(0, x - reach); u <= std::min(art.width - 1, x + reach); ++u) {
                float& least = away[std::size_t(v) * std::size_t(art.width) + std::size_t(u)];
                least = std::min(least, std::hypot(float(u - x), float(v - y)));
            }
        }
    };
    for (int y = 0; y < art.height; ++y) {
        for (int x = 0; x < art.width; ++x) {
            if (!isSolid(x, y)) continue;
            const bool inside = isSolid(x - 1, y) && isSolid(x + 1, y) && isSolid(x, y - 1) && isSolid(x, y + 1);
            if (!inside) spread(x, y);
        }
    }
    Picture rim{art.width, art.height, {}};
    rim.pixels.reserve(art.pixels.size());
    for (const float distance : away) {
        const auto within = [&](double end) { return std::clamp(end * fineness - distance + 0.5, 0.0, 1.0); };
        const double white = within(whiteRim);
        for (const int part : {rimColor.r, rimColor.g, rimColor.b})
            rim.pixels.push_back(std::uint8_t(std::lround(part + (255 - part) * white)));
        rim.pixels.push_back(std::uint8_t(std::lround(255 * within(coloredRim))));
    }
    return rim;
}

}  // namespace

void Spotlight::raise(AdornNode& chosen) {
    switchOff();
    piece = &chosen;
    chosen.setOpacity(0);  // it is drawn here instead
    for (int m = 1; m <= CTTileData->Tile_M; ++m) {
        for (int n = 1; n <= CTTileData->Tile_N; ++n) {
            const auto cell = make<Image>("TileMaps/grid.png");
            cell->setPosition(CTTileData->TileMapPointChangeForTouch({m, n}));
            grid->addChild(cell);
        }
    }
    Node& map = *CTTileData->TileMapUI;
    if (!parent()) map.addChild(this, TileMap_Zorde::Tree + 1);
    map.addChild(grid, gridZ);
}

void Spotlight::switchOff() {
    if (piece) piece->setOpacity(255);
    piece = {};
    rimmed = {};
    rim = {};
    grid->removeAllChildren();
    grid->removeFromParent();
}

void Spotlight::visit(Renderer& renderer, const Affine& map, double) {
    if (!piece || !piece->isShown() || !piece->art()) return;
    Node& art = *piece->art();
    if (rimmed.get() != &art) drawRim(renderer, art);
    const double lift = std::max(0.0, hover - art.position().y);
    const Affine space = spaceAround(art, map) * shifted({0, lift});
    renderer.sprite(rim, space * shifted({0, art.position().y}), rimPlace);
    art.visit(renderer, space, 1);
    for (Node* over : {piece->marks(), piece->errorTip()}) {
        if (over) over->visit(renderer, spaceAround(*over, map), 1);
    }
}

void Spotlight::drawRim(Renderer& renderer, Node& art) {
    const Size tile = CTTileData->TileSize;
    const TilePoint cells = piece->covered();
    const double wide = (cells.m + cells.n) * tile.width / 2, deep = (cells.m + cells.n) * tile.height / 2;
    const Vec2 corner = piece->middle() - Vec2{wide / 2 + aside, deep / 2 + aside};
    rimPlace = {corner.x, corner.y, wide + 2 * aside, deep + aside + tallest};
    const Frame shape = renderer.capture({rimPlace.width, rimPlace.height}, fineness,
                                         [&] { art.visit(renderer, shifted(Vec2{0, -art.position().y} - corner), 1); });
    rim = graphics().textures.frame(rimAround(renderer.read(shape)));
    rimmed = &art;
}
