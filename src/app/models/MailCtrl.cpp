#include "app/DataCenter/MailData.h"
#include "app/Language.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MailEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/net/Bounds.h"
#include "app/public/dialogs/MoveMessage.h"
#include "mail.pb.h"

namespace {

MailDataModule::Mail mailFrom(const wire::MailInfo& from) {
    return {.mail_id = from.mail_id(),
            .title = from.title(),
            .sender = from.sender(),
            .time = from.time(),
            .status = from.status(),
            .context = from.context(),
            .rewards = rewardsOf(from.rewards())};
}

struct MailCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<MailCtrl>);

}  // namespace

void MailCtrl::init() {
    on<wire::SMailList>([](const wire::SMailList& msg) {
        if (msg.mail_list().empty()) return;
        std::vector<MailDataModule::Mail> mails;
        for (const auto& mail : msg.mail_list()) mails.push_back(mailFrom(mail));
        MailData->setMailList(std::move(mails));
    });
    on<wire::SNewMail>([](const wire::SNewMail& msg) {
        if (std::ssize(MailData->mail_list) >= longestList) return;
        MailData->addNewMail(mailFrom(msg.mail_info()));
        QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    });
    onSuccess<wire::SReadMail>([](const wire::SReadMail& msg) {
        MailData->openMailCallback(msg.mail_id());
        QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    });
    onSuccess<wire::SGetMailReward>([](const wire::SGetMailReward& msg) {
        if (!msg.mail_ids().empty()) MoveMessage->show(Language->get_succeed);
        MailData->claimRewards({msg.mail_ids().begin(), msg.mail_ids().end()});
        QvEventCenter->DispichEvent(QvEvent::getMailReward);
        QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    });
    on<wire::SDelMails>([](const wire::SDelMails& msg) {
        const bool refused = msg.mail_ids().empty();
        if (!refused) MailData->removeMails({msg.mail_ids().begin(), msg.mail_ids().end()});
    });
}
