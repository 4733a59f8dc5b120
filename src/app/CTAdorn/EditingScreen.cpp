#include "app/CTAdorn/EditingScreen.h"

#include <algorithm>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/RoleData.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"
#include "app/events/FurnitureEvents.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {
constexpr double widestGold = 124, widestOther = 80;
constexpr Color usual{90, 55, 34}, tooMuch{216, 40, 24};
constexpr double widestTitle = 112;  // the help button stands beside it
}  // namespace

EditingScreen::EditingScreen(std::string_view layout, int helpType) : ScreenLayer(clear) {
    load(layout);
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"], TopCurrencyNodeModule::ADROND);
    TopCurrencyNode->initMoneyTip(uimap["FileNode_moneytip"]);
    Node& title = uimap["Image_3"];
    title.setScale(std::min(1.0, widestTitle / title.size().width));
    addHelpButton(uimap["Node_top"], helpType, DyHelperModule::TOP_NODE_POS);

    closesOn("Button_guanbi");
    onTap(uimap["Button_3"], [this] {
        ask(*this, Language->furnitureui.speed_prop_save,
            [] { QvEventCenter->DispichEvent(QvEvent::SaveBtnCallfunc); });
    });
    on(QvEvent::GCEchange, [this] { showTotals(); });  // the restaurant goes on earning
    showTotals();

    whenEntered([] {
        TileMapListener->setTouchListener(true);
        TileMapListener->setTouchListenerOnMain(true);
        TileMapListener->resumeEventListener();
    });
    whenLeft([] {
        TileMapListener->setTouchListener(false);
        TileMapListener->setTouchListenerOnMain(false);
        TileMapListener->pauseEventListener();
    });
}

void EditingScreen::dismiss() {
    const auto& texts = Language->furnitureui;
    const std::string loss = CTAdornData->isChanged() ? "\n" + texts.keeps_saved_only : "";
    ask(*this, texts.close_prop_layer + loss, [this] { giveUp(); });
}

void EditingScreen::leaveEditing() {
    QvEventCenter->DispichEvent(QvEvent::resumeEventListener);
    QvEventCenter->DispichEvent(QvEvent::closeFurnitureLayer);
}

void EditingScreen::showTotals() const {
    const auto cost = FurnitureData->totalCost();
    const LayoutMap bar = QVutil->createMap(uimap["Image_moneybg"]);
    const auto show = [&](std::string_view name, std::int64_t total, double widest, bool isShort = false) {
        bar.text(name).setText(QVutil->getNumString(total));
        bar.text(name).setColor(isShort ? tooMuch : usual);
        fitWidth(bar.text(name), widest);
    };
    const auto& player = RoleData->player_info;
    show("Text_1", cost.gold, widestGold, player.gold < cost.gold);
    show("Text_pink", cost.pink_diamond, widestOther);
    show("Text_blue", cost.adorn_coin, widestOther, player.adorn_coin < cost.adorn_coin);
    TopCurrencyNode->updateMoneyTip(uimap["FileNode_moneytip"], cost.gold, cost.adorn_coin);
}
