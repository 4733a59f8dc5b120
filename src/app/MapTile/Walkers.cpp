#include "app/MapTile/Walkers.h"

#include <cmath>
#include <vector>

#include "app/IconPath.h"
#include "engine/animation/Armature.h"

using namespace engine;

namespace {

constexpr double farEnd = -19;  // where the streets leave the picture
constexpr double speed = 42;    // units a second

// From the front corner of the block: m to the lower right, n to the lower left.
struct Cell {
    double m, n;
};
struct Walker {
    int model;
    std::vector<Cell> way;
    double begun;  // how much of the way lies behind it, 0 to 1
};

constexpr Vec2 placeOf(Cell cell) { return {(cell.m - cell.n) * 40, -(cell.m + cell.n) * 20}; }

std::vector<Cell> down(double lane) { return {{lane, farEnd}, {lane, lane}, {farEnd, lane}}; }
std::vector<Cell> up(double lane) { return {{farEnd, lane}, {lane, lane}, {lane, farEnd}}; }

Action leg(Armature& figure, Vec2 from, Vec2 to) {
    return sequence(place(from), call([&figure, from, to] {
                        figure.play(to.y < from.y ? "walk01" : "walk02");
                        figure.setScale(to.x < from.x ? -1 : 1, 1);
                    }),
                    moveTo((to - from).length() / speed, to));
}

void add(const Walker& walker, Node& ground) {
    const auto figure = IconPath->loadCsrModle(walker.model);
    std::vector<Vec2> way;
    double length = 0;
    for (const Cell cell : walker.way) {
        way.push_back(placeOf(cell));
        if (way.size() > 1) length += (way.back() - way[way.size() - 2]).length();
    }
    // The first time round begins somewhere on the way.
    std::vector<Action> first, all;
    double behind = walker.begun * length;
    for (std::size_t i = 1; i < way.size(); ++i) {
        const Vec2 from = way[i - 1], to = way[i];
        const double part = (to - from).length();
        if (behind < part) first.push_back(leg(*figure, from + (to - from) * (behind / part), to));
        behind = std::max(0.0, behind - part);
        all.push_back(leg(*figure, from, to));
    }
    figure->run(sequence(sequence(std::move(first)), forever(sequence(std::move(all)))));
    // Who is further down stands in front.
    figure->eachFrame([&figure = *figure](double) { figure.setZ(std::lround(-figure.position().y)); });
    ground.addChild(figure);
}

}  // namespace

void addPassersBy(Node& ground) {
    const Walker walkers[] = {{5001, down(1.2), 0.30}, {5003, down(2.4), 0.12}, {6001, down(1.7), 0.62},
                              {5005, down(3.1), 0.86}, {7002, up(2.9), 0.2},    {7005, up(2.2), 0.7}};
    for (const Walker& walker : walkers) add(walker, ground);
}
