#include "app/Login/BackgroundLayer.h"

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/Random.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr double cloudSpeed = 14;  // units a second
constexpr int steamPuffs = 5;
constexpr double steamTime = 4, steamHeight = 130;
constexpr int rarestGreeting = 9, soonestGreeting = 4;  // seconds between two greetings

void drift(Node& cloud, double speed) {
    cloud.eachFrame([&cloud, speed](double dt) {
        const double width = Loop::current()->screenSize().width, half = cloud.size().width / 2;
        double x = cloud.position().x + speed * dt;
        if (x > width + half) x = -half;
        cloud.setPosition(x, cloud.position().y);
    });
}

void rise(Node& chimney) {
    for (int i = 0; i < steamPuffs; ++i) {
        auto puff = make<Image>("UI/LoginUI/launch/steam.png");
        puff->setOpacity(0);
        chimney.addChild(puff);
        const double sway = i % 2 ? 22 : 8;
        puff->run(sequence(delay(i * steamTime / steamPuffs),
                           forever(sequence(call([puff = puff.get()] {
                                                puff->setPosition(0, 0);
                                                puff->setScale(0.4);
                                                puff->setOpacity(170);
                                            }),
                                            together(moveBy(steamTime, {sway, steamHeight}), scaleTo(steamTime, 1.5),
                                                     fadeTo(steamTime, 0))))));
    }
}

// Makes the figure look happy every few seconds.
void greet(Skeleton& figure) {
    figure.after(static_cast<double>(randomBetween(soonestGreeting, rarestGreeting)), [&figure] {
        IconPath->changeAction(figure, "happy");
        greet(figure);
    });
}

}  // namespace

LayoutMap BackgroundLayer::create() {
    LayoutMap uimap = QVutil->createSceneNode("LoginUIall/LoginUIView_background");
    const Size screen = Loop::current()->screenSize();
    uimap.root->setPosition(screen.width / 2, screen.height / 2);
    drift(uimap["Image_cloud1"], cloudSpeed);
    drift(uimap["Image_cloud2"], cloudSpeed * 0.5);
    drift(uimap["Image_cloud3"], cloudSpeed * 0.8);
    rise(uimap["Node_steam"]);
    greet(uimap.get<Skeleton>("Skeleton_dog"));
    greet(uimap.get<Skeleton>("Skeleton_cat"));
    return uimap;
}
