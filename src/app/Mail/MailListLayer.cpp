#include "app/Mail/MailListLayer.h"

#include <algorithm>

#include "app/Mail/MailDetailLayer.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/events/MailEvents.h"
#include "app/net/Replies.h"
#include "app/public/ErrMessage.h"
#include "app/public/MoveMessage.h"
#include "app/public/ServerTime.h"
#include "app/public/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "error_message.pb.h"
#include "mail.pb.h"

using namespace engine;

namespace {

using Mail = MailDataModule::Mail;

constexpr auto layerName = "MailListLayer";
constexpr double zoom = 1.25;  // of both panels
constexpr double Begin_X = 0, End_X = -210, slideTime = 0.3;
constexpr Vec2 detailPlace{215, -37};
constexpr std::int64_t detailZ = 9;
constexpr double rowHeight = 80;

constexpr std::int64_t day = 24 * 3600, keptDays = 7, keptDaysWithRewards = 30;

std::string getOverTime(const Mail& mail) {
    const auto kept = (mail.rewards.empty() ? keptDays : keptDaysWithRewards) * day;
    const auto left = kept - (ServerTime->getTime() - mail.time);
    if (left > 0 && left < day) return Language->mailui.last_day;
    return Language->mailui.remian_days(std::max<std::int64_t>(0, left / day));
}

template <class Request>
void request(const std::vector<int>& mail_ids) {
    Request message;
    message.mutable_mail_ids()->Add(mail_ids.begin(), mail_ids.end());
    NetEngine->sendMessage(message);
}

}  // namespace

MailListLayer::MailListLayer() : desk(make<Node>()) {
    desk->setPosition(size().width / 2, size().height / 2);
    desk->setScale(zoom);
    addChild(desk);
    uimap = QVutil->createSceneNode("MailUI/Node_mail");
    desk->addChild(uimap.root);

    onTap(uimap["Button_guanbi"], [this] { removeFromParent(); });
    QVutil->onButtonTwoImagTouchNormal(uimap.button("Button_sure"), [this](const TouchEvent&) { claimAll(); });
    QVutil->onButtonTwoImagTouchNormal(uimap.button("Button_cancel"), [this](const TouchEvent&) { deleteRead(); });
    hearReply<wire::SReadMail>(*this, [this](const auto& msg) { getReadCallback(msg); });
    hearReply<wire::SGetMailReward>(*this, [this](const auto& msg) { getOneTimeReadCallback(msg); });
    hearReply<wire::SDelMails>(*this, [this](const auto& msg) { removeReadMail(msg); });
    initMailInfo();

    MyApp->pushTopCloseLayer(layerName, [this](auto) {
        removeFromParent();
        return false;
    });
    whenLeft([] {
        if (MyApp) MyApp->popTopCloseLayer(layerName);
    });
    QVutil->windowShowEff(*uimap.root);
}

// ---- requests and their replies ----

void MailListLayer::claimAll() {
    const auto waiting = MailData->getOneForAllMailReward();
    if (waiting.empty()) return MoveMessage->show(Language->not_reward_get);
    request<wire::CGetMailReward>(waiting);
}

void MailListLayer::deleteRead() {
    const auto done = MailData->getReadMailID();
    if (!done.empty()) request<wire::CDelMails>(done);
}

void MailListLayer::getReadCallback(const wire::SReadMail& msg) {
    if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
    MailData->openMailCallback(msg.mail_id());
    OpenMailLayer(msg.mail_id());
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
}

void MailListLayer::getOneTimeReadCallback(const wire::SGetMailReward& msg) {
    if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
    if (!msg.mail_ids().empty()) MoveMessage->show(Language->get_succeed);
    MailData->claimRewards({msg.mail_ids().begin(), msg.mail_ids().end()});
    QvEventCenter->DispichEvent(QvEvent::getMailReward);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    initMailInfo();
}

void MailListLayer::removeReadMail(const wire::SDelMails& msg) {
    if (msg.mail_ids().empty()) return;  // refused
    MailData->removeMails({msg.mail_ids().begin(), msg.mail_ids().end()});
    if (open_mail_id && !MailData->getMailData(open_mail_id)) closeDetail();
    initMailInfo();
}

// ---- the list ----

void MailListLayer::initMailInfo() {
    auto& view = uimap.scroll("ScrollView_1");
    view.removeAllChildren();
    uimailMap.clear();
    const auto& mails = MailData->mail_list;
    uimap["Not_Mail_Image"].setVisible(mails.empty());
    const double height = std::max(view.size().height, rowHeight * static_cast<double>(mails.size()));
    view.setInnerSize({view.size().width, height});
    double y = height - rowHeight / 2;
    for (const Mail& mail : mails) {
        const LayoutMap row = createRow(mail);
        row.root->setPosition(view.size().width / 2, y);
        view.addChild(row.root);
        uimailMap.emplace(mail.mail_id, row);
        y -= rowHeight;
    }
    markOpenMail();
}

LayoutMap MailListLayer::createRow(const Mail& mail) {
    const LayoutMap row = QVutil->createCellNode("MailUI/Node_mail_list");
    const bool claimed = mail.status == MailDataModule::claimed;
    row["Image_weidu"].setVisible(mail.status == MailDataModule::unread);
    row["Image_yidu"].setVisible(mail.status != MailDataModule::unread);
    row["Image_yilingqu"].setVisible(claimed);
    row["Text_youjianqixian"].setVisible(!claimed);
    row.text("Text_youjianbt").setText(mail.title);
    fitText(row.text("Text_youjianbt"));
    row.text("Text_youjianriqi").setText(MailDataModule::getMailTimeString(mail.time));
    row.text("Text_youjianqixian").setText(getOverTime(mail));
    onTap(row["Image_xuanzhong"], [this, mail_id = mail.mail_id] {
        const Mail* tapped = MailData->getMailData(mail_id);
        if (!tapped) return;
        if (tapped->status != MailDataModule::unread) return OpenMailLayer(mail_id);
        wire::CReadMail request;
        request.set_mail_id(mail_id);
        NetEngine->sendMessage(request);
    });
    return row;
}

void MailListLayer::markOpenMail() {
    for (const auto& [mail_id, row] : uimailMap) {
        const bool open = mail_id == open_mail_id;
        Widget& bar = row.widget("Image_xuanzhong");
        bar.setOpacity(open ? 255 : 0);
        bar.setTouchEnabled(!open);
        if (!open) continue;
        row["Image_weidu"].setVisible(false);
        row["Image_yidu"].setVisible(true);
    }
}

// ---- the open mail ----

void MailListLayer::OpenMailLayer(int mail_id) {
    const Mail* mail = MailData->getMailData(mail_id);
    if (!mail) return;
    const bool sliding = open_mail_id && !mailDetailLayer;
    open_mail_id = mail_id;
    markOpenMail();
    if (mailDetailLayer) return mailDetailLayer->setOpenMailData(*mail);
    if (!sliding) slideTo(End_X, [this] { showDetail(); });
}

void MailListLayer::slideTo(double x, std::function<void()> done) {
    uimap.root->stop(slide);
    slide = uimap.root->run(sequence(moveTo(slideTime, {x, 0}), call(std::move(done))));
}

// Whichever mail was tapped last while the list moved aside.
void MailListLayer::showDetail() {
    const Mail* mail = MailData->getMailData(open_mail_id);
    if (!mail) return;
    const auto detail = make<MailDetailLayer>(*mail);
    detail->setPosition(detailPlace);
    desk->addChild(detail, detailZ);
    mailDetailLayer = detail;
}

void MailListLayer::closeDetail() {
    open_mail_id = 0;
    if (mailDetailLayer) mailDetailLayer->removeFromParent();
    slideTo(Begin_X, [] {});
}
