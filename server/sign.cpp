// Signing in day by day, and gift codes. The groups of rewards of the days are those of st_sign_in and st_sign.
#include <algorithm>

#include "server/props.h"
#include "server/rewards.h"
#include "server/visit.h"
#include "sign.pb.h"

namespace {

struct Gift {
    const char* code;
    int prop_id, number;
};
constexpr Gift GIFTS[] = {{"WELCOME", GOLD, 10000}, {"WELCOME", BLUE_DIAMOND, 100}, {"DIAMOND", PINK_DIAMOND, 500}};
constexpr int ITEM = 5;  // kind of reward

// A code brings what all its rows name, once a player.
wire::SPackCodeReward packCodeReward(Visit& visit, const wire::CPackCodeReward& request) {
    auto& used = *visit.player.mutable_gift_codes();
    if (std::ranges::count(used, request.pack_code())) throw Refused{wire::ALREADY_DONE};
    wire::SPackCodeReward reply;
    for (const Gift& gift : GIFTS) {
        if (request.pack_code() != gift.code) continue;
        grant(visit, ITEM, gift.prop_id, gift.number);
        auto& reward = *reply.add_rewards();
        reward.set_reward_type(ITEM);
        reward.set_item_id(gift.prop_id);
        reward.set_number(gift.number);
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

}  // namespace

void answerSign(Answers& answers) {
    answers.add(packCodeReward);
    answers.add(getSiginInfo);
    answers.add(getSignInfo2);
}
