#include "app/MainUI/StreetCorner.h"

#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/animation/Armature.h"

using namespace engine;

namespace {

constexpr double zoom = 1.15;
constexpr Vec2 cornerOnScreen{0, -215};  // from the middle
constexpr double grassBelow = 100;

// Cells count from the floor's front corner: m to the lower right, n to the lower left.
constexpr Vec2 placeOf(double m, double n) { return {(m - n) * 40, -(m + n) * 20}; }

constexpr double farEnd = -19;  // where the street leaves the picture
constexpr double cellsPerSecond = 0.9;

struct Walker {
    int model;
    double lane;   // of the road, 1 to 4
    double begun;  // how much of the way lies behind it, 0 to 1
    bool leftward;
};
constexpr Walker walkers[] = {
    {5001, 1.2, 0.30, true},  {5003, 2.4, 0.12, true},  {6001, 1.7, 0.62, true}, {5005, 3.1, 0.86, true},
    {7002, 2.9, 0.22, false}, {5002, 1.4, 0.40, false}, {7005, 2.2, 0.7, false},
};

void addWalkers(Node& street) {
    for (const Walker& walker : walkers) {
        const Vec2 right = placeOf(walker.lane, farEnd), turn = placeOf(walker.lane, walker.lane),
                   left = placeOf(farEnd, walker.lane);
        const Vec2 from = walker.leftward ? right : left, to = walker.leftward ? left : right;
        const double side = (walker.lane - farEnd) / cellsPerSecond;  // seconds to the corner
        const auto figure = IconPath->loadCsrModle(walker.model);
        // Towards us down to the corner, then away.
        const auto face = [&figure = *figure](bool comes, bool leftward) {
            figure.play(comes ? "walk01" : "walk02");
            figure.setScale(leftward ? -1 : 1, 1);
        };
        const auto come = [=, leftward = walker.leftward] { face(true, leftward); };
        const auto go = [=, leftward = walker.leftward] { face(false, leftward); };
        const auto round = [=] {
            return sequence(place(from), call(come), moveTo(side, turn), call(go), moveTo(side, to));
        };
        const double done = 2 * walker.begun;
        Action rest = done < 1
                          ? sequence(place(from + (turn - from) * done), call(come), moveTo(side * (1 - done), turn),
                                     call(go), moveTo(side, to))
                          : sequence(place(turn + (to - turn) * (done - 1)), call(go), moveTo(side * (2 - done), to));
        figure->run(sequence(std::move(rest), forever(round())));
        // Who is further down stands in front.
        figure->eachFrame(
            [&figure = *figure](double) { figure.setZ(static_cast<std::int64_t>(-figure.position().y)); });
        street.addChild(figure);
    }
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

    const auto add = [&](std::string_view layout, Vec2 place, std::int64_t z) -> Node& {
        const LayoutMap part = QVutil->createSceneNode(layout);
        part.root->setPosition(place);
        ground.addChild(part.root, z);
        return *part.root;
    };
    add("MainUI/bg/Node_street", corner, TileMap_Zorde::Street);
    auto people = make<Node>();
    people->setPosition(corner);
    ground.addChild(people, TileMap_Zorde::Street);
    addWalkers(*people);
    add("MainUI/bg/Node_grass", corner - Vec2{0, grassBelow}, TileMap_Zorde::Tree);
}
