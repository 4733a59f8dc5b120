#pragma once

#include "app/DataCenter/MailData.h"
#include "app/LayoutMap.h"
#include "engine/scene/Node.h"

// One mail, with what is attached to it.
class MailDetailLayer : public engine::Node {
public:
    explicit MailDetailLayer(const MailDataModule::Mail& mail);
    void setOpenMailData(const MailDataModule::Mail& mail);

private:
    void showClaim(const MailDataModule::Mail& mail);

    LayoutMap uimap;
    int mail_id = 0;
};
