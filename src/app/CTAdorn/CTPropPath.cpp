#include "app/CTAdorn/CTPropPath.h"

#include "app/QVutil.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

Ref<Label> number(const char* name, Color color, Color outline, Vec2 place) {
    auto text = make<Label>("0", TextStyle{.font = QVutil->getFontString(), .size = 14, .color = color});
    text->setOutline(outline, 1);
    text->setName(name);
    text->setPosition(place);
    text->setVisible(false);
    return text;
}

}  // namespace

Ref<Image> CTPropPathModule::CreateWallTile(int side) const {
    const bool alongN = side == 1 || side == 4;
    auto wall = make<Image>(alongN ? "UI/decoration/wall/walldown/walldown-2.png"
                                   : "UI/decoration/wall/walldown/walldown-1.png");
    wall->setAnchor({0, 0});
    return wall;
}

Ref<Image> CTPropPathModule::CreateTileNature() const {
    auto mark = make<Image>("TileMaps/judges3.png");
    mark->addChild(number("SS", {255, 178, 203}, {216, 29, 60}, {40, 12}));
    mark->addChild(number("HJ", {149, 238, 119}, {0, 110, 11}, {40, 28}));
    return mark;
}

Ref<Image> CTPropPathModule::CreateFsGird() const { return make<Image>("TileMaps/judges4.png"); }
