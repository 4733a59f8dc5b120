// Signing in day by day, and gift codes. The groups of rewards of the days are those of st_sign_in and st_sign.
#include <algorithm>

#include "server/rewards.h"
#include "server/sign_save.pb.h"
#include "server/world.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

struct Gift {
    const char* code;
    int prop_id, number;
};
constexpr Gift gifts[] = {
    {"WELCOME", PROP_GOLD_ID, 10000}, {"WELCOME", PROP_BLUE_DIAMOND_ID, 100}, {"DIAMOND", PROP_PINK_DIAMOND_ID, 500}};

// A code brings what all its rows name, once a player.
wire::SPackCodeReward packCodeReward(Visit& visit, const wire::CPackCodeReward& request) {
    auto& used = *visit.saved<save::GiftCodes>().mutable_used();
    if (std::ranges::count(used, request.pack_code())) throw Refused{wire::ALREADY_DONE};
    wire::SPackCodeReward reply;
    for (const Gift& gift : gifts) {
        if (request.pack_code() != gift.code) continue;
        grant(visit, *reply.add_rewards() = reward(RW_PROP, gift.prop_id, gift.number));
    }
    if (reply.rewards().empty()) throw Refused{wire::NOT_FOUND};
    *used.Add() = request.pack_code();
    return reply;
}

wire::SGetSiginInfo getSiginInfo(Visit&, const wire::CGetSiginInfo&) {
    wire::SGetSiginInfo reply;
    reply.set_sigin_id(1);
    return reply;
}

wire::SGetSignInfo2 getSignInfo2(Visit&, const wire::CGetSignInfo2&) {
    wire::SGetSignInfo2 reply;
    reply.set_sign_id(1);
    return reply;
}

const Domain domain("sign", [](Duties& duties) {
    duties.answer(packCodeReward);
    duties.answer(getSiginInfo);
    duties.answer(getSignInfo2);
});

}  // namespace
