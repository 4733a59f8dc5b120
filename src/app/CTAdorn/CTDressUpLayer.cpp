// An editing is the time in which the player arranges the restaurant. It has two screens: this one around the map, and
// Furniture/FurnitureLayer over it. The ring (CTChangeCircle) works on one piece. Furniture/Decorating.cpp opens both
// screens, and TileMapLayer::addPreviewProp puts a new piece down. Everything happens on the client until it is saved:
// CTAdornData notes what has changed, and FurnitureData holds the cart, in which every piece on the map without an id
// counts as one. FurnitureLayer saves for both screens: AdornSaving sends the cart together with the new places of the
// player's own pieces, and SNewAdorn brings the ids of what was bought. If the player leaves without saving, the map is
// rebuilt from the server's records. If the room grows meanwhile, that waits until the editing is saved or left.
#include "app/CTAdorn/CTDressUpLayer.h"

#include <algorithm>
#include <utility>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/QVutil.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/ShopEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/MapFrame.h"
#include "app/public/Requests.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

constexpr double totalsFromBottom = 20;
constexpr double totalsFromTop = 210;  // where the totals go while a ring needs their place
constexpr double barFromRight = 22;

// These functions empty a list before they take its pieces off the map. Otherwise every piece would search the list for
// itself, and have the rest put in order.

void CleanAllPropNode() {
    for (const auto& item : std::exchange(CTTileData->Prop_info, {})) CTAdornData->takeOffMap(*item->node);
}

void CleanAllFloorUI() {
    for (const auto& tile : std::exchange(CTTileData->floor_info, {})) CTAdornData->takeOffMap(*tile);
    CTTileData->retestPieces();
}

void CleanAllWallUINode() {
    for (const auto& paper : std::exchange(CTWallData->Wall_info, {})) CTAdornData->takeOffMap(*paper);
}

void CleanAllWallPropNode(bool keepDoor) {
    for (const auto& ornament : std::exchange(CTWallData->Wall_Prop_info, {})) {
        if (keepDoor && ornament->type_id == FURNITURE_DOOR) {
            CTWallData->Wall_Prop_info.push_back(ornament);
        } else {
            CTAdornData->takeOffMap(*ornament);
        }
    }
}

}  // namespace

CTDressUpLayer::CTDressUpLayer() : EditingScreen("MainUI/Node_arrange", SETTING_HELP), themeSets(uimap) {
    setTouchEnabled(false);
    uimap["Node_center"].setPosition(size().width / 2, totalsFromBottom);
    Node& plates = uimap["Node_right"];
    plates.setPosition(plates.position() - Vec2{awayFromCamera(size(), barFromRight), 0});
    MapFrame->add(uimap["Node_center"], Vec2{size().width / 2, size().height - totalsFromTop});
    for (const char* group : {"Node_top", "Node_right"}) MapFrame->add(uimap[group]);
    closesOn(backKey);
    onTap(uimap["Button_furniture"], [this] { TouchOpenZxLayer(); });

    const auto& texts = Language->adorn;
    bindClearing("Image_clearflower", texts.is_clear_adorn, [] {
        CleanAllWallPropNode(false);
        CleanAllPropNode();
    });
    bindClearing("Image_clearfloor", texts.is_clear_floor, CleanAllFloorUI);
    bindClearing("Image_clearwall", texts.is_clear_wall, [] {
        CleanAllWallPropNode(true);
        CleanAllWallUINode();
    });
    bindClearing("Image_all", texts.is_clear_adorn_deco, [] {
        CleanAllWallPropNode(false);
        CleanAllWallUINode();
        CleanAllPropNode();
        CleanAllFloorUI();
    });
    onTap(uimap["Image_showwall"], [this] { toggleFrontWalls(); });
    onTap(uimap["Image_showenvironment"], [this] { toggleNumbers(Nature::environment, CTTileData->Hj_Look_Key); });
    onTap(uimap["Image_showcomfort"], [this] { toggleNumbers(Nature::comfort, CTTileData->Ss_Look_Key); });
    CTTileData->ShowNatureFor(Nature::environment, CTTileData->Hj_Look_Key = true);
    CTTileData->ShowNatureFor(Nature::comfort, CTTileData->Ss_Look_Key = true);
    showToggles();

    on(QvEvent::UpdataDressUpLayer, [this] { UpdataDressUpLayer(); });
    on(QvEvent::UpdataThemeUIView, [this] { UpdataDressUpLayer(); });
    whenShown([] {
        if (FurnitureData->isShopData()) return;
        requests::shop(Adorn_Type);
    });
    whenLeft([] {
        CTTileData->Hj_Look_Key = CTTileData->Ss_Look_Key = false;
        CTTileData->CleanNatureForGird(true);
    });
    CTGuideManage->initGuideOnDressLayer(uimap, *this);
}

void CTDressUpLayer::CloseLayer() {
    CTTileData->closeRing();
    FurnitureData->clearShopCarData();
    CTAdornData->CancelPreviewData();
    leaveEditing();
}

void CTDressUpLayer::TouchOpenZxLayer() {
    CTTileData->closeRing();
    setVisible(false);
    QvEventCenter->DispichEvent(QvEvent::OpenFurnitureForDressUpLayer);
}

void CTDressUpLayer::CheckGuide() { QvEventCenter->DispichEvent(QvEvent::SaveBtnCallfunc); }

void CTDressUpLayer::bindClearing(std::string_view plate, const std::string& question, std::function<void()> clear) {
    onTap(uimap[plate], [this, question, clear = std::move(clear)] {
        ask(*this, question, [this, clear] {
            CTTileData->closeRing();
            clear();
            UpdataDressUpLayer();
        });
    });
}

// ---- what shows ----

void CTDressUpLayer::toggleFrontWalls() {
    CTTileData->closeRing();
    CTWallData->toggleFrontWalls();
    showToggles();
}

void CTDressUpLayer::toggleNumbers(Nature kind, bool& shown) {
    CTTileData->ShowNatureFor(kind, shown = !shown);
    showToggles();
}

void CTDressUpLayer::showToggles() const {
    const std::pair<const char*, bool> toggles[] = {{"Image_showwall", CTWallData->Down_Wall_See},
                                                    {"Image_showenvironment", CTTileData->Hj_Look_Key},
                                                    {"Image_showcomfort", CTTileData->Ss_Look_Key}};
    for (const auto& [plate, shown] : toggles) {
        for (const char* box : {"CheckBox_show", "CheckBox_word"})
            QVutil->createMap(uimap[plate]).get<CheckBox>(box).setSelected(!shown);
    }
}

void CTDressUpLayer::UpdataDressUpLayer() {
    showTotals();
    showToggles();  // a door that is put down brings its wall into sight
    QvEventCenter->DispichEvent(QvEvent::updateTipContent);
}
