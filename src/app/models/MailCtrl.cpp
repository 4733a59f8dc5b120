#include "app/models/MailCtrl.h"

#include "app/DataCenter/MailData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "mail.pb.h"

namespace {

MailDataModule::Mail mailFrom(const wire::MailInfo& from) {
    MailDataModule::Mail mail{.mail_id = from.mail_id(),
                              .title = from.title(),
                              .sender = from.sender(),
                              .time = from.time(),
                              .status = from.status(),
                              .context = from.context(),
                              .rewards = {}};
    for (const auto& reward : from.rewards())
        mail.rewards.push_back({reward.reward_type(), reward.item_id(), reward.number()});
    return mail;
}

}  // namespace

void MailCtrl::init() {
    on<wire::SMailList>([](const wire::SMailList& msg) {
        if (msg.mail_list().empty()) return;
        std::vector<MailDataModule::Mail> mails;
        for (const auto& mail : msg.mail_list()) mails.push_back(mailFrom(mail));
        MailData->setMailList(std::move(mails));
    });
    on<wire::SNewMail>([](const wire::SNewMail& msg) {
        MailData->addNewMail(mailFrom(msg.mail_info()));
        QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    });
}
