#include "app/ScreenLayer.h"

#include "app/QVutil.h"
#include "engine/scene/Loop.h"

using namespace engine;

void onTap(Node& widget, std::function<void()> callback) { dynamic_cast<Widget&>(widget).onTap(std::move(callback)); }

ScreenLayer::ScreenLayer(double shade) {
    setSize(Loop::current()->screenSize());
    setTouchEnabled(true);
    setBackground({0, 0, 0}, shade);
}

void ScreenLayer::load(std::string_view layout) {
    uimap = QVutil->createSceneNode(layout);
    addChild(uimap.root);
}

void ScreenLayer::loadCentered(std::string_view layout) {
    load(layout);
    uimap.root->setPosition(size().width / 2, size().height / 2);
}

void ScreenLayer::showEffect() {
    Node* center = uimap.find("Node_center");
    QVutil->windowShowEff(center ? *center : *uimap.root);
}

void ScreenLayer::close(std::function<void()> done) {
    Node* center = uimap.find("Node_center");
    QVutil->windowEffCloseToRemove(center ? *center : *uimap.root, this, std::move(done));
}

void ScreenLayer::addToScene(const Ref<Node>& screen, std::int64_t z) {
    if (Node* scene = Loop::current()->scene()) scene->addChild(screen, z);
}
