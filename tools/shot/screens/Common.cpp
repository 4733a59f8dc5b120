// What many screens share: the currency bar, bubbles, the dialogue frame.

#include "../Screens.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/public/TopCurrencyNode.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

void addBar(double y, TopCurrencyNodeModule::Type type) {
    Node& scene = *Loop::current()->scene();
    const auto bar = TopCurrencyNode->initCurrencyNode(nullptr, type);
    bar.root->setPosition(scene.size().width / 2, scene.size().height - y);
    scene.addChild(bar.root);
}

const Screens common{
    {"TopCurrencyNode",
     [] {
         auto& player = RoleData->player_info;
         player.level = 2000;
         player.gold = 7'999'999'999, player.pink_diamond = 999'999, player.blue_diamond = 9'999'999;
         addBar(50, TopCurrencyNodeModule::NONE);
         player.gold = 9'999'999'999;
         Loop::current()->scene()->after(0.8, [] {
             RoleData->player_info.gold += 1500;
             QvEventCenter->DispichEvent(QvEvent::GCEchange);
         });
         addBar(230, TopCurrencyNodeModule::ADROND);
         addBar(410, TopCurrencyNodeModule::FRIEND);
     }},
};

}  // namespace
