// Signing in day by day. The groups of rewards are those of st_sign_in and st_sign.
#include "server/visit.h"
#include "sign.pb.h"

namespace {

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
    answers.add(getSiginInfo);
    answers.add(getSignInfo2);
}
