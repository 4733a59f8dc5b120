#include "app/DataCenter/MailData.h"

#include <algorithm>

#include "engine/Calendar.h"
#include "engine/Strings.h"

namespace {

using Mail = MailDataModule::Mail;

std::vector<int> idsOf(const std::vector<Mail>& mails, bool (Mail::*wanted)() const) {
    std::vector<int> ids;
    for (const Mail& mail : mails) {
        if ((mail.*wanted)()) ids.push_back(mail.mail_id);
    }
    return ids;
}

}  // namespace

void MailDataModule::setMailList(std::vector<Mail> mails) {
    mail_list = std::move(mails);
    hasLateMails = false;
}

void MailDataModule::addNewMail(Mail mail) {
    if (getMailData(mail.mail_id)) return;
    mail_list.push_back(std::move(mail));
    hasLateMails = true;
}

Mail* MailDataModule::getMailData(int mail_id) {
    const auto mail = std::ranges::find(mail_list, mail_id, &Mail::mail_id);
    return mail == mail_list.end() ? nullptr : &*mail;
}

void MailDataModule::openMailCallback(int mail_id) {
    Mail* mail = getMailData(mail_id);
    if (mail && mail->status == unread) mail->status = read;
}

void MailDataModule::claimRewards(const std::vector<int>& mail_ids) {
    for (const int mail_id : mail_ids) {
        Mail* mail = getMailData(mail_id);
        if (mail && mail->isToClaim()) mail->status = claimed;
    }
}

void MailDataModule::removeMails(const std::vector<int>& mail_ids) {
    std::erase_if(mail_list, [&](const Mail& mail) {
        return mail.status == claimed || std::ranges::count(mail_ids, mail.mail_id) > 0;
    });
}

int MailDataModule::checkRedPointNum() const {
    return static_cast<int>(std::ranges::count(mail_list, int{unread}, &Mail::status));
}

std::vector<int> MailDataModule::getOneForAllMailReward() const { return idsOf(mail_list, &Mail::isToClaim); }

std::vector<int> MailDataModule::getReadMailID() const { return idsOf(mail_list, &Mail::isDone); }

std::string MailDataModule::getMailTimeString(std::int64_t time) {
    const engine::Date date = engine::localDate(time);
    return engine::formatText("%d.%02d.%02d", date.year, date.month, date.day);
}
