#include "ClientState.h"

#include <sstream>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyLeague.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/public/ServerTime.h"

namespace {

struct Notes {
    void operator()(const std::string& what, int id, const auto&... values) {
        std::ostringstream words;
        ((words << ' ' << values), ...);
        all[what + ' ' + std::to_string(id)] += words.str();
    }
    ClientState all;
};

void notePlayer(Notes& note) {
    const auto& me = RoleData->player_info;
    note("player", me.player_id, me.name, me.icon_id, me.level, me.exp, me.guide);
    note("restaurant", 0, me.ct_level, me.ct_exp, me.chapter_id, me.rating, me.Hot_num, CTTileData->Tile_M);
    for (const PropRow& prop : ConfigData->st_prop) note("item", prop.config_id, PropData->getPropNums(prop.config_id));
    for (const HeadRow& head : ConfigData->st_head) note("head", head.config_id, DyHeadIcon->isOwnHead(head.config_id));
    for (const MissionRow& row : ConfigData->st_mission) {
        const auto* mission = MissionData->getOneMissionData(row.mission_id);
        if (mission && !mission->is_get()) note("mission", row.mission_id, mission->cur_plan(), mission->is_finsh());
    }
    for (const auto& mail : MailData->mail_list) {
        const bool isKept = mails::endOf(mail.time, !mail.rewards.empty()) > ServerTime->getTime();
        if (isKept) note("mail", mail.mail_id, mail.title, mail.status);
    }
}

void noteKitchen(Notes& note) {
    for (const auto& [menu_id, recipe] : MenuData->unlockMenuData) {
        note("recipe", menu_id, recipe.level, recipe.exp, recipe.unlock_num, recipe.max_score, recipe.consignor);
        for (const auto& [slot, dish] : recipe.food_datas) {
            note("dishes of", menu_id, slot, dish.score, dish.name);
            for (const auto& material : dish.materials) note("dishes of", menu_id, material.id, material.number);
        }
    }
    for (const auto& [menu_id, entry] : MenuData->mainMenuData)
        note("on sale", menu_id, entry.gird_id, entry.sale_gold);
    // The start time only matters for ingredients that run out.
    for (const auto& [id, stock] : MenuData->materialData)
        note("material", id, stock.num, stock.num == MenuDataModule::forEver ? 0 : stock.time);
}

void noteStaff(Notes& note) {
    for (const auto& [row, pet] : PetData->getOwnData(PetDataModule::OWN_HAVE)) {
        const int id = pet->pet_id;
        note("pet", id, pet->level, pet->exp, pet->cur_capacity, PetData->getPetBreak(id), PetData->getPetSkin(id),
             PetData->getGuide(id), PetData->getAbility(id));
        for (const PetSkill& skill : pet->skill_datas) note("skills of", id, skill.skill_id, skill.x);
        for (const int learned : pet->notes) note("notes of", id, learned);
        for (const bool learned : pet->exclusive_skill) note("own skills of", id, learned);
    }
    for (const auto& skin : ConfigData->st_pet_skin) {
        if (PetData->isOwnPet(skin.config_id))
            note("skin", skin.skin_id, PetData->isOwnPetSkin(skin.config_id, skin.skin_id));
    }
    for (const StaffSlot& post : PetManagerData->PetTeam)
        note("post", post.gird_id, post.job, post.pet_data ? post.pet_data->pet_id : 0,
             post.pet_data ? post.pet_data->fidelity : 0);
}

void noteRoom(Notes& note) {
    for (const auto& [id, piece] : CTAdornData->OnMap_Adorn_Data)
        note("placed", id, piece.config_id, piece.level, piece.m, piece.n, piece.direction);
    for (const auto& [config_id, levels] : CTAdornData->OnBag_Adorn_Data) {
        for (const auto& [level, ids] : levels) {
            for (const int id : ids) note("stored", id, config_id, level);
        }
    }
}

void noteTown(Notes& note) {
    for (const auto& other : FriendData->friend_list)
        note("friend", other.player_id, other.is_send_friend_point, other.is_get_friend_point);
    note("friend points", 0, FriendData->My_Seed_Num, FriendData->My_Get_Num);
    note("league", DyLeague->infoData.theme_id, DyLeague->infoData.score, DyLeague->infoData.star);
    for (const AdRow& advert : ConfigData->st_ad)
        note("advert", advert.config_id, DyAd->runsUntil(advert.config_id).value_or(0));
    note("signed", 0, DyPersent->signData.sign_get, DyPersent->signKoreaData.signDayCount(),
         DyPersent->signKoreaData.full_reward);
    for (const MallRow& pack : ConfigData->st_mall) note("pack", pack.gift_id, DyPersent->purchasesLeft(pack));
    for (const int shop_id : {Material_Type, Relish_Type}) {
        for (const auto& [index, goods] : ShopData->offerOf(shop_id)) note("goods", goods.goods_id, goods.buy_num);
    }
    // Exchanges of an activity that has ended are left out: the client keeps them till the next login, but no screen
    // shows them.
    constexpr int rowsAnActivity = 100;
    for (const auto& [id, times] : DyActivity->propExchangeData) {
        if (times && std::ranges::count(DyActivity->getActiveIds(PROP_EXCHANGE), id / rowsAnActivity))
            note("exchange", id, times);
    }
}

}  // namespace

ClientState clientState() {
    Notes notes;
    for (const auto part : {notePlayer, noteKitchen, noteStaff, noteRoom, noteTown}) part(notes);
    return notes.all;
}

std::vector<std::string> differences(ClientState before, ClientState after) {
    for (const auto& [what, words] : after) before.try_emplace(what);
    std::vector<std::string> found;
    for (const auto& [what, words] : before) {
        if (after[what] != words) found.push_back(what + ":" + words + " ->" + after[what]);
    }
    return found;
}
