#include "server/domain.h"

#include <stdexcept>
#include <string_view>

#include "proto/Answers.h"

namespace {

// The function with which each domain registers, by the domain's name. The list is filled before main begins, and only
// read afterwards.
std::multimap<std::string, void (*)(Duties&)>& offers() {
    static std::multimap<std::string, void (*)(Duties&)> all;
    return all;
}

const std::string& nameOf(int number) { return wire::game_cmd::Id_Name(wire::game_cmd::Id(number)); }

// These replies have never had an error code: when the request is refused, the client reads them as "there is nothing".
// New replies must have a code.
constexpr std::string_view withoutCode =
    " SActiveList SChatData SCurTalkNpc SDelMails SFirstPack SGetADInfo SGetAllAdorn SGetAllHeads SGetAllMainMenu"
    " SGetAllMenu SGetAllPets SGetAllProp SGetDealerItemInfo SGetFriendInfo SGetMainSceneInfo SGetMallInfo"
    " SGetMission SGetRankList SGetRecommendFriends SGetResidentPayInfo SGetSelfDan SGetSelfRank SGetShopData"
    " SGetShopOddsInfo SGetSiginInfo SGetSignInfo2 SGetTeam SGetUUIDPayInfo SHeartBeat SMailList SNextStory"
    " SPayData SRemoveFriendChat SSendToGuild SSendToPlayer SSendToWorld SSetGuide SUpdateCustomer ";

void expectCode(const Duties::Answer& answer) {
    if (!answer.reply || answer.hasCode()) return;
    if (withoutCode.find(" " + nameOf(answer.reply) + " ") == withoutCode.npos)
        throw std::logic_error(nameOf(answer.reply) + " needs 'int32 ret = 1', or a refusal looks like success");
}

}  // namespace

Domain::Domain(const char* name, void (*offer)(Duties&)) { offers().emplace(name, offer); }

bool Duties::Answer::hasCode() const {
    return reply && wire::newMessage(reply)->GetDescriptor()->FindFieldByName("ret");
}

Duties::Duties() {
    for (const auto& [name, offer] : offers()) offer(*this);
}

Duties::Answer& Duties::newAnswer(const google::protobuf::Descriptor& request) {
    const int number = numberOnWire(request);
    if (answers.contains(number)) throw std::logic_error("two domains answer " + nameOf(number));
    Answer& answer = answers[number] = {{}, wire::answerTo(number), false};
    expectCode(answer);
    return answer;
}

const Duties::Answer* Duties::find(int number) {
    const auto found = answers.find(number);
    if (found != answers.end()) return &found->second;

    if (!wire::isRequest(number)) return nullptr;
    return &(answers[number] = {{}, wire::answerTo(number), false});
}

void Duties::tell(Visit& visit, std::type_index type, const void* event) const {
    const auto found = listeners.find(type);
    if (found == listeners.end()) return;
    for (const auto& listener : found->second) listener(visit, event);
}
