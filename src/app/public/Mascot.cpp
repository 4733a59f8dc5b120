#include "app/public/Mascot.h"

#include "app/IconPath.h"
#include "engine/scene/Node.h"

using namespace engine;

void showMascot(Node& picture, int model, double edge) {
    constexpr double footRoom = 14;
    const auto portrait = IconPath->loadPetBigModle(model);
    portrait->setPosition(picture.position().x, edge + footRoom);
    portrait->setScale(picture.scale().x, picture.scale().y);
    picture.parent()->addChild(portrait);
    picture.removeFromParent();
    IconPath->changeAction(*portrait);
}
