#include "app/Mail/MailListLayer.h"

#include <algorithm>

#include "app/Mail/MailDetailLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/events/MailEvents.h"
#include "app/public/Replies.h"
#include "app/public/ScreenShape.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/CellHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Text.h"
#include "mail.pb.h"
#include "rules/formulas/Mails.h"

using namespace engine;

namespace {

using Mail = MailDataModule::Mail;

const Offer offer(Ways::mailbox, opens<MailListLayer>);

constexpr double Begin_X = 0, End_X = -192, slideTime = 0.3;
constexpr double titleWidth = 388, giftWidth = 62;
constexpr int giftsInARow = 2;
constexpr double tabletGrowth = 130;  // how much taller the list is on a tablet

std::string getOverTime(const Mail& mail) {
    const auto left = mails::endOf(mail.time, !mail.rewards.empty()) - ServerTime->getTime();
    if (left > 0 && left < secondsADay) return Language->mailui.last_day;
    return Language->mailui.remian_days(std::max<std::int64_t>(0, left / secondsADay));
}

// Shows the first gifts that wait in the mail, as far as there is room, and returns how many.
int showGifts(const LayoutMap& row, const Mail& mail) {
    const int shown =
        mail.status == MailDataModule::claimed ? 0 : std::min(giftsInARow, static_cast<int>(mail.rewards.size()));
    for (int place = 1; place <= giftsInARow; ++place) {
        Node& cell = row[numbered("FileNode_gift", place)];
        cell.setVisible(place <= shown);
        if (place > shown) continue;
        const Reward& gift = mail.rewards[static_cast<std::size_t>(shown - place)];
        CellHelper::setCell(QVutil->createMap(cell), gift.reward_type, gift.item_id, gift.number);
    }
    return shown;
}

template <class Request>
void request(const std::vector<int>& mail_ids) {
    Request message;
    message.mutable_mail_ids()->Add(mail_ids.begin(), mail_ids.end());
    NetEngine->sendMessage(message);
}

}  // namespace

MailListLayer::MailListLayer() {
    loadCentered("MailUI/Node_mail");
    if (isTablet(size())) stretch();
    closesOn("Button_guanbi", backKey, atOnce);
    onTap(uimap["Button_sure"], [this] { claimAll(); });
    onTap(uimap["Button_cancel"], [this] { deleteRead(); });
    on(QvEvent::getMailReward, [this] { showMails(); });
    onReply<wire::SNewMail>(*this, [this](const auto&) { showMails(); });
    onReply<wire::SMailList>(*this, [this](const auto&) { showMails(); });
    onReply<wire::SDelMails>(*this, [this](const auto&) { showMails(); });
    onSuccess<wire::SReadMail>(*this, [this](const auto& reply) { OpenMailLayer(reply.mail_id()); });
    showMails();
    showEffect();
    if (MailData->hasLateMails) NetEngine->sendMessage(wire::CMailList());  // touches are blocked until the reply
}

// ---- the list ----

void MailListLayer::stretch() {
    const auto move = [this](const char* name, double up) {
        uimap[name].setPosition(uimap[name].position() + Vec2{0, up});
    };
    for (const char* head : {"Image_biaotou", "Image_xinfeng", "Image_bt", "Button_guanbi"})
        move(head, tabletGrowth / 2);
    for (const char* foot : {"ScrollView_1", "Button_cancel", "Button_sure"}) move(foot, -tabletGrowth / 2);
    for (const char* grown : {"Image_di", "ScrollView_1"})
        uimap[grown].setSize({uimap[grown].size().width, uimap[grown].size().height + tabletGrowth});
    uimap.image("Image_lining").load("UI/mailUI/YJ_lining_tall.png");
}

void MailListLayer::showMails() {
    if (open_mail_id && !MailData->getMailData(open_mail_id)) closeDetail();
    const bool nothing = MailData->mail_list.empty();
    uimap["Not_Mail_Image"].setVisible(nothing);
    uimap.image("Image_postbox").load(nothing ? "UI/mailUI/YJ_postbox_empty.png" : "UI/mailUI/YJ_postbox.png");
    uimap.image("Image_postman").load(nothing ? "UI/mailUI/YJ_postman_idle.png" : "UI/mailUI/YJ_postman.png");
    uimap.widget("Button_sure").setBright(!MailData->getOneForAllMailReward().empty());
    uimap.widget("Button_cancel").setBright(!MailData->getReadMailID().empty());
    fillList(uimap["ScrollView_1"], "MailUI/Node_mail_list", MailData->mail_list,
             [this](const LayoutMap& row, const Mail& mail) { showRow(row, mail); });
}

void MailListLayer::showRow(const LayoutMap& row, const Mail& mail) {
    const bool claimed = mail.status == MailDataModule::claimed, open = mail.mail_id == open_mail_id;
    row["Image_weidu"].setVisible(mail.status == MailDataModule::unread);
    row["Image_yidu"].setVisible(mail.status != MailDataModule::unread);
    row["Image_yilingqu"].setVisible(claimed);
    row["Text_youjianqixian"].setVisible(!claimed);
    const int gifts = showGifts(row, mail);
    Label& title = row.text("Text_youjianbt");
    title.setText(mail.title);
    title.setArea({titleWidth - giftWidth * (claimed ? 1 : gifts), title.style().area.height});
    fitText(title);
    row.text("Text_youjianriqi").setText(MailDataModule::getMailTimeString(mail.time));
    row.text("Text_youjianqixian").setText(getOverTime(mail));
    row["Image_xuanzhong"].setOpacity(open ? 255 : 0);
    onTap(row["Image_xuanzhong"], [this, mail_id = mail.mail_id] { read(mail_id); });
}

// ---- requests ----

void MailListLayer::read(int mail_id) {
    const Mail* mail = MailData->getMailData(mail_id);
    if (!mail || mail_id == open_mail_id) return;
    if (mail->status != MailDataModule::unread) return OpenMailLayer(mail_id);
    wire::CReadMail request;
    request.set_mail_id(mail_id);
    NetEngine->sendMessage(request);
}

void MailListLayer::claimAll() {
    const auto waiting = MailData->getOneForAllMailReward();
    if (waiting.empty()) return MoveMessage->show(Language->not_reward_get);
    request<wire::CGetMailReward>(waiting);
}

void MailListLayer::deleteRead() {
    const auto done = MailData->getReadMailID();
    if (!done.empty()) request<wire::CDelMails>(done);
}

// ---- the open mail ----

void MailListLayer::OpenMailLayer(int mail_id) {
    const Mail* mail = MailData->getMailData(mail_id);
    if (!mail) return;
    const bool sliding = open_mail_id && !mailDetailLayer;
    open_mail_id = mail_id;
    showMails();
    if (mailDetailLayer) return mailDetailLayer->setOpenMailData(*mail);
    if (!sliding) slideTo(End_X, [this] { showDetail(); });
}

// Shows the mail that was tapped last while the list was moving aside.
void MailListLayer::showDetail() {
    const Mail* mail = MailData->getMailData(open_mail_id);
    if (!mail) return;
    const auto detail = make<MailDetailLayer>(*mail);
    uimap["Node_detail"].addChild(detail);
    mailDetailLayer = detail;
}

void MailListLayer::closeDetail() {
    open_mail_id = 0;
    if (mailDetailLayer) mailDetailLayer->removeFromParent();
    slideTo(Begin_X);
}

void MailListLayer::slideTo(double x, std::function<void()> done) {
    Node& list = uimap["Node_list"];
    list.stopAllActions();
    list.run(sequence(moveTo(slideTime, {x, 0}), call(std::move(done))));
}
