#include "Played.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/MailData.h"
#include "app/Menu/MaterialExistsShowLayer.h"
#include "app/QvExitTip.h"
#include "app/Ways.h"
#include "app/public/dialogs/Alert.h"
#include "engine/scene/Loop.h"

namespace {

TEST_F(Played, EscapeClosesWhatLiesInFrontAndEndsTheGameOnlyFromTheBareScreen) {
    const auto escape = [this] { pass(1), pressBack(), pass(1); };
    tap("Button_mail");
    tap("Button_sure");
    settle();
    const std::size_t letters = MailData->mail_list.size();
    std::optional<bool> answer;
    Alert->show("?", AlertModule::TYPE_YES_NO, [&](bool yes) { answer = yes; });

    escape();
    EXPECT_EQ(answer, false);
    EXPECT_TRUE(shows("Button_cancel"));
    escape();
    EXPECT_TRUE(canTap("Button_mail")) << seen();
    EXPECT_EQ(MailData->mail_list.size(), letters) << "the mailbox's Button_cancel deletes";
    Ways::offlineEarnings(100);
    escape();
    EXPECT_TRUE(canTap("Button_mail")) << "a popup that only tells is acknowledged";
    CTJianBaoData->Guke_Num = 5;
    CTJianBaoData->addJianBaoLayer();
    waitFor("Button_sure");
    escape();
    EXPECT_TRUE(canTap("Button_mail")) << "and so is the business report";
    ScreenLayer::open<MaterialExistsShowLayer>(0);
    escape();
    EXPECT_TRUE(canTap("Button_mail")) << "and the stock, whose OK stands beside its sorting";
    Ways::settings();
    tap("Button_help");
    escape();
    EXPECT_TRUE(canTap("Button_mail")) << "the help page is no screen of its own";

    escape();
    EXPECT_TRUE(QvExitTip::isShown());
    EXPECT_FALSE(engine::Loop::current()->hasEnded());
    pressBack();
    EXPECT_TRUE(engine::Loop::current()->hasEnded());
}

}  // namespace
