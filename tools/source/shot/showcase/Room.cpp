#include "Room.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr Vec2 halfTile{40, 20};
constexpr double wallHeight = 174, windowHeight = 152;
constexpr double speed = 1.7;  // cells a second
constexpr double depthPerCell = 200;
constexpr std::int64_t ground = -30000, walls = -20000;  // behind everything that stands

std::int64_t depthAt(Vec2 point) { return std::llround(-point.y / halfTile.y * depthPerCell); }

}  // namespace

Room::Room() {
    layGround();
    raiseWalls();
}

Vec2 Room::pointOf(Cell cell) { return {(cell.m - cell.n) * halfTile.x, -(cell.m + cell.n) * halfTile.y}; }

void Room::put(const Ref<Node>& thing, Cell cell, double height, double nearer) {
    thing->setPosition(pointOf(cell) + Vec2{0, height});
    addChild(thing, depthAt(pointOf(cell)) + std::llround(nearer * depthPerCell));
}

Node& Room::furnish(const std::string& picture, Cell cell, Vec2 foot, double nearer) {
    const auto thing = make<Image>("UI/decoration/" + picture + ".png");
    thing->setAnchor({foot.x / thing->size().width, 1 - foot.y / thing->size().height});
    put(thing, cell, 0, nearer);
    return *thing;
}

Armature& Room::invite(const std::string& model, Cell cell) {
    const std::string folder = model.starts_with("PET") ? "battle/pet/" : "battle/csr/";
    armatures.addFile(folder + model + "/" + model + ".ExportJson");
    auto figure = armatures.create(model);
    if (!figure) figure = make<Armature>(model, nullptr);  // the log says why
    figure->eachFrame([&figure = *figure](double) { figure.setZ(depthAt(figure.position())); });
    put(figure, cell);
    return *figure;
}

Ref<Node> Room::lay(const std::string& picture, Cell cell, Vec2 anchor, std::int64_t z) {
    const auto piece = make<Image>(picture);
    piece->setAnchor(anchor);
    piece->setPosition(pointOf(cell));
    addChild(piece, z);
    return piece;
}

void Room::layGround() {
    constexpr Vec2 middle{0.5, 0.5};
    lay("UI/MainUI/floor/sence_bg.png", {size / 2.0, size / 2.0}, middle, ground);
    for (int along = -10; along < size + 12; along += 4) {
        lay("UI/MainUI/floor/ludi.png", {size + 4.5, along + 2.0}, middle, ground);
        lay("UI/MainUI/floor/ludi.png", {along + 2.0, size + 4.5}, middle, ground)->setScale(-1, 1);
    }
    for (int m = -1; m < size + 2; ++m) {
        for (int n = -1; n < size + 2; ++n) {
            const bool inside = std::min(m, n) >= 0 && std::max(m, n) < size;
            lay(inside ? "UI/decoration/floor/1010101/101010101.png" : "UI/MainUI/floor/rendao.png", {m + 0.5, n + 0.5},
                middle, ground);
        }
    }
}

void Room::raiseWalls() {
    // Each piece hangs from its end at the back. The wall on the left is the other's mirror image.
    const auto hang = [this](const std::string& picture, int cell, bool left, double height, std::int64_t z) {
        const auto piece = lay(picture, left ? Cell{0, double(cell)} : Cell{double(cell), 0}, {left ? 1.0 : 0.0, 1}, z);
        piece->setPosition(piece->position() + Vec2{0, height});
        return piece;
    };
    for (const bool left : {false, true}) {
        for (int cell = 0; cell < size; ++cell)
            hang(left ? "UI/decoration/wall/101050101/101050101-2.png" : "UI/decoration/wall/101050101/101050101-1.png",
                 cell, left, wallHeight, walls);
        for (const int cell : {1, 2, 6, 7}) {
            const auto window =
                hang("UI/decoration/wallprop/1010601/101060102.png", cell, left, windowHeight, walls + 1);
            static_cast<Image&>(*window).setFlip(left);
        }
    }
    const auto post = lay("UI/decoration/wall/walldown/wallTop.png", {}, {0.5, 0.5}, walls + 2);
    post->setPosition(0, wallHeight);
}

Action walk(Armature& figure, const std::vector<Cell>& way, const std::string& movement) {
    std::vector<Action> steps;
    for (std::size_t i = 1; i < way.size(); ++i) {
        const double m = way[i].m - way[i - 1].m, n = way[i].n - way[i - 1].n;
        steps.push_back(call([&figure, movement, towardsUs = m + n > 0, toTheLeft = m < n] {
            figure.setScale(toTheLeft ? -1 : 1, 1);
            figure.play(movement + (towardsUs ? "01" : "02"));
        }));
        steps.push_back(moveTo(std::hypot(m, n) / speed, Room::pointOf(way[i])));
    }
    return sequence(std::move(steps));
}
