#include "app/MainUI/StreetCorner.h"

#include "app/Define.h"
#include "app/MainUI/Walkers.h"
#include "app/QVutil.h"

using namespace engine;

namespace {

constexpr double zoom = 1.15;
constexpr Vec2 cornerOnScreen{0, -215};  // from the middle
constexpr double grassBelow = 100;

std::vector<Walker::Cell> round(double near, double far) {
    return {{near, near}, {near, far}, {far, far}, {far, near}, {near, near}};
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

    addPassersBy(street);
    addWalkers(
        garden,
        {{5002, round(-2.4, -9), 0.05, true}, {5004, round(-9, -2.4), 0.1, true}, {7003, round(-2.4, -9), 0.8, true}});
}
