#pragma once

#include <map>

#include "app/DataCenter/DyPersent.h"
#include "app/ScreenLayer.h"

// The gift scene: the gift shop, the warehouse, the week's sign-in and the bonus for a first purchase, a tab each.
class PresentSceneLayer : public ScreenLayer {
public:
    // `page` is a DyPersentModule::Page, `shopTab` a GiftShopTab. 0 stands for the first.
    explicit PresentSceneLayer(int page = 0, int shopTab = 0);

    void dismiss() override;

private:
    void addTabs(int page);
    void checkBoxCallFunc(int page);
    engine::Ref<engine::Node> makePage(int page);
    void changeTopType();
    void updateRedPoints();

    LayoutMap bar;
    std::map<int, engine::Ref<engine::Node>> checkLayers;  // the pages opened so far
    int shownPage = 0;
    int shopTab;
};
