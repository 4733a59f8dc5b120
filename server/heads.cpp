// Head icons.
#include "server/heads.h"

#include <algorithm>

#include "server/heads_save.pb.h"
#include "server/lists.h"
#include "server/world.h"

namespace {

bool isUsable(const Visit& visit, const wire::HeadData& head) {
    return head.end_time() < 0 || head.end_time() > visit.game.now();
}

wire::SGetAllHeads getAllHeads(Visit& visit, const wire::CGetAllHeads&) {
    wire::SGetAllHeads reply;
    *reply.mutable_head_datas() = visit.player.heads();
    return reply;
}

wire::SSetIcon setIcon(Visit& visit, const wire::CSetIcon& request) {
    const auto& heads = visit.player.heads();
    const auto head = std::ranges::find(heads, request.icon(), &wire::HeadData::icon_id);
    if (head == heads.end() || !isUsable(visit, *head)) throw Refused{wire::NOT_OWNED};
    visit.player.mutable_info()->set_icon_id(request.icon());
    visit.tell(happened::LooksChanged{});
    return {};
}

// A player whose icon has ended gets the default one.
void dropEndedHeads(Visit& visit, const save::HeadTimeIsUp&) {
    auto& heads = *visit.player.mutable_heads();
    eraseIf(heads, [&](const auto& head) { return !isUsable(visit, head); });
    auto& info = *visit.player.mutable_info();
    if (std::ranges::count(heads, info.icon_id(), &wire::HeadData::icon_id)) return;
    info.set_icon_id(Default_headId);
    visit.tell(happened::LooksChanged{});
    wire::SChangeIcon change;
    change.set_icon_id(Default_headId);
    visit.push(change);
}

// Grants the icons of all pets and skins again at each login. Otherwise players would miss the icons of the pets with
// which everybody begins, and icons that an update has added.
void grantPortraits(Visit& visit, const happened::LoggedIn&) {
    for (const auto& pet : visit.player.pets()) grantPortrait(visit, pet.pet_id());
    for (const int skin_id : visit.player.skins()) grantPortrait(visit, skin_id);
}

const Domain domain("heads", [](Duties& duties) {
    duties.answer(getAllHeads);
    duties.answer(setIcon);
    duties.hear(dropEndedHeads);
    duties.hear(grantPortraits);
});

}  // namespace

void grantHead(Visit& visit, int icon_id, int seconds) {
    auto& heads = *visit.player.mutable_heads();
    auto head = std::ranges::find(heads, icon_id, &wire::HeadData::icon_id);
    if (head == heads.end()) {
        heads.Add()->set_icon_id(icon_id);
        head = heads.end() - 1;
    } else if (head->end_time() < 0) {
        return;
    }
    head->set_end_time(seconds < 0 ? -1 : std::max(head->end_time(), visit.game.now()) + seconds);
    if (seconds >= 0) visit.tellAt(head->end_time(), save::HeadTimeIsUp());
    wire::SNewHead change;
    *change.mutable_head_data() = *head;
    visit.push(change);
}

void grantPortrait(Visit& visit, int pet_or_skin_id) {
    if (visit.game.tables.st_head.find(pet_or_skin_id)) grantHead(visit, pet_or_skin_id, -1);
}
