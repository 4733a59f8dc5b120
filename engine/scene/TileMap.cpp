#include "engine/scene/TileMap.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {

Image* TileMap::Layer::spriteAt(int m, int n) const {
    const int index = n * columns + m;
    return m < 0 || n < 0 || m >= columns || index >= static_cast<int>(cells.size()) ? nullptr : cells[index];
}

Vec2 TileMap::cornerOf(int m, int n) const {
    const double halfWide = tileSize.width / 2, halfHigh = tileSize.height / 2;
    return {(columns + m - n - 1) * halfWide, rows * tileSize.height - (m + n + 2) * halfHigh};
}

Ref<TileMap> TileMap::load(const std::string& file) {
    pugi::xml_document document;
    const std::string content = files.read(file);
    const auto result = document.load_buffer(content.data(), content.size());
    const pugi::xml_node xml = document.child("map");
    auto map = make<TileMap>();
    map->columns = xml.attribute("width").as_int();
    map->rows = xml.attribute("height").as_int();
    map->tileSize = {xml.attribute("tilewidth").as_double(), xml.attribute("tileheight").as_double()};
    if (!result || map->columns <= 0 || map->rows <= 0) {
        log("{}: missing or broken map: {}", file, result.description());
        return nullptr;
    }
    map->setSize({map->columns * map->tileSize.width, map->rows * map->tileSize.height});
    const std::string picture = xml.child("tileset").child("image").attribute("source").value();
    for (const auto& layer : xml.children("layer"))
        map->addLayer(layer.attribute("name").value(), layer.child("data").text().get(), picture);
    return map;
}

// Adds a layer of the numbers in `csv`. Every number above 0 is a tile, all of one kind.
void TileMap::addLayer(const std::string& name, const std::string& csv, const std::string& picture) {
    auto layer = make<Layer>();
    layer->setName(name);
    layer->setSize(size());
    layer->columns = columns;
    std::istringstream in(csv);
    std::string cell;
    for (int n = 0; n < rows; ++n) {
        for (int m = 0; m < columns; ++m) {
            const bool filled = std::getline(in, cell, ',') && cell.find_first_of("123456789") != cell.npos;
            layer->cells.push_back(nullptr);
            if (!filled) continue;
            auto sprite = make<Image>(picture);
            sprite->setAnchor({0, 0});
            sprite->setPosition(cornerOf(m, n));
            layer->cells.back() = sprite.get();
            layer->addChild(sprite);
        }
    }
    addChild(layer);
}

}  // namespace engine
