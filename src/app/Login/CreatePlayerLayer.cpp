#include "app/Login/CreatePlayerLayer.h"

#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/net/NetEngine.h"
#include "app/public/Replies.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/text/EditionText.h"
#include "app/public/text/MsgParser.h"
#include "app/public/text/NameField.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr double heldScale = 0.9;
constexpr std::int64_t termsZ = 8;
constexpr int namePage = 6;

}  // namespace

CreatePlayerLayer::CreatePlayerLayer() {
    const bool withTerms = edition().consent == Edition::Consent::withTheName;
    loadCentered(withTerms ? "JapanUI/Node_key_JP" : "LoginUIall/Node_key");
    uimap.widget("Image_bg").setTouchEnabled(true);
    onWayOut(uimap["Button_guanbi"], [this] {
        uimap.get<TextField>("TextField_name").closeKeyboard();
        removeFromParent();
    });

    auto& dice = uimap.widget("Image_name_bg_0");
    dice.setVisible(!edition().restrictsNames);
    dice.setTouchEnabled(true);
    dice.countEachTap();
    dice.onTouch([this, &dice, scale = dice.scale().x](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) dice.setScale(event.name == TouchEvent::began ? scale * heldScale : scale);
        if (event.name == TouchEvent::ended) rollName(uimap.get<TextField>("TextField_name"));
    });

    initNameField(uimap, [this] { confirm(); });
    onTapOnce(uimap["Button_exchange"], [this] { confirm(); });
    if (withTerms) addTerms();

    onSuccess<wire::SCheckName>(*this, [this] { nameChecked(); });
    whenEntered([] { SDKCenter->reportPage(namePage); });
}

void CreatePlayerLayer::confirm() {
    auto& field = uimap.get<TextField>("TextField_name");
    field.closeKeyboard();
    name = field.text();
    if (edition().restrictsNames && !MsgParser->checkFoutlib(name)) return ErrMessage->show(wire::NAME_REFUSED);
    wire::CCheckName request;
    request.set_name(name);
    NetEngine->sendMessage(request);
}

void CreatePlayerLayer::nameChecked() {
    wire::CCreatePlayer request;
    request.set_name(name);
    request.set_icon_id(Default_headId);
    request.set_idfa(SDKCenter->getIDFA());
    if (const PlatformLogin& login = SDKCenter->login; !login.U9_channel.empty()) {
        auto& channel = *request.mutable_channel();
        channel.set_channel(login.U9_channel);
        channel.set_sub_channel(login.U9_subchannel);
        channel.set_plat(login.U9_plat);
        channel.set_udid(login.U9_uuid);
    }
    NetEngine->sendMessage(request);
}

// ---- terms ----

void CreatePlayerLayer::addTerms() {
    onTap(uimap["Button_guiyue"], [this] { showTerms(); });
    uimap.widget("Image_chosen").setTouchEnabled(true);
    onTap(uimap["Image_chosen"], [this] { accept(!accepted); });
    accept(false);
}

void CreatePlayerLayer::accept(bool accepted) {
    this->accepted = accepted;
    uimap["Image_gou"].setVisible(accepted);
    uimap.button("Button_exchange").setEnabled(accepted);
}

void CreatePlayerLayer::showTerms() {
    if (!terms) {
        terms = QVutil->createSceneNode("JapanUI/LoginUIView_userAgreement");
        terms.root->setPosition(size().width / 2, size().height / 2);
        addChild(terms.root, termsZ);
        terms.widget("Image_bg").setTouchEnabled(true);
        onWayOut(terms["Button_YES"], [this] { terms.root->setVisible(false); });
    }
    terms.root->setVisible(true);
    showFromTop(terms.scroll("ScrollView_1"), terms.text("Text_content"),
                editionText("terms") + "\n\n" + editionText("privacy"));
}
