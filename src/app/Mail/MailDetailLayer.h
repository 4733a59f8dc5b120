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
    void showRewards(const std::vector<MailDataModule::Reward>& rewards);

    LayoutMap uimap;
    engine::Ref<engine::Node> propGroup;
    int mail_id = 0;
};
