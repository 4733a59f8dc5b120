#pragma once

#include "app/DataCenter/MailData.h"
#include "app/ScreenLayer.h"

class MailDetailLayer;

// The mailbox: all mails in a list, which moves aside for the one that the player opens.
class MailListLayer : public ScreenLayer {
public:
    MailListLayer();

private:
    void stretch();
    void showMails();
    void showRow(const LayoutMap& row, const MailDataModule::Mail& mail);

    void read(int mail_id);
    void claimAll();
    void deleteRead();

    void OpenMailLayer(int mail_id);
    void showDetail();
    void closeDetail();
    void slideTo(double x, std::function<void()> done = [] {});

    int open_mail_id = 0;  // the mail beside the list, or the one that is about to show there
    engine::Weak<MailDetailLayer> mailDetailLayer;
};
