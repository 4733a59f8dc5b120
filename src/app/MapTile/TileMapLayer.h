#pragma once

#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"
#include "app/MapTile/LoadingLayer.h"
#include "engine/scene/TileMap.h"
#include "engine/ui/Image.h"

// The restaurant itself. It is built in steps behind a loading screen: when the scene has opened, and again whenever
// the room's size or its decorations as a whole have changed.
class TileMapLayer : public engine::Node {
public:
    // The front corner of the room stands at `origin`.
    explicit TileMapLayer(engine::Vec2 origin);

private:
    struct Step;
    static const Step steps[];

    static std::size_t firstReloadStep();
    void initMyCTProp();
    void nextStep();
    void finish();

    // ---- the steps ----
    void initWallandFloor();
    void addScenery();
    void setTileLayerPos();
    void clearRoom();
    void setWallandFloor();
    void addFloors();
    void addFurniture();

    void add(const AdornRecord& record, int furniture_type);
    void shadeWalls();
    void placeSign();
    void addPreviewProp();
    static void findPlace(AdornNode& node);

    engine::Vec2 origin;
    engine::Ref<engine::TileMap> TileMapUI;
    TilePoint builtSize;
    LayoutMap streetNode, treeNode, neighbours, UpLevel_Tip;
    engine::Ref<engine::Node> wallShade = engine::make<engine::Node>();
    engine::Ref<engine::Image> Top_Sp;

    engine::Ref<LoadingLayer> loading;
    engine::Scheduler::Handle timer = engine::Scheduler::none;
    std::size_t step = 0, firstStep = 0;
    bool reloadOwed = false;
    int missing = 0;  // decorations that could not be made
};
