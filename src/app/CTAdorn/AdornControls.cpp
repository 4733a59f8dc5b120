#include "app/CTAdorn/AdornControls.h"

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/FriendData.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {
constexpr std::int64_t tipZ = 5;  // over the pictures, under every mark of a fault
}

void selectOnTap(AdornNode& adorn, Widget& target) {
    target.setSwallow(false);
    onTap(target, [&adorn] {
        if (TileMapListener->Touch_Key) adorn.addCircleNode();
    });
}

void openRing(AdornNode& adorn) {
    if (adorn.isVisible()) return TileMapListener->addNodeTouch(adorn);
    CTTileData->closeRing();
}

void setUpLevelTip(AdornNode& adorn, bool shown, Vec2 place) {
    shown = shown && settings.getTruth("UpLevelKey", true) && !FriendData->isVisiting();
    Ref<Node>& arrow = adorn.UpLevel_TipUI;
    if (!arrow) {
        if (!shown) return;
        const LayoutMap tip = QVutil->createCellNode("MainUI/Node_leveltip");
        onTap(tip["Image_1"], [&adorn] {
            if (MainMapListener->takeTap()) adorn.addCircleNode();
        });
        arrow = tip.root;
        adorn.addChild(arrow, tipZ);
    }
    arrow->setPosition(place);
    arrow->setVisible(shown);
}

void showUpLevelTips(bool shown) {
    const auto show = [shown](const AdornNode& adorn) {
        if (adorn.UpLevel_TipUI) adorn.UpLevel_TipUI->setOpacity(shown ? 255 : 0);
    };
    for (const auto& item : CTTileData->Prop_info) show(*item->node);
    for (const auto& hanging : CTWallData->Wall_Prop_info) show(*hanging);
}
