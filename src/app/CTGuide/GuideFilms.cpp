#include "app/CTGuide/GuideFilms.h"

#include <algorithm>

#include "app/CTGuide/GuideTarget.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/story/StoryNode.h"
#include "engine/Strings.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr Size filmSize{1560, 900};
constexpr int openingStory = 1000, storyZ = 1000;
constexpr double walkTime = 3, storyDelay = 0.5, lightTime = 3.2;
constexpr double reactionTime = 0.6;      // to the manager's first sentence, which comes a moment after the film
constexpr Vec2 fromLowerRight{-170, 80};  // the button that closes an explainer
constexpr std::int64_t explainerZ = 160;
constexpr double explainerShade = 127;

Ref<Skeleton> loadFilm(const std::string& stem) {
    return IconPath->checkFile(stem + ".atlas") ? Skeleton::load(stem + ".json", stem + ".atlas") : nullptr;
}

// Creates the screen for a film. It takes all touches while it is open.
Ref<ScreenLayer> screenFor(const Ref<Skeleton>& film, double shade) {
    const auto layer = make<ScreenLayer>(shade);
    film->setPosition(layer->size().width / 2, layer->size().height / 2);
    layer->addChild(film);
    return layer;
}

}  // namespace

void playOpening(Node& scene, std::function<void()> told, std::function<void()> done) {
    const auto finish = [done] { QvSound->PlayBgmForMain(), done(); };
    const auto film = loadFilm("battle/Piantou/Piantou");
    if (!film) return told(), finish();
    const auto layer = screenFor(film, 255);
    layer->setName("Opening");
    film->setScale(std::max({1.0, layer->size().width / filmSize.width, layer->size().height / filmSize.height}));
    scene.addChild(layer, storyZ - 1);

    const auto light = [screen = layer.get(), film = film.get(), told, finish] {
        told();
        film->set("3");
        audio.playEffect(std::string(QvSound->sounds.sound_guide2));
        screen->after(lightTime, [screen, finish] {
            Loop::current()->dispatcher.letSee(reactionTime);
            screen->removeFromParent(), finish();
        });
    };
    film->set("1");
    if (edition().petsTalk)
        QvSound->playSoundMusic(QvSound->sounds.sound_guide_jp);
    else
        audio.playEffect(std::string(QvSound->sounds.sound_guide));
    layer->after(walkTime, [film = film.get()] { film->set("2"); });
    layer->after(walkTime + storyDelay, [light] {
        if (!StoryNode->showStory(openingStory, light, storyZ)) light();
    });
}

void playExplainer(int index, std::function<void()> closed) {
    if (!closed) closed = [] {};
    const auto film = loadFilm(formatText("res/battle/japanGuide/cyu00000%d/cyu00000%d", index, index));
    if (!film || !film->hasAnimation("quor01")) return closed();
    const auto layer = screenFor(film, explainerShade);
    layer->setName("Explainer");
    const LayoutMap corner = QVutil->createCellNode("JapanUI/Node_explainer");
    corner.root->setPosition(Vec2{layer->size().width, 0} + fromLowerRight);
    corner.root->setVisible(false);
    const auto hand = makeHand();
    hand->setPosition(12, 12);  // leaves the cross in sight
    hand->setScale(0.7, -0.7);  // points down from above: the screen ends below
    corner.root->addChild(hand);
    layer->addChild(corner.root, 9);
    onWayOut(corner["Button_close"], [screen = layer.get(), closed] { screen->removeFromParent(), closed(); });

    film->set("quor01");
    film->queue("quor02", true);
    film->whenEnded([button = corner.root.get()](const std::string&) { button->setVisible(true); });
    Loop::current()->scene()->addChild(layer, explainerZ);
}
