#include "app/HotUpdater/FaultScreen.h"

#include <stdexcept>

#include "app/HotUpdater/UpdateFolders.h"
#include "app/LayoutMap.h"
#include "app/ScreenLayer.h"
#include "app/public/ScreenShape.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

using namespace engine;

constexpr double frameWidth = 960;

void showFault(const std::string& report, const std::function<void()>& restart) {
    const LayoutMap map(layouts.build("GonggongUI/GenaralUIView_bug"));
    if (!map) throw std::runtime_error(report);
    map.text("Text_bug_N").setText(report);
    fitText(map.text("Text_bug_N"));
    onTap(map["Button_restart"], restart);
    onTap(map["Button_Clean"], [restart] {
        UpdateFolders::clear();
        restart();
    });
    const Size screen = Loop::current()->screenSize();
    map.root->setPosition(screen.width / 2, screen.height / 2);
    map.root->setScale(windowGrowth(screen, frameWidth));
    const auto scene = make<Node>();
    scene->setSize(screen);
    scene->addChild(map.root);
    Loop::current()->enterScene(scene);
}
