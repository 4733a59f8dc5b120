#include "app/Ad/AdShareLayer.h"

#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/FriendData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/Replies.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/AdvertTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Adverts.h"

using namespace engine;

namespace {
const ListShape rows{.cell = {480, 68}, .gap = 8};
constexpr double widestName = 240;  // up to the level
constexpr double widestLevel = 36;
}  // namespace

AdShareLayer::AdShareLayer(int adId) : adId(adId) {
    loadCentered("AdvertisementUI/Node_adshare");
    closesOn("Button_guanbi", backKey, atOnce);

    const LayoutMap world = channelRow(adverts::world, adverts::worldShares);
    onTap(*world.root, [this, &tick = world["Image_gou"]] {
        if (DyAd->getShardTime(this->adId, adverts::world) >= adverts::worldShares)
            return MoveMessage->show(Language->activityui.activity_Share.share_max_num);
        tick.setVisible(toWorld = !toWorld);
        showReadiness();
    });
    onTap(*channelRow(adverts::group, adverts::groupShares).root,
          [] { MoveMessage->show(Language->adui.not_join_group); });
    uimap["Text_nobody"].setVisible(FriendData->friend_list.empty());
    fillList(
        uimap["ScrollView_1"], "AdvertisementUI/Node_adfriend", FriendData->friend_list,
        [this](const LayoutMap& row, const FriendInfo& who) { setFriendCellData(row, who); }, rows);

    onTap(uimap["Button_out"], [this] { share(); });
    showReadiness();
    onSuccess<wire::SShardAD>(*this, [this] { dismiss(); });
}

LayoutMap AdShareLayer::channelRow(int channel, int limit) const {
    const LayoutMap row = QVutil->createMap(uimap[formatText("Image_di%d", channel)]);
    row.text("Text_time1").setText(formatText("(%d", DyAd->getShardTime(adId, channel)));
    row.text("Text_time2").setText(formatText("/%d)", limit));
    return row;
}

void AdShareLayer::setFriendCellData(const LayoutMap& row, const FriendInfo& who) {
    row.image("Image_head").load(headIconOf(who.icon));
    row.text("Text_name").setText(who.name);
    fitWidth(row.text("Text_name"), widestName);
    row.text("Text_playerlvl_M").setText(std::to_string(who.level));
    fitWidth(row.text("Text_playerlvl_M"), widestLevel);
    row["Image_gou"].setVisible(toFriends.contains(who.player_id));
    onTap(row["Image_di3"], [this, &tick = row["Image_gou"], id = who.player_id] {
        if (!toFriends.erase(id)) toFriends.insert(id);
        tick.setVisible(toFriends.contains(id));
        showReadiness();
    });
}

void AdShareLayer::showReadiness() { uimap.widget("Button_out").setBright(toWorld || !toFriends.empty()); }

void AdShareLayer::share() {
    wire::CShardAD request;
    request.set_id(adId);
    if (toWorld) request.add_shard_datas()->set_channel(adverts::world);
    for (const int id : toFriends) {
        auto& target = *request.add_shard_datas();
        target.set_channel(adverts::friends);
        target.add_values(id);
    }
    if (!request.shard_datas().empty()) NetEngine->sendMessage(request);
}
