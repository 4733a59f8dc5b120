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
const ListShape shape{.cell = {480, 68}, .gap = 8};
constexpr double widestName = 240;  // so that the name ends before the player's level
constexpr double widestLevel = 36;

struct Row {
    adverts::Channel channel;
    FriendInfo who = {};  // only for the friends' channel
};
}  // namespace

AdShareLayer::AdShareLayer(int adId) : adId(adId) {
    loadCentered("AdvertisementUI/Node_adshare");
    closesOn("Button_guanbi", backKey, atOnce);

    uimap["Text_nobody"].setVisible(FriendData->friend_list.empty());
    std::vector<Row> rows{{adverts::world}, {adverts::group}};
    for (const FriendInfo& who : FriendData->friend_list) rows.push_back({adverts::friends, who});
    const auto fill = [this](const LayoutMap& cell, const Row& row) {
        for (const int channel : {adverts::world, adverts::group, adverts::friends})
            cell[formatText("Image_di%d", channel)].setVisible(channel == row.channel);
        const LayoutMap shown = QVutil->createMap(cell[formatText("Image_di%d", int{row.channel})]);
        if (row.channel == adverts::world) return showWorld(shown);
        row.channel == adverts::group ? showGroup(shown) : setFriendCellData(shown, row.who);
    };
    fillList(uimap["ScrollView_1"], "AdvertisementUI/Node_adfriend", rows, fill, shape);

    onTap(uimap["Button_out"], [this] { share(); });
    showReadiness();
    onSuccess<wire::SShardAD>(*this, [this] { dismiss(); });
}

void AdShareLayer::showShares(const LayoutMap& row, int channel, int limit) const {
    row.text("Text_time1").setText(formatText("(%d", DyAd->getShardTime(adId, channel)));
    row.text("Text_time2").setText(formatText("/%d)", limit));
}

void AdShareLayer::showWorld(const LayoutMap& row) {
    showShares(row, adverts::world, adverts::worldShares);
    row["Image_gou"].setVisible(toWorld);
    onTap(*row.root, [this, &tick = row["Image_gou"]] {
        if (DyAd->getShardTime(adId, adverts::world) >= adverts::worldShares)
            return MoveMessage->show(Language->activityui.activity_Share.share_max_num);
        tick.setVisible(toWorld = !toWorld);
        showReadiness();
    });
}

void AdShareLayer::showGroup(const LayoutMap& row) const {
    showShares(row, adverts::group, adverts::groupShares);
    onTap(*row.root, [] { MoveMessage->show(Language->adui.not_join_group); });
}

void AdShareLayer::setFriendCellData(const LayoutMap& row, const FriendInfo& who) {
    row.image("Image_head").load(headIconOf(who.icon));
    row.text("Text_name").setText(who.name);
    fitWidth(row.text("Text_name"), widestName);
    row.text("Text_playerlvl_M").setText(std::to_string(who.level));
    fitWidth(row.text("Text_playerlvl_M"), widestLevel);
    row["Image_gou"].setVisible(toFriends.contains(who.player_id));
    onTap(*row.root, [this, &tick = row["Image_gou"], id = who.player_id] {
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
