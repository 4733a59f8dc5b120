#include "app/Chat/ChatLayer.h"

#include "app/Chat/BarrageHelp.h"
#include "app/Chat/ChatContentNode.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/ChatTexts.h"
#include "chat.pb.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr const char* barrageKey = "is_show_barrage";
constexpr int chatPage = 15;
enum Report { chatOpened = 105, lineSent };

const Offer offer(Ways::chat, opens<ChatLayer>);

}  // namespace

ChatLayer::ChatLayer() {
    loadCentered("ChatUI/Node_chat");
    closesOn("Button_guanbi", backKey);
    showEffect();

    ScrollView& place = uimap.scroll("ScrollView_6");
    place.parent()->addChild(worldNode = make<ChatWorldContent>(place));
    place.parent()->addChild(societyNode = make<GuildChatContent>(place));
    place.removeFromParent();

    DyChat->is_show_barrage = settings.getTruth(barrageKey, true);
    uimap["Image_danmu_gou"].setVisible(DyChat->is_show_barrage);
    for (const char* part : {"Image_danmu_kuang", "Image_danmu"}) onTap(uimap[part], [this] { toggleBarrage(); });

    inputer.emplace(uimap["TextField_1"]);
    inputer->onSend(uimap["Button_unlock"],
                    [this] { isWroldLayer ? sendContentWorld() : MoveMessage->show(Language->not_open); });
    onTap(uimap["Image_shijie2"], [this] { selectTab(true); });
    onTap(uimap["Image_jituan2"], [this] { selectTab(false); });
    talkCd();
    selectTab(true);

    whenEntered([] {
        SDKCenter->reportPage(chatPage);
        SDKCenter->setEventInfo({}, chatOpened);
    });
    whenLeft([] { QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, true); });
}

void ChatLayer::dismiss() {
    inputer->closeKeyboard();
    close();
}

void ChatLayer::selectTab(bool world) {
    isWroldLayer = world;
    uimap["Image_shijie1"].setVisible(world);
    uimap["Image_jituan1"].setVisible(!world);
    worldNode->setVisible(world);
    societyNode->setVisible(!world);
    uimap["Node_empty"].setVisible(!world && DyChat->chatGuild.empty());
    if (!world) MoveMessage->show(Language->not_open);
    updatePlaceHolder();
}

void ChatLayer::toggleBarrage() {
    if (!isWroldLayer) return;
    const bool shown = DyChat->is_show_barrage = !DyChat->is_show_barrage;
    settings.set(barrageKey, shown);
    uimap["Image_danmu_gou"].setVisible(shown);
    shown ? BarrageHelp->showMsg() : BarrageHelp->hideMsg();
}

// ---- speaking ----

void ChatLayer::sendContentWorld() {
    if (RoleData->player_info.ct_level < chats::worldLevel) return MoveMessage->show(Language->chatui.chat_talk_level);
    if (DyChat->chatTime > 0) return MoveMessage->show(Language->chatui.chat_time(DyChat->chatTime));
    SDKCenter->setEventInfo({}, lineSent);
    wire::CSendToWorld request;
    inputer->takeLine(*request.mutable_chat_message());
    NetEngine->sendMessage(request, false);
}

void ChatLayer::talkCd() {
    DyChat->chatTime = 0;
    every(1, [this] {
        DyChat->chatTime = std::max(DyChat->chatTime - 1, 0);
        updatePlaceHolder();
    });
}

void ChatLayer::updatePlaceHolder() {
    const bool pauses = isWroldLayer && DyChat->chatTime > 0;
    inputer->setPlaceHolder(pauses ? Language->chatui.chat_time(DyChat->chatTime) : "");
}
