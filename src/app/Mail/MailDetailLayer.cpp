#include "app/Mail/MailDetailLayer.h"

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/MailEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/items/RewardCells.h"
#include "app/public/text/EditionText.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "mail.pb.h"

using namespace engine;

namespace {

constexpr double senderWidth = 308;
constexpr RewardRowShape attachments{.scale = 0.8, .gap = 4, .widest = 336};

}  // namespace

MailDetailLayer::MailDetailLayer(const MailDataModule::Mail& mail)
    : uimap(QVutil->createSceneNode("MailUI/Node_mail_detail")) {
    addChild(uimap.root);
    uimap["Button_guanbi"].setVisible(false);
    onTap(uimap["Button_sure"], [this] {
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
    showRewards(uimap["Node_rewards"], mail.rewards, attachments);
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
