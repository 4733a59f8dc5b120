// Items and currencies.
#include "server/props.h"

#include <algorithm>

#include "rules/ActivityFile.h"
#include "server/levels.h"
#include "server/world.h"

namespace {

constexpr std::int64_t maxCurrency = 999'999'999;

// The field of the player's record that counts the currency; nothing for an item.
const google::protobuf::FieldDescriptor* currencyField(int prop_id) {
    const auto field = [](const char* name) { return wire::PlayerInfo::descriptor()->FindFieldByName(name); };
    switch (prop_id) {
        case PROP_GOLD_ID:
            return field("gold");
        case PROP_PINK_DIAMOND_ID:
            return field("pink_diamond");
        case PROP_BLUE_DIAMOND_ID:
            return field("blue_diamond");
        case PROP_ZELK_COIN_ID:
            return field("zelk_coin");
        case PROP_ADORN_COIN_ID:
            return field("adorn_coin");
        case PROP_FRIEND_POINT:
            return field("friend_point");
        case PROP_AD_COIN:
            return field("ad_coin");
        default:
            return nullptr;
    }
}

void set(Visit& visit, int prop_id, std::int64_t count) {
    if (const auto* field = currencyField(prop_id)) {
        auto& info = *visit.player.mutable_info();
        info.GetReflection()->SetInt64(&info, field, count);
    } else {
        auto& props = *visit.player.mutable_props();
        auto item =
            std::find_if(props.begin(), props.end(), [=](const auto& prop) { return prop.prop_id() == prop_id; });
        if (item == props.end()) {
            props.Add()->set_prop_id(prop_id);
            item = props.end() - 1;
        }
        item->set_num(count);
    }
    wire::SPropChange change;
    change.mutable_prop_data()->set_prop_id(prop_id);
    change.mutable_prop_data()->set_num(count);
    visit.push(change);
}

wire::SGetAllProp getAllProp(Visit& visit, const wire::CGetAllProp&) {
    wire::SGetAllProp reply;
    *reply.mutable_prop_datas() = visit.player.props();
    return reply;
}

const Domain domain("props", [](Duties& duties) { duties.answer(getAllProp); });

}  // namespace

std::int64_t limit(const Tables& tables, const save::Player& player, int prop_id) {
    if (prop_id == ASSIGN_CHAPTER_EPTID) return maxCurrency;  // all points of a contest count
    if (!currencyField(prop_id)) return tables.constant("prop_num_max");
    return prop_id == PROP_GOLD_ID ? tables.st_player_lv.at(player.info().level()).gold_limit : maxCurrency;
}

std::int64_t owned(const Visit& visit, int prop_id) {
    const auto& info = visit.player.info();
    if (const auto* field = currencyField(prop_id)) return info.GetReflection()->GetInt64(info, field);
    for (const auto& prop : visit.player.props()) {
        if (prop.prop_id() == prop_id) return prop.num();
    }
    return 0;
}

std::int64_t roomFor(const Visit& visit, int prop_id) {
    if (prop_id == PROP_SCENE_EXP_ID || prop_id == PROP_EXP_ID) return maxCurrency;
    return std::max<std::int64_t>(limit(visit.game.tables, visit.player, prop_id) - owned(visit, prop_id), 0);
}

void give(Visit& visit, int prop_id, std::int64_t count) {
    if (prop_id == PROP_SCENE_EXP_ID) return gainSceneExp(visit, count);
    if (prop_id == PROP_EXP_ID) return gainExp(visit, count);
    const auto before = owned(visit, prop_id);
    const auto most = std::max(before, limit(visit.game.tables, visit.player, prop_id));
    set(visit, prop_id, std::clamp<std::int64_t>(before + count, 0, most));
}

void pay(Visit& visit, int prop_id, std::int64_t price) {
    const auto left = owned(visit, prop_id) - price;
    if (left >= 0) {
        set(visit, prop_id, left);
        if (price > 0) visit.tell(happened::Spent{prop_id, price});
        return;
    }
    if (prop_id == PROP_ADORN_COIN_ID || prop_id == PROP_AD_COIN) {
        pay(visit, PROP_PINK_DIAMOND_ID, -left);
        return pay(visit, prop_id, price + left);
    }
    if (!currencyField(prop_id)) throw Refused{wire::PROP_NOT_ENOUGH};
    if (prop_id == PROP_GOLD_ID) throw Refused{wire::GOLD_NOT_ENOUGH};
    const bool diamonds = prop_id == PROP_PINK_DIAMOND_ID || prop_id == PROP_BLUE_DIAMOND_ID;
    throw Refused{diamonds ? wire::DIAMOND_NOT_ENOUGH : wire::CURRENCY_NOT_ENOUGH};
}
