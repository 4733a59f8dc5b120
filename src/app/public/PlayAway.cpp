#include "app/public/PlayAway.h"

#include "app/IconPath.h"

using namespace engine;

void playAway(const Ref<Armature>& effect, std::string_view movement, std::function<void()> done) {
    if (!effect || !effect->hasMovement(movement)) {
        if (effect) effect->removeFromParent();
        if (done) done();
        return;
    }
    effect->setVisible(true);
    effect->whenPassed([node = effect.get(), done = std::move(done)](const std::string&) {
        node->removeFromParent();
        if (done) done();
    });
    effect->play(movement, Armature::Run::Once);
}

void playAway(const std::string& name, Node& parent, Vec2 place, std::function<void()> done) {
    const auto effect = IconPath->otherArmatureModle(name);
    if (effect) {
        effect->setPosition(place);
        parent.addChild(effect);
    }
    playAway(effect, name, std::move(done));
}

void playAndHide(Armature& effect, std::string_view movement) {
    effect.whenPassed([&effect](const std::string&) { effect.setVisible(false); });
    effect.setVisible(effect.play(movement, Armature::Run::Once));
}
