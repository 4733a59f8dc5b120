#include "app/Bag/BagBoxGetLayer.h"

#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/events/ItemEvents.h"
#include "app/public/Replies.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/CellHelper.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Text.h"
#include "reward.pb.h"

BagBoxGetLayer::BagBoxGetLayer(BagData& bag, std::vector<Choice> box_choose_data)
    : bag(bag), choices(std::move(box_choose_data)) {
    loadCentered("BagUIall/BagUIView_item_Use");
    QVutil->onButtonTouch(uimap.widget("Button_use"), uimap["Image_use_press"], [this] { onUse(); });
    QVutil->onButtonTouch(uimap.widget("Button_cancel"), uimap["Image_cancel_press"], [this] { close(); });
    markWayOut(uimap["Button_cancel"]);
    onReply<wire::SGetCrystalBoxReward>(*this, [this](const auto& reply) {
        if (reply.ret() != wire::SUCCESS) {
            ErrMessage->show(reply.ret());
        } else if (!choices.empty()) {
            RewardTip->addToShow({choices[selected].reward});
            this->bag.box_id = 0;
            QvEventCenter->DispichEvent(QvEvent::useItem);
        }
        close();
    });
    selectImg(0);
    showEffect();
}

void BagBoxGetLayer::selectImg(int index) {
    selected = index;
    const auto fill = [this](const LayoutMap& cell, const Choice& choice, int place) {
        const auto& [type, id, number] = choice.reward;
        const auto item = CellHelper::setCell(CellHelper::initWithNode(cell["FileNode_reward"]), type, id, number);
        cell.text("Text_itemName_N").setText(item.name);
        cell["Image_select"].setVisible(place == selected);
        onTap(cell["Image_itemIcon"], [this, place] { selectImg(place); });
    };
    fillGrid(uimap["ScrollView_itemList"], "BagUIall/BagUIView_itemIcon_name", choices, fill,
             {.cell = {110, 126}, .across = 3, .scale = 0.87});
}

void BagBoxGetLayer::onUse() {
    if (choices.empty()) return MoveMessage->show(Language->bagui.not_select_item);
    wire::CGetCrystalBoxReward request;
    request.set_box_id(bag.box_id);
    request.set_number_id(choices[selected].number_id);
    NetEngine->sendMessage(request);
}
