#include "app/Spare/LotteryCards.h"

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/Language.h"
#include "app/PayUI/PayUIlayer.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/Countdown.h"
#include "app/public/QvSound.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "rules/Days.h"

using namespace engine;

namespace {

constexpr Vec2 magicEffectPlace{-3.56, 40.89}, redPointPlace{100, 80};
constexpr Color enoughColor{185, 207, 213}, shortColor{255, 0, 0};

void play(const CallScene& host, const CallScene::Draw& draw) {
    host.bttonEventData(draw);
    wire::CLottery request;
    request.set_lottery_type(draw.lottery_type);
    NetEngine->sendMessage(request, false);
}

// Runs the callback on a tap, unless the card has been cleared or a draw is playing.
void onClick(CallScene* const& host, Widget& widget, std::function<void()> callback) {
    widget.setTouchEnabled(true);
    onTapOnce(widget, [&host, callback = std::move(callback)] {
        if (host && host->call.isclick) callback();
    });
}

}  // namespace

void MagicNode::initUi(Node& node, CallScene& scene) {
    if (host) return;
    host = &scene;
    card = QVutil->createMap(node);
    scene.touchBox[2] = &card["Image_frame_light"];
    card.text("Text_one_cost").setText(std::to_string(scene.call.diamondDraw(ONCE).prop_number[0]));
    card.text("Text_ten_cost").setText(std::to_string(scene.call.diamondDraw(TEN).prop_number[0]));
    onClick(host, card.widget("Button_callOne"), [this] { callEvent(ONCE); });
    onClick(host, card.widget("Button_callTen"), [this] { callEvent(TEN); });
    QvEventCenter->RegisterEvent(QvEvent::FreeLotteryChange, this, [this] { updateCallTime(); });
    updateCallTime();
}

void MagicNode::clearMagic() {
    if (card) stopCountdown(card["Text_time"]);
    if (QvEventCenter) QvEventCenter->RemoveAllEvents(this);
    card = {};
    host = nullptr;
}

void MagicNode::updateCallTime() {
    const bool is_free = host->call.canFreeMagicCall;
    card["Text_one_cost"].setVisible(!is_free);
    card["Text_one_free_N"].setVisible(is_free);
    const std::int64_t untilMidnight = secondsADay - ServerTime->shiftedNow() % secondsADay;
    showCountdown(card.text("Text_time"), ServerTime->getTime() + (is_free ? 0 : untilMidnight), [this] {
        if (Node* free = card.find("free")) free->setVisible(true);
        if (Node* cost = card.find("oneCose")) cost->setVisible(false);
    });
}

void MagicNode::callEvent(int size) {
    const DyCall& call = host->call;
    if (size == ONCE && call.canFreeMagicCall) return play(*host, {1, "DIAMOND_FREE", card, "TX1", magicEffectPlace});
    if (!call.isDiamondEnough(size)) {
        QvSound->playUISound("UI_tishiying");
        return PayUIlayer::showCheck();
    }
    play(*host, {call.diamondDraw(size).take_number, size == ONCE ? "DIAMOND_ONCE" : "DIAMOND_TEN", card, "TX1",
                 magicEffectPlace});
}

void MaterialNode::initUi(Node& node, CallScene& scene) {
    clearMaterial();
    host = &scene;
    card = QVutil->createMap(node);
    weekday = ServerTime->dayOfToday();
    scene.touchBox[3] = &card["Image_frame_light"];
    for (std::size_t i = 0; i < scene.call.propid.size(); ++i) showItem(i);

    const auto describe = [this] { card.text("Text_callIllustrate").setText(host->call.materialDraw(weekday).info); };
    describe();
    card.image("Image_class").load(IconPath->getPropIcon(scene.call.rankWdy.at(weekday).item_id));
    onClick(host, card.widget("Image_class"), describe);

    onClick(host, card.widget("Button_call"), [this] { draw(); });
    redPoint = make<Image>(IconPath->getRedPintIcon());
    redPoint->setPosition(redPointPlace);
    redPoint->setVisible(scene.call.isMaterialEnough(weekday));
    card["Button_call"].addChild(redPoint);
}

void MaterialNode::clearMaterial() {
    if (redPoint) std::exchange(redPoint, {})->removeFromParent();
    card = {};
    host = nullptr;
}

void MaterialNode::showItem(std::size_t index) {
    const std::string slot = std::to_string(index + 1);
    const int item = host->call.propid[index], cost = host->call.materialDraw(weekday).prop_number[index];
    const auto held = [this, item] { return host->call.bag.itemNum(item, Item_Type::ITEM); };
    card.text("Text_have0" + slot).setText(std::to_string(held()));
    card.text("Text_have0" + slot).setColor(held() < cost ? shortColor : enoughColor);
    card.text("Text_cost0" + slot).setText(std::to_string(cost));
    Image& icon = card.image("Image_material_icon0" + slot);
    icon.load(IconPath->getPropIcon(item));
    onClick(host, icon, [=, this] {
        if (const PropRow* prop = ConfigData->st_prop.find(item)) card.text("Text_callIllustrate").setText(prop->desc);
        if (held() < cost) host->openStoreBuy(item);
    });
}

void MaterialNode::draw() {
    if (host->call.isMaterialEnough(weekday))
        return play(*host, {1, host->call.rankWdy.at(weekday).type, card, "TX2", card["Image_class"].position()});
    QvSound->playUISound("UI_tishiying");
    MoveMessage->show(Language->not_enough_metarial);
}
