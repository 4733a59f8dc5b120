#include "app/MainUI/StreetCorner.h"

#include <cmath>
#include <vector>

#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/animation/Armature.h"

using namespace engine;

namespace {

constexpr double zoom = 1.15;
constexpr Vec2 cornerOnScreen{0, -215};  // from the middle
constexpr double grassBelow = 100;

// Cells count from the front corner of the block: m to the lower right, n to the lower left.
struct Cell {
    double m, n;
};
constexpr Vec2 placeOf(Cell cell) { return {(cell.m - cell.n) * 40, -(cell.m + cell.n) * 20}; }

constexpr double farEnd = -19;  // where the streets leave the picture
constexpr double speed = 42;    // units a second
constexpr double rest = 2.5;    // of those who stroll, at each corner

struct Walker {
    int model;
    std::vector<Cell> way;
    double begun;  // how much of the way lies behind it, 0 to 1
    bool strolls = false;
};

std::vector<Cell> down(double lane) { return {{lane, farEnd}, {lane, lane}, {farEnd, lane}}; }
std::vector<Cell> up(double lane) { return {{farEnd, lane}, {lane, lane}, {lane, farEnd}}; }
std::vector<Cell> round(double near, double far) {
    return {{near, near}, {near, far}, {far, far}, {far, near}, {near, near}};
}

Action leg(Armature& figure, Vec2 from, Vec2 to, bool strolls) {
    std::vector<Action> steps = listOf(place(from), call([&figure, from, to] {
                                           figure.play(to.y < from.y ? "walk01" : "walk02");
                                           figure.setScale(to.x < from.x ? -1 : 1, 1);
                                       }),
                                       moveTo((to - from).length() / speed, to));
    if (strolls) {
        steps.push_back(call([&figure] { figure.play("stand01"); }));
        steps.push_back(delay(rest));
    }
    return sequence(std::move(steps));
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
        if (behind < part) first.push_back(leg(*figure, from + (to - from) * (behind / part), to, walker.strolls));
        behind = std::max(0.0, behind - part);
        all.push_back(leg(*figure, from, to, walker.strolls));
    }
    figure->run(sequence(sequence(std::move(first)), forever(sequence(std::move(all)))));
    // Who is further down stands in front.
    figure->eachFrame([&figure = *figure](double) { figure.setZ(std::lround(-figure.position().y)); });
    ground.addChild(figure);
}

}  // namespace

StreetCorner::StreetCorner() {
    const LayoutMap map = QVutil->createSceneNode("MainUI/Node_aMapbg");
    addChild(map.root);
    Node& ground = map["Image_1"];
    const Vec2 corner = map["mapTileImage"].position();
    map["Node_center"].setScale(zoom);
    const Size size = ground.size();
    ground.setPosition(cornerOnScreen * (1 / zoom) - (corner - Vec2{size.width / 2, size.height / 2}));

    const auto put = [&](const Ref<Node>& part, Vec2 place, std::int64_t z) -> Node& {
        part->setPosition(place);
        ground.addChild(part, z);
        return *part;
    };
    Node& garden = put(layouts.build("MainUI/bg/Node_garden").root, corner, 0);
    put(QVutil->createSceneNode("MainUI/bg/Node_street").root, corner, TileMap_Zorde::Street);
    Node& street = put(make<Node>(), corner, TileMap_Zorde::Street);
    put(QVutil->createSceneNode("MainUI/bg/Node_grass").root, corner - Vec2{0, grassBelow}, TileMap_Zorde::Tree);

    for (const Walker& walker :
         {Walker{5001, down(1.2), 0.30}, Walker{5003, down(2.4), 0.12}, Walker{6001, down(1.7), 0.62},
          Walker{5005, down(3.1), 0.86}, Walker{7002, up(2.9), 0.2}, Walker{7005, up(2.2), 0.7}})
        add(walker, street);
    for (const Walker& walker : {Walker{5002, round(-2.4, -9), 0.05, true}, Walker{5004, round(-9, -2.4), 0.1, true},
                                 Walker{7003, round(-2.4, -9), 0.8, true}})
        add(walker, garden);
}
