// Rewards that only have to be claimed, and the gift shop.
#include "Owner.h"
#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/ShopData.h"
#include "mail.pb.h"
#include "pet.pb.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Shops.h"
#include "rules/formulas/SignIn.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

std::string tabOf(int active_type) { return "Tab_" + std::to_string(active_type); }

std::vector<const MissionRow*> finishedMissions(int mission_class) {
    std::vector<const MissionRow*> rows;
    for (const MissionRow& row : ConfigData->st_mission) {
        const auto* mission =
            row.mission_type == mission_class ? MissionData->getOneMissionData(row.mission_id) : nullptr;
        if (mission && mission->is_finsh() && !mission->is_get()) rows.push_back(&row);
    }
    return rows;
}

// Whether claiming brings anything: gold that has no room in a full purse stays in its mail.
bool canClaim(const MailDataModule::Mail& mail) {
    const auto& player = RoleData->player_info;
    const bool isPurseFull = player.gold >= ConfigData->st_player_lv.at(player.level).gold_limit;
    return mail.isToClaim() && std::ranges::any_of(mail.rewards, [=](const Reward& item) {
               return !isPurseFull || item.reward_type != RW_PROP || item.item_id != PROP_GOLD_ID;
           });
}

}  // namespace

void Owner::signIn() {
    if (!traits().signsInAmongEvents) {  // only the weekly sign-in, in the gift scene
        if (DyPersent->signData.sign_get) return;
        open("Button_present", "CheckBox_qd");
        touch("CheckBox_qd");
        touch("Button_sign");
        backToRestaurant();
        EXPECT_TRUE(DyPersent->signData.sign_get);
        return;
    }
    if (!DyPersent->isOpenMainSign()) return;
    for (const int type : {EVERY_DAY_SIGN, SEVEN_DAY_SIGN}) {
        open("Button_activity", tabOf(PROP_EXCHANGE));
        touch(tabOf(type));
        touch("Button_sign");
        backToRestaurant();
    }
    const auto& month = DyPersent->signKoreaData;
    ASSERT_TRUE(!DyPersent->isOpenMainSign() && DyPersent->signData.sign_get);
    if (month.signDayCount() < signin::fullRewardDays || month.full_reward) return;
    wire::CGetFullSign2 claim;
    claim.set_sign_day(*month.sign_days.rbegin());
    ask<wire::SGetFullSign2>(claim);
    backToRestaurant();
}

// Books what each mail brings, under the mail's title. Mails that bring nothing are read and deleted.
void Owner::readMail() {
    wire::CDelMails old;
    for (const auto& mail : std::vector(MailData->mail_list)) {
        if (!mail.rewards.empty()) continue;
        wire::CReadMail reading;
        reading.set_mail_id(mail.mail_id);
        ask<wire::SReadMail>(reading);
        old.add_mail_ids(mail.mail_id);
    }
    if (old.mail_ids_size()) NetEngine->sendMessage(old);
    settle();
    // For a prize that the owner already has, another mail brings its worth.
    for (int round = 0; std::ranges::any_of(MailData->mail_list, canClaim); ++round) {
        ASSERT_LT(round, 5) << "letters stay unclaimed";
        std::vector<MailDataModule::Mail> letters;
        std::ranges::copy_if(MailData->mail_list, std::back_inserter(letters), canClaim);
        const std::int64_t before = owned(PROP_GOLD_ID);
        open("Button_mail", "Button_cancel");
        touch("Button_sure");
        backToRestaurant();
        std::int64_t gold = owned(PROP_GOLD_ID) - before;  // the rest comes back in another mail
        for (const auto& mail : letters) {
            for (const Reward& item : mail.rewards) {
                if (item.reward_type != RW_PROP) continue;
                const bool isGold = item.item_id == PROP_GOLD_ID;
                const std::int64_t came = isGold ? std::clamp<std::int64_t>(gold, 0, item.number) : item.number;
                if (isGold) gold -= came;
                accounts["mail: " + mail.title][item.item_id].earned += came;
            }
        }
    }
}

void Owner::claimMissions() {
    const auto toClaim = [this](int mission_class) {  // a claim may open missions that are finished already
        const auto rows = finishedMissions(mission_class);
        for (const MissionRow* row : rows) everFinished.insert(row->mission_id);
        return rows;
    };
    const std::pair<int, const char*> tabs[] = {{MISSION_TYPE_MAIN, "CheckBox_mainline"},
                                                {MISSION_TYPE_LINE, "CheckBox_sideline"},
                                                {MISSION_TYPE_EVERY, "CheckBox_daily"},
                                                {MISSION_TYPE_WEEK, "CheckBox_weekly"}};
    for (const auto& [mission_class, tab] : tabs) {
        for (int claims = 0; !toClaim(mission_class).empty(); ++claims) {
            ASSERT_LT(claims, 50) << "mission " << finishedMissions(mission_class)[0]->mission_id << " stays unclaimed";
            open("Button_mission", "MissionLayer");
            touch(tab);
            tapIfThere("Button_get");  // unless a popup has taken the tap on the tab
            backToRestaurant();
        }
    }
    for (const int mission_class : {MISSION_TYPE_ECHIE, MISSION_TYPE_LIMIT}) {
        for (const MissionRow* row : toClaim(mission_class)) {
            wire::CGiveMission claim;
            claim.set_mission_class(mission_class);
            claim.set_mission_id(row->mission_id);
            ask<wire::SGiveMission>(claim);
            backToRestaurant();
        }
    }
}

void Owner::joinActivities() {
    open("Button_activity", tabOf(PROP_EXCHANGE));
    for (std::size_t tab = 0; tab < findAll(tabOf(TOTAL_CONSUME)).size(); ++tab) {
        touch(*findAll(tabOf(TOTAL_CONSUME))[tab]);
        settle();
        while (tapIfThere("Node_pages/Button_get")) pass(0.5);
    }
    backToRestaurant();

    const auto exchanges = DyActivity->getJsonData(DyActivity->isActivityOpen(PROP_EXCHANGE))->exchanges;
    for (const auto& row : exchanges) {
        const auto isSpare = [](const Reward& cost) { return canSpare(cost.item_id, 2 * cost.number); };
        if (!DyActivity->remaining(row) || !std::ranges::all_of(row.costs, isSpare)) continue;
        wire::CDealerItem exchange;
        exchange.set_id(row.Id);
        ask<wire::SDealerItem>(exchange);
        backToRestaurant();
    }
}

// In each sitting, buys one of each pack with tickets, gift boxes or recipe books, for no more than half of what he
// has.
void Owner::buyPacks() {
    for (const MallRow& pack : ConfigData->st_mall) {
        const int item = pack.item_id1;
        const bool wanted = item == ITEM_SUMMON_TICKET || shops::isOpenable(ConfigData->st_prop.at(item));
        if (!wanted || pack.res_level > me().ct_level || !DyPersent->purchasesLeft(pack) ||
            !canSpare(shops::currencyOf(pack), 2 * pack.price))
            continue;
        wire::CBuyMall purchase;
        purchase.set_shop_id(pack.shop_id);
        purchase.set_gift_id(pack.gift_id);
        ask<wire::SBuyMall>(purchase);
        backToRestaurant();
    }
}

void Owner::buySkins() {
    for (const auto& [index, goods] : ShopDataModule::Offer(ShopData->offerOf(Skin_Type))) {
        const ShopRow& terms = ConfigData->st_shop.at(Skin_Type, goods.goods_id);
        const int pet_id = pets::petOfSkin(terms.item_id);
        if (!PetData->isOwnPet(pet_id) || PetData->isOwnPetSkin(pet_id, terms.item_id) ||
            owned(terms.price_type) < terms.price)
            continue;
        buy(Skin_Type, index);
        EXPECT_TRUE(PetData->isOwnPetSkin(pet_id, terms.item_id)) << terms.item_id;
        wire::CSetPetSkin wear;
        wear.set_pet_id(pet_id);
        wear.set_skin_id(terms.item_id);
        ask<wire::SSetPetSkin>(wear);
        backToRestaurant();
    }
}

void Owner::openBoxes() {
    for (const PropRow& box : ConfigData->st_prop) {
        if (shops::isOpenable(box) && owned(box.config_id)) use(box.config_id, int(owned(box.config_id)));
    }
}
