// What many screens share: the currency bar and bubbles.

#include "../Business.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvExitTip.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// A guest with what it thinks, as the restaurant shows it.
void addGuest(double fromMiddle, int guest, const char* layout, const char* icon, const char* hidden) {
    constexpr double near = 1.6;
    const auto figure = IconPath->loadCsrModle(guest);
    figure->play("stand01", Armature::Run::Looping);
    const Size screen = Loop::current()->screenSize();
    figure->setPosition(screen.width / 2 + fromMiddle, screen.height / 2 - 250);
    figure->setScale(near);
    const LayoutMap bubble = QVutil->createCellNode(layout);
    bubble.root->setPosition(0, 135);
    if (icon) bubble.image("Image_icon").load(icon);
    for (const char* name : {"Image_x", "Image_gou"})
        if (Node* mark = bubble.find(name); mark && (!hidden || std::string_view(hidden) == name))
            mark->setVisible(false);
    if (!icon) bubble.text("Text_1_M").setText(said("김치찌개가 우리 할머니 손맛이랑 똑같아요! 내일 또 올게요."));
    figure->addChild(bubble.root);
    Loop::current()->scene()->addChild(figure);
}

const Screens common{
    {"Bubbles",
     [] {
         const auto street = make<Image>("UI/gonggong/backdrop/distant_street.png");
         const Size screen = Loop::current()->screenSize();
         street->setSize(screen);
         street->setPosition(screen.width / 2, screen.height / 2);
         Loop::current()->scene()->addChild(street);
         addGuest(-470, 5001, "GonggongUI/Node_bubble", "UI/QpUI/QP_environment_good.png", "Image_x");
         addGuest(-260, 5002, "GonggongUI/Node_bubble", "UI/QpUI/QP_comfort_good.png", "Image_gou");
         addGuest(-50, 5004, "GonggongUI/Node_bubble", "UI/Icon/small_menu/20001.png", nullptr);
         addGuest(290, 7002, "GonggongUI/Node_qipao", nullptr, nullptr);
     }},
    {"QvExitTip",
     [] {
         enterSampleRestaurant();
         QvExitTip::onExit();
     }},
    {"TopCurrencyNode",
     [] {
         auto& player = RoleData->player_info;
         player.gold = 12'845'600, player.pink_diamond = 12'840, player.blue_diamond = 24'500;
         employSampleStaff(2, 2);
         enterSampleRestaurant();
         Loop::current()->scene()->after(0.8, [] {
             RoleData->player_info.gold += 1500;
             QvEventCenter->DispichEvent(QvEvent::GCEchange);
         });
     }},
};

}  // namespace
