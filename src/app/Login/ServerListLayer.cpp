#include "app/Login/ServerListLayer.h"

#include <algorithm>

#include "app/DataCenter/OwnRestaurants.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/Login/GonggaoLayer.h"
#include "app/Login/TransferLayer.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/LoginEvents.h"
#include "app/models/OwnAccount.h"
#include "app/net/Bounds.h"
#include "app/net/NetEngine.h"
#include "app/public/QvFileUtils.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/public/boards/Showcase.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/LoginTexts.h"
#include "engine/Platform.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

constexpr std::int64_t tapZ = 1, panelZ = 2, supportZ = 9, blockerZ = 9;
constexpr double panelMargin = 58, buttonFromEdge = 16;
constexpr double rowHeight = 62;
constexpr Vec2 cleanPlace{112, 0}, transferPlace{112, -100};  // beside the column of the other buttons

std::vector<ServerInfo> serversIn(const Value& list) {
    std::vector<ServerInfo> servers;
    for (const auto& [key, record] : list["server"].map()) {
        const auto id = parseNumber(key);
        if (!id) continue;
        servers.push_back({static_cast<int>(*id), cutToBounds(record["name"].text()), record["ip"].text(),
                           static_cast<int>(record["port"].integer()),
                           static_cast<state_type>(record["state"].integer()), record["tj"].integer() == 1});
    }
    std::ranges::sort(servers, std::greater(), &ServerInfo::server_id);
    return servers;
}

void showServer(const LayoutMap& row, const ServerInfo& server) {
    row.text("Text_serverName").setText(server.name);
    constexpr const char* pictures[] = {"lianghao", "yongji", "baoman", "weihu"};
    const int state = static_cast<int>(server.state);
    const bool known = state >= 1 && state <= 4;
    row["Image_serverState"].setVisible(known);
    if (known)
        row.image("Image_serverState")
            .load(formatText("UI/LoginUI/word/change/login_word_%s.png", pictures[state - 1]));
}

}  // namespace

void ServerListLayer::fetch(std::function<void(const Value&)> then) {
    const std::string url =
        platform.global("origin_info")["manifest_base"].text() + std::string(QvFileUtils->server_list_filename);
    http.get(url, [then = std::move(then)](const HttpReply& reply) {
        const Value list = reply.status == 200 ? fromJson(reply.body).value_or(Value()) : Value();
        if (list["server"].map().empty()) return then({});
        files.write(QvFileUtils->getServerListPath(), reply.body);  // where the notice is read from
        then(list);
    });
}

ServerListLayer::ServerListLayer(const Value& server_list_data)
    : ScreenLayer(clear), servers(serversIn(server_list_data)) {
    Define->login_OK = true;
    preselect();
    buildTapLayer();
    buildEnterPanel();
    buildList();
    buildBlocker();
    if (preselected.state != state_type::free) whenEntered([this] { openNotice(); });
    on(QvEvent::LoginFailed, [this] { renew([] {}); });
}

void ServerListLayer::preselect() {
    if (servers.empty()) return;
    preselected = servers.back();
    std::vector<ServerInfo> recommended;
    std::ranges::copy_if(servers, std::back_inserter(recommended), &ServerInfo::recommended);
    if (!recommended.empty())
        preselected = recommended[static_cast<std::size_t>(randomBetween(0, std::ssize(recommended) - 1))];
    const auto last = std::ranges::find(servers, settings.getInteger("last_server"), &ServerInfo::server_id);
    if (last != servers.end()) preselected = *last;
    selected = preselected;
}

// Fetches the list again: a server that didn't answer may have moved or closed for a while, and one that was closed may
// be open again.
void ServerListLayer::renew(std::function<void()> then) {
    fetch([self = Weak<ServerListLayer>(this), then = std::move(then)](const Value& list) {
        if (!self || !self->isRunning()) return;
        if (auto now = serversIn(list); !now.empty()) self->servers = std::move(now);
        for (ServerInfo* known : {&self->preselected, &self->selected}) {
            const auto found = std::ranges::find(self->servers, known->server_id, &ServerInfo::server_id);
            if (found != self->servers.end()) *known = *found;
        }
        then();
    });
}

// ---- the two views ----

void ServerListLayer::buildTapLayer() {
    tapLayer = make<ScreenLayer>(clear);
    start = QVutil->createSceneNode("LoginUIall/LoginUIView_start");
    start.text("Text_wait_N").setText(Language->loginui.login_waiting);
    tapLayer->addChild(start.root);
    addChild(tapLayer, tapZ);

    Node& sign = start["Image_start"];
    sign.run(forever(sequence(eased(easeInOut, scaleTo(0.7, 1.06)), eased(easeInOut, scaleTo(0.7, 1)))));
    tapLayer->onTouch([this](const TouchEvent& event) {
        if (event.name != TouchEvent::moved)
            start.image("Image_start")
                .load(formatText("UI/LoginUI/launch/start_%d.png", event.name == TouchEvent::began ? 2 : 1));
        if (event.name == TouchEvent::ended) enter();
    });
    eachFrame([this](double) { refreshStart(); });
}

// Whether a tap can start the game. It can't between a tap and the server's answer.
bool ServerListLayer::isReady() const { return Define->login_OK && !RoleData->has_login && !blocker->isVisible(); }

void ServerListLayer::refreshStart() {
    start["Image_start"].setVisible(isReady());
    start["Text_wait_N"].setVisible(!isReady());
}

void ServerListLayer::buildEnterPanel() {
    enterPanel = QVutil->createSceneNode("LoginUIall/LoginUIView_enter");
    enterPanel.root->setPosition(panelMargin + awayFromCamera(size(), buttonFromEdge), size().height - panelMargin);
    addChild(enterPanel.root, panelZ);
    onTap(enterPanel["Button_change"], [this] { showList(true); });
    onTap(enterPanel["Button_notice"], [this] { openNotice(); });
    onTap(enterPanel["Button_changeAccount"], [this] {
        if (edition().transfersByCode) return openTransfer();  // the only way to another restaurant in this edition
        if (!SDKCenter->bridge) return MoveMessage->show(Language->loginui.no_other_account);
        SDKCenter->onSDKLoginOut();
    });
    if (platform.isPhone()) arrangeForPhones();
    addButton("GonggongUI/Node_cachecleanBtn", "Button_cacheclean", cleanPlace, [this] {
        ask(*this, Language->updater.ask_clean, [] {
            UpdateFolders::clear();
            MyApp->restart();
        });
    });
    if (edition().transfersByCode)
        addButton("JapanUI/Node_iniheritanceBtn", "Button_uniqueskill", transferPlace, [this] { openTransfer(); });
    QVutil->ignoreContentSizeImg(*enterPanel.root);
}

void ServerListLayer::openTransfer() const {
    if (!isReady()) return MoveMessage->show(Language->loginui.login_waiting);
    ScreenLayer::open<TransferLayer>();
}

void ServerListLayer::addButton(std::string_view layout, std::string_view button, Vec2 place,
                                std::function<void()> action) {
    const LayoutMap added = QVutil->createCellNode(layout);
    added.root->setPosition(place);
    enterPanel.root->addChild(added.root);
    onTap(added[button], std::move(action));
}

void ServerListLayer::arrangeForPhones() {
    if (edition().hasSupportButton) addSupportButton();
    if (!edition().choosesServers) {
        enterPanel["Button_notice"].setPosition(enterPanel["Button_change"].position());
        enterPanel["Button_change"].setVisible(false);
    }
    enterPanel["Button_changeAccount"].setVisible(!edition().accountInSettings && !edition().hasOnlyGuests);
    if (!edition().namesTestServer || !platform.global("info")["key"].isAbsent()) return;

    TextStyle style{.font = std::string(DEFAULT_FONT), .size = 18, .outlineColor = {80, 31, 12}, .outline = 2};
    auto name = make<Label>("Server Name:" + preselected.name, style);
    name->setAnchor({1, 0});
    name->setPosition(size().width - 54, 45);
    addChild(name, panelZ);
}

void ServerListLayer::addSupportButton() {
    const LayoutMap support = QVutil->createCellNode("JapanUI/Node_advisory");
    support.root->setPosition(enterPanel["Button_notice"].position());
    enterPanel.root->addChild(support.root, supportZ);
    onTap(support["Button_change"], [] {
        SDKCenter->onOpenReportUrl(formatText("%s?transid=%d", platform.global("origin_info")["support"].text(),
                                              settings.getInteger("player_id")));
    });
}

void ServerListLayer::buildList() {
    listLayer = make<ScreenLayer>(darkened);
    listLayer->setVisible(false);
    addChild(listLayer, panelZ);
    list = QVutil->createSceneNode("LoginUIall/LoginUIView_selectServer");
    list.root->setPosition(size().width / 2, size().height / 2);
    listLayer->addChild(list.root);
    list.widget("Image_bg").setTouchEnabled(true);
    list["ScrollView_select_server"].removeAllChildren();  // the layout's sample
    onWayOut(*listLayer, [this] { showList(false); });
    onWayOut(list["Button_closeSign"], [this] { showList(false); });

    showServer(list, preselected);
    list.widget("Image_serverStatusPicture").setTouchEnabled(true);
    onTap(list["Image_serverStatusPicture"], [this] { choose(preselected); });
}

void ServerListLayer::buildBlocker() {
    blocker = make<ScreenLayer>(clear);
    blocker->setVisible(false);
    onTap(*blocker, [] { MoveMessage->show(Language->loginui.login_waiting); });
    addChild(blocker, blockerZ);
}

void ServerListLayer::fillRows() {
    const auto fill = [this](const LayoutMap& row, const ServerInfo& server) {
        row["Image_nearby"].setVisible(OwnRestaurants::isOn(server.server_id));
        row.image("Image_nearby").load("UI/LoginUI/word/login_word_own.png");
        row["Image_serverStatusPicture"].setVisible(false);
        const bool isChosen = server.server_id == selected.server_id;
        row.image("Image_bg").load(formatText("UI/LoginUI/ctjs_dengluanniu_zikuang%d.png", isChosen ? 3 : 2));
        showServer(row, server);
        onTap(row["Image_bg"], [this, server] { choose(server); });
    };
    fillList(list["ScrollView_select_server"], "LoginUIall/LoginUIView_server", servers, fill,
             {.cell = {0, rowHeight}});
}

void ServerListLayer::showList(bool shown) {
    if (shown) fillRows();
    listLayer->setVisible(shown);
    enterPanel.root->setVisible(!shown);
    tapLayer->setVisible(!shown);
}

void ServerListLayer::choose(const ServerInfo& server) {
    selected = server;
    showList(false);
}

void ServerListLayer::openNotice() { ScreenLayer::open<GonggaoLayer>(); }

// ---- entering ----

void ServerListLayer::enter() {
    if (servers.empty()) return openNotice();
    if (!isReady()) return;
    settings.set("last_server", selected.server_id);
    if (selected.state != state_type::close) return enterSelected();
    blocker->setVisible(true);
    renew([this] {
        blocker->setVisible(false);
        if (selected.state == state_type::close) return Alert->show(Language->updater.msg_server_stop);
        enterSelected();
    });
}

void ServerListLayer::enterSelected() { edition().transfersByCode ? checkDevice() : connect(); }

void ServerListLayer::checkDevice() {
    const std::string address = platform.global("origin_info")["inherit_code"].text();
    if (address.empty()) return MoveMessage->show(Language->loginui.inherit_no_address);
    if (RoleData->user_id.empty()) return connect();
    blocker->setVisible(true);
    const std::string query = queryText({{"user_id", RoleData->user_id}, {"machine_info", RoleData->machine_info}});
    http.get(address + "?" + query, [self = Weak<ServerListLayer>(this)](const HttpReply& reply) {
        if (self && self->isRunning()) self->deviceChecked(reply.status, reply.body);
    });
}

void ServerListLayer::deviceChecked(int status, const std::string& body) {
    blocker->setVisible(false);
    if (status != 200) return MoveMessage->show(Language->loginui.login_server_connect_err);
    const auto answer = fromJson(body);
    const auto ret = answer ? (*answer)["ret"].integer(-1) : -1;
    if (ret != 0 && ret != 2) return Alert->show(Language->loginui.login_info_err);
    if (ret == 2) OwnAccount::forget();
    connect();
}

void ServerListLayer::connect() {
    Define->login_OK = false;
    RoleData->server_id = selected.server_id;
    RoleData->server_name = selected.name;
    RoleData->is_server_full = selected.state == state_type::full;
    NetEngine->connect(selected.ip, selected.port);
}
