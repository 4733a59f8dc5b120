// The panels below the row of cards. Their buttons apply to all players of a tab at once.
#include <algorithm>
#include <charconv>

#include "app/DataCenter/RoleData.h"
#include "app/Friend/FriendActions.h"
#include "app/Friend/FriendLayer.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/UTF8String.h"
#include "app/texts/FriendTexts.h"
#include "engine/ui/TextField.h"
#include "friend.pb.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr int longestKey = 10;
constexpr int refreshPause = 10;  // seconds
constexpr Color resting{100, 100, 100};
constexpr double captionY = 27, raisedCaptionY = 35;

const texts::Friends& text() { return Language->friend_; }

// Writes into `key` which player the typed text means: digits are an id, anything else is a name. Returns false if the
// text can't be used, after telling the player why.
bool getStrBool(const std::string& typed, auto& key) {
    const auto refuse = [](const std::string& why) { return MoveMessage->show(why), false; };
    const auto& own = RoleData->player_info;
    if (typed.empty()) return refuse(text().text_nil);
    if (UTF8String::len(typed) > longestKey) return refuse(text().error_id_name);
    if (typed.find_first_not_of("0123456789") != typed.npos) {
        key.set_name(typed);
        return typed != own.name || refuse(text().not_add_self);
    }
    int id = 0;
    if (std::from_chars(typed.data(), typed.data() + typed.size(), id).ec != std::errc())
        return refuse(text().not_find_friend);
    key.set_player_id(id);
    return id != own.player_id || refuse(text().not_add_self);
}

// Calls `submit` for the button beside the field, and for the Enter key in it.
void onSubmit(const LayoutMap& panel, void (*submit)(const std::string& typed)) {
    auto& field = panel.get<TextField>("TextField_1");
    const auto go = [&field, submit] { submit(field.text()); };
    onTap(panel["Button_add"], go);
    field.onEnterKey(go);
}

void search(const std::string& typed) {
    wire::CSearchFriend request;
    if (getStrBool(typed, request)) NetEngine->sendMessage(request);
}

void blacklist(const std::string& typed) {
    wire::CAddBlackList request;
    if (getStrBool(typed, *request.add_black_datas())) NetEngine->sendMessage(request);
}

void claimAll() {
    const int room = friendship::pointsADay - FriendData->My_Get_Num;
    auto ids = FriendData->checkFirendPoint();
    if (room <= 0) return MoveMessage->show(text().get_max_point);
    if (ids.empty()) return MoveMessage->show(text().not_get_point);
    if (std::ssize(ids) > room) ids.resize(room);
    claimPoints(ids);
}

void giveToAll() {
    FriendDataModule::Ids ids;
    for (const FriendInfo& player : FriendData->friend_list)
        if (!player.is_send_friend_point) ids.push_back(player.player_id);
    givePoints(ids);
}

}  // namespace

LayoutMap FriendLayer::panel(Tab of) const {
    constexpr const char* names[] = {"FileNode_friendship", "FileNode_add", "FileNode_apply", "FileNode_blacklistdel",
                                     "FileNode_del"};
    return QVutil->createMap(uimap[names[of - friendsTab]]);
}

// ---- friends ----

void FriendLayer::bindFriendsPanel() {
    const LayoutMap map = panel(friendsTab);
    onTap(map["Button_receive"], claimAll);
    onTap(map["Button_giveback"], giveToAll);
    onTap(map["Button_add"], [this] {
        FriendData->Local_Remove_Friend_Tab.clear();
        selectTab(deleteTab);
    });
}

void FriendLayer::UpdataFriendInfoView() {
    // Writes a count like "9/50", and lines up its parts from the caption's beginning.
    const auto count = [map = panel(friendsTab)](std::string_view caption, auto number) {
        const LayoutMap group = QVutil->createMap(map[caption]);
        group.text("Text_num1").setText(std::to_string(number));
        double x = 0;
        for (const char* part : {"Text_num1", "Text_num2", "Text_num3"}) {
            group[part].setPosition(x, group[part].position().y);
            x += group[part].size().width + 1;
        }
    };
    count("Image_frinum", FriendData->friend_list.size());
    count("Image_getpresent", FriendData->My_Get_Num);
    count("Image_givepresent", FriendData->My_Seed_Num);
}

void FriendLayer::bindDeletePanel() {
    const LayoutMap map = panel(deleteTab);
    onTap(map["Button_giveback"], [] {
        const auto& ticked = FriendData->Local_Remove_Friend_Tab;
        if (ticked.empty()) return MoveMessage->show(text().need_remove_firend);
        partFrom({ticked.begin(), ticked.end()});
    });
    onTap(map["Button_back"], [this] { selectTab(friendsTab); });
}

// ---- strangers ----

void FriendLayer::bindAddPanel() {
    const LayoutMap map = panel(addTab);
    onSubmit(map, search);
    onTap(map["Button_change"], [this] {
        showRefreshPause(refreshPause);
        NetEngine->sendMessage(wire::CGetRecommendFriends());
    });
    showRefreshPause(0);
    onTap(map["Button_applyall"], [this] {
        if (checkRoomForFriends() && !shownList().empty()) askFriendship(shownIds());
    });
}

void FriendLayer::showRefreshPause(int seconds) {
    Widget& button = panel(addTab).widget("Button_change");
    const LayoutMap map = QVutil->createMap(button);
    const bool waits = seconds > 0;
    button.setTouchEnabled(!waits);
    button.setTint(waits ? resting : Color{255, 255, 255});
    for (const char* caption : {"Image_word1", "Image_word2"})
        map[caption].setPosition(map[caption].position().x, waits ? raisedCaptionY : captionY);
    for (const char* label : {"Text_time", "Text_timebg"}) map[label].setVisible(waits);
    map.text("Text_time").setText(text().refresh_in(seconds));
    if (waits) button.after(1, [this, seconds] { showRefreshPause(seconds - 1); });
}

void FriendLayer::bindRequestsPanel() {
    const auto answerAll = [this](friendship::Answer answer) {
        if (shownList().empty()) return MoveMessage->show(text().not_friend_verify);
        answerRequests(shownIds(), answer);
    };
    const LayoutMap map = panel(requestsTab);
    onTap(map["Button_sure"], [answerAll] {
        if (checkRoomForFriends()) answerAll(friendship::accepted);
    });
    onTap(map["Button_reject"], [answerAll] { answerAll(friendship::refused); });
}

void FriendLayer::bindBlacklistPanel() {
    const LayoutMap map = panel(blacklistTab);
    onSubmit(map, blacklist);
    onTap(map["Button_out"], [this] {
        if (shownList().empty()) return MoveMessage->show(text().not_find_friend);
        forgiveIfSure(shownIds());
    });
}
