#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/PropData.h"
#include "engine/ui/Bars.h"
#include "rules/Ids.h"
#include "server/mails.h"
#include "server/mails_save.pb.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace testing;

namespace {

struct Mailbox : Played {
    void post(const Letter& letter) {
        server.happen(playerId(), [&](Visit& visit) { sendMail(visit, letter); });
        settle();
    }
    // Deletes all letters, including those of the first day.
    void emptyMailbox() {
        server.happen(playerId(), [](Visit& visit) { visit.saved<save::Mailbox>().clear_mails(); });
        MailData->setMailList({});
    }
    void press(const char* button) {
        tap(button);
        settle();
    }
    static std::vector<std::int64_t> waitingGold() {
        std::vector<std::int64_t> amounts;
        for (const auto& mail : MailData->mail_list)
            if (mail.isToClaim()) amounts.push_back(mail.rewards.at(0).number);
        return amounts;
    }
};

TEST_F(Mailbox, WhatCanBeClaimedStandsFirstThenTheNewest) {
    emptyMailbox();
    const std::vector gift{reward(RW_PROP, PROP_BLUE_DIAMOND_ID, 5)};
    const auto claim = [this] {
        tap("Button_mail");
        press("Button_sure");
        tap("Button_guanbi");
    };
    const auto titles = [this] { return texts("ScrollView_1/Text_youjianbt"); };
    post({"지난달 선물", "", gift});
    post({"어제 선물", "", gift});
    claim();
    post({"새 선물", "", gift});
    post({"새 소식", ""});
    for (const bool anew : {false, true}) {
        if (anew) restartClient();
        tap("Button_mail");
        settle();
        EXPECT_THAT(titles(), ElementsAre("새 선물", "새 소식", "어제 선물", "지난달 선물"));
    }
}

TEST_F(Mailbox, GoldBeyondThePurseWaitsInALetter) {
    emptyMailbox();
    std::int64_t most = 0;
    server.happen(playerId(), [&](Visit& visit) {
        most = limit(visit.game.tables, visit.player, PROP_GOLD_ID);
        ::give(visit, PROP_GOLD_ID, most - 300 - owned(visit, PROP_GOLD_ID));
    });
    post({"선물", "금화예요.", {reward(RW_PROP, PROP_GOLD_ID, 1000), reward(RW_PROP, PROP_BLUE_DIAMOND_ID, 5)}});
    const auto corks = RoleData->player_info.blue_diamond;
    tap("Button_mail");
    press("Button_sure");
    EXPECT_EQ(RoleData->player_info.gold, most);
    EXPECT_EQ(RoleData->player_info.blue_diamond, corks + 5);
    EXPECT_THAT(waitingGold(), ElementsAre(700));

    press("Button_sure");
    EXPECT_TRUE(showsText("지갑이 꽉 찼어요")) << seen();
    EXPECT_THAT(waitingGold(), ElementsAre(700));
    if (shows("Button_OK")) tap("Button_OK");
    give(PROP_GOLD_ID, -2000);
    press("Button_sure");
    EXPECT_EQ(RoleData->player_info.gold, most - 2000 + 700);
    EXPECT_THAT(waitingGold(), IsEmpty());
}

TEST_F(Mailbox, WhatTheRestaurantEarnsForAFullPurseWaitsInOneLetter) {
    const auto earn = [this](int gold) {
        server.happen(playerId(), [=](Visit& visit) { grant(visit, RW_PROP, PROP_GOLD_ID, gold); });
        settle();
    };
    server.happen(playerId(), [](Visit& visit) { visit.player.mutable_info()->set_level(50); });  // far from level 51
    earn(100'000'000);
    const auto waiting = MailData->mail_list.back().rewards.at(0).number;
    const auto letters = MailData->mail_list.size();
    tap("Button_mail");
    earn(300);
    EXPECT_EQ(MailData->mail_list.front().rewards.at(0).number, waiting + 300);

    endClient();
    jump(8 * hour);
    startClient();
    tapAt(middleOf(waitFor("Image_start")));
    waitFor("Text_mailed");
    const auto earned = MailData->mail_list.front().rewards.at(0).number - waiting - 300;
    EXPECT_GT(earned, 0);
    EXPECT_EQ(find<engine::DigitLabel>("AtlasLabel_gold").text(), "/" + std::to_string(earned));
    EXPECT_EQ(MailData->mail_list.size(), letters);
}

TEST_F(Mailbox, OfTwoEqualPrizesNoneIsLost) {
    constexpr int pet = 6010, recipe = 20010, skin = 600102;
    emptyMailbox();
    std::vector<wire::RewardItemData> prizes;
    for (const auto& [kind, id] : {std::pair(RW_HERO, pet), {RW_MENU, recipe}, {RW_ICON_RIM, skin}})
        prizes.insert(prizes.end(), 2, reward(kind, id, 1));
    server.happen(playerId(), [&](Visit& visit) { sendPrizes(visit, {"선물", "", prizes}); });
    settle();
    tap("Button_mail");
    press("Button_sure");

    const save::Player player = record();
    const auto owned = std::ranges::find(player.pets(), pet, &wire::PetData::pet_id);
    ASSERT_NE(owned, player.pets().end());
    EXPECT_EQ(owned->advance(), 1);
    const auto& row = *ConfigData->st_menu.find(recipe);
    EXPECT_EQ(PropData->getPropNums(int(row.menu_chip_id)), row.menu_chip_num);
    EXPECT_TRUE(showsText("이미 가지고 계신 선물이에요")) << "the second skin is made up for";
}

TEST_F(Mailbox, ALetterWhoseTimeEndsBeforeTheEyesCanStillBeReadAndDeleted) {
    emptyMailbox();
    post({"옛 편지", "일주일 동안 보관해요."});
    jump(8 * day);
    post({"새 소식", "방금 왔어요."});
    tap("Button_mail");
    for (const char* title : {"옛 편지", "새 소식"})
        tap(within(rowWith("ScrollView_1", title), "Image_xuanzhong")), settle();
    press("Button_cancel");
    EXPECT_FALSE(showsText("옛 편지"));
}

}  // namespace
