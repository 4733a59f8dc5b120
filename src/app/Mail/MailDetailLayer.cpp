#include "app/Mail/MailDetailLayer.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/MailEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CellHelper.h"
#include "app/public/EditionText.h"
#include "app/public/TextFit.h"
#include "app/public/TipNodeHelper.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "mail.pb.h"

using namespace engine;

namespace {

constexpr double senderWidth = 330;
constexpr double cellScale = 0.8, cellStep = 80 * cellScale;
constexpr Vec2 cellsPlace{-140, -85};
constexpr int cellsInRow = 5;

}  // namespace

MailDetailLayer::MailDetailLayer(const MailDataModule::Mail& mail)
    : uimap(QVutil->createSceneNode("MailUI/Node_mail_detail")) {
    addChild(uimap.root);
    uimap["Button_guanbi"].setVisible(false);
    QVutil->onButtonTwoImagTouchNormal(uimap.button("Button_sure"), [this](const TouchEvent&) {
        wire::CGetMailReward request;
        request.add_mail_ids(mail_id);
        NetEngine->sendMessage(request);
    });
    listenTo(*this, QvEvent::getMailReward, [this] {
        if (const auto* shown = MailData->getMailData(mail_id)) showClaim(*shown);
    });
    setOpenMailData(mail);
}

void MailDetailLayer::setOpenMailData(const MailDataModule::Mail& mail) {
    mail_id = mail.mail_id;
    Label& sender = uimap.text("Text_fajianren");
    sender.setText(Language->mailui.to_mail(mail.sender));
    fitWidth(sender, senderWidth);
    showFromTop(uimap.scroll("ScrollView_1"), uimap.text("Text_neirong"), mail.context);
    showRewards(mail.rewards);
    showClaim(mail);
}

void MailDetailLayer::showClaim(const MailDataModule::Mail& mail) {
    const bool claimed = mail.status == MailDataModule::claimed;
    Button& button = uimap.button("Button_sure");
    button.setVisible(!mail.rewards.empty());
    button.setTouchEnabled(!claimed);
    button.setBright(!claimed);
    const LayoutMap captions = QVutil->createMap(button);
    captions["Image_word1"].setVisible(!claimed);
    captions["Image_word2"].setVisible(false);
    captions["Image_word3"].setVisible(claimed);
}

void MailDetailLayer::showRewards(const std::vector<MailDataModule::Reward>& rewards) {
    if (propGroup) propGroup->removeFromParent();
    propGroup = make<Node>();
    propGroup->setPosition(cellsPlace);
    propGroup->setScale(std::min(1.0, double(cellsInRow) / std::max<double>(1, rewards.size())));
    uimap.root->addChild(propGroup);
    double x = 0;
    for (const auto& [type, id, number] : rewards) {
        const LayoutMap cell = CellHelper::createOneCell();
        CellHelper::setCell(cell, type, id, number);
        cell.root->setScale(cellScale);
        cell.root->setPosition(x, 0);
        propGroup->addChild(cell.root);
        TipNodeHelper->registItemTip(cell.image("Image_itemIcon"), {.tipType = type, .item_id = id, .nums = number});
        x += cellStep;
    }
}
