#include "app/public/PlayAway.h"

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
