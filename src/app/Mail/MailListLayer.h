#pragma once

#include <map>
#include <vector>

#include "app/DataCenter/MailData.h"
#include "app/ScreenLayer.h"

class MailDetailLayer;
namespace wire {
class SDelMails;
class SGetMailReward;
class SReadMail;
}  // namespace wire

// The mailbox: all mails in a list, which moves aside for the one that the player opens.
class MailListLayer : public ScreenLayer {
public:
    MailListLayer();

private:
    void claimAll();
    void deleteRead();
    void getReadCallback(const wire::SReadMail& msg);
    void getOneTimeReadCallback(const wire::SGetMailReward& msg);
    void removeReadMail(const wire::SDelMails& msg);

    void initMailInfo();
    LayoutMap createRow(const MailDataModule::Mail& mail);
    void OpenMailLayer(int mail_id);
    void markOpenMail();
    void slideTo(double x, std::function<void()> done);
    void showDetail();
    void closeDetail();

    engine::Ref<engine::Node> desk;  // holds the list and the open mail
    std::map<int, LayoutMap> uimailMap;
    int open_mail_id = 0;  // the mail beside the list, or the one that is about to show there
    engine::Weak<MailDetailLayer> mailDetailLayer;
    engine::Node::ActionHandle slide = engine::ActionRunner::none;
};
