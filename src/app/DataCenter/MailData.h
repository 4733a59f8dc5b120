#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "rules/Reward.h"
#include "rules/formulas/Mails.h"

// The player's mails, in the order in which the server lists them. Mails that arrive later are added at the end.
class MailDataModule {
public:
    using Status = mails::Status;
    using enum mails::Status;
    struct Mail {
        int mail_id = 0;
        std::string title, sender;
        std::int64_t time = 0;  // when it was sent, in Unix seconds
        int status = unread;
        std::string context;
        std::vector<Reward> rewards;

        bool isToClaim() const { return mails::isToClaim(status, !rewards.empty()); }
        bool isDone() const { return mails::isDone(status, !rewards.empty()); }
    };
    std::vector<Mail> mail_list;

    void setMailList(std::vector<Mail> mails);
    // A mail that is already in the list stays as it is.
    void addNewMail(Mail mail);
    bool hasLateMails = false;  // mails were added whose place in the list only the server knows
    Mail* getMailData(int mail_id);

    // These three apply what the server has confirmed.
    void openMailCallback(int mail_id);
    void claimRewards(const std::vector<int>& mail_ids);
    void removeMails(const std::vector<int>& mail_ids);  // claimed ones go as well

    int checkRedPointNum() const;
    std::vector<int> getOneForAllMailReward() const;  // mails with rewards to claim
    std::vector<int> getReadMailID() const;           // mails that are read, with nothing to claim

    static std::string getMailTimeString(std::int64_t time);
};
inline Shared<MailDataModule> MailData;
