#include "app/MapTile/MainMapLayer.h"

#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapLayer.h"
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"

using namespace engine;

MainMapLayer::MainMapLayer() {
    const LayoutMap map = QVutil->createSceneNode("MainUI/Node_aMapbg");
    addChild(map.root);
    MainMapListener->initMap(map);
    TileMapListener->initOnHomeScene(map);
    map["Image_1"].addChild(make<TileMapLayer>(map["mapTileImage"].position()));
}
