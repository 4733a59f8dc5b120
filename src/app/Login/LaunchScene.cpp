#include "app/Login/LaunchScene.h"

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/HotUpdater/HotUpdater.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/KearaUI/loginAgreeLayer.h"
#include "app/Login/BackgroundLayer.h"
#include "app/Login/CreatePlayerLayer.h"
#include "app/Login/DeviceCode.h"
#include "app/Login/ServerListLayer.h"
#include "app/Login/TermsLayer.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/LoginEvents.h"
#include "app/models/OwnAccount.h"
#include "app/net/ErrorText.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/LoginTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "error_message.pb.h"

using namespace engine;

namespace {

constexpr std::int64_t screensZ = 1, dialogsZ = 20;
// The update's bar is at the feet of the dog and the cat in the picture, and higher up where the health advice is below
// the bar.
constexpr double updateHeight = 46, overTheAdvice = 26;
constexpr double unseenUpdate = 0.5;
constexpr double firstSight = 1.2;
constexpr double adviceHeight = 13;

}  // namespace

LaunchScene::LaunchScene() : View("LaunchScene"), background(BackgroundLayer::create()) {
    addChild(background.root);
    if (edition().advisesOnHealth) {  // in China, every game begins with advice on how to play healthily
        const LayoutMap advice = QVutil->createSceneNode("LoginUIall/LoginUIView_healthbg");
        advice.root->setPosition(size().width / 2, adviceHeight);
        addChild(advice.root);
    }

    on(QvEvent::SDKLoginSuccess, [this] { showServers(); });
    on(QvEvent::CreatePlayer, [this] { createPlayer(); });
    on(QvEvent::LoginSuccess, [this] { enterMainScene(); });
    // Begins in the second frame, so that nothing delays the first picture.
    whenEntered([this] { after(0, [this] { after(0, [this] { begin(); }); }); });
}

LaunchScene::~LaunchScene() = default;

// ---- consent ----

void LaunchScene::begin() {
    const bool twoTicks = edition().consent == Edition::Consent::withTwoTicks;
    const bool agreed = edition().consent == Edition::Consent::withTheName ||
                        (twoTicks ? loginAgreeLayer::isAgreed() : TermsLayer::isAgreed());
    if (agreed) return checkUpdate();
    // A new player sees the restaurant before the small print.
    after(firstSight, [this, twoTicks] {
        const auto goOn = [this] { checkUpdate(); };
        const Ref<Node> question =
            twoTicks ? Ref<Node>(make<loginAgreeLayer>(goOn)) : Ref<Node>(make<TermsLayer>(goOn));
        addChild(question, dialogsZ);
    });
}

// ---- update ----

void LaunchScene::checkUpdate() {
    update = QVutil->createSceneNode("LoginUIall/LoginUIView_update");
    update.root->setPosition(size().width / 2, updateHeight + (edition().advisesOnHealth ? overTheAdvice : 0));
    addChild(update.root, screensZ);
    // Shows the update's bar only after a moment: most checks find nothing, and are over before anybody could read it.
    update.root->run(sequence(hide(), delay(unseenUpdate), show()));
    updater = HotUpdater::create(
        {.getUpdateNode = [this]() -> LayoutMap& { return getUpdateNode(); }, .EnterGame = [this] { EnterGame(); }});
    updater->initHotUpdateManager();
    updater->checkUpdate();
    onTap(update["Button_update"], [this] { updater->checkUpdate(); });
}

void LaunchScene::EnterGame() {
    update.root->removeFromParent();
    fetchServerList();
}

// ---- servers ----

void LaunchScene::fetchServerList() {
    say(Language->loginui.login_waiting);
    ServerListLayer::fetch([self = Weak<LaunchScene>(this)](const Value& list) {
        if (!self || !self->isRunning()) return;
        self->serverList = list;
        list.isMap() ? self->logIn() : self->serverListFailed();
    });
}

void LaunchScene::serverListFailed() {
    offerAgain([this] { fetchServerList(); });
    ask(*this, Language->updater.msg_server_list_not_get, [this] { fetchServerList(); });
}

// ---- account and player ----

void LaunchScene::logIn() {
    say("");
    RoleData->machine_info = deviceCode();
    warnWhileDeviceCodeIsUnsafe();
    SDKCenter->onSDKLogin();
}

void LaunchScene::showServers() {
    OwnAccount::choose();
    if (servers) servers->removeFromParent();
    const auto layer = make<ServerListLayer>(serverList);
    servers = layer;
    addChild(layer, screensZ);
}

void LaunchScene::createPlayer() {
    if (naming) return;
    const auto layer = make<CreatePlayerLayer>();
    naming = layer;
    addChild(layer, dialogsZ);
    Loop::current()->dispatcher.letSee();
}

// Enters the main scene. If the game's tables differ from the server's, the player would see other prices than he pays,
// so this first looks for a remedy. If the server now offers an update that it didn't offer at the start, the game
// restarts to fetch it. So an update that couldn't be installed is not tried again. If there is no such update, the one
// in use may not belong to the server's tables: giveWayTo() puts it aside, and the game restarts. If that can't help,
// the game itself was built from another state: the player is told, and enters all the same.
void LaunchScene::enterMainScene() {
    const auto enter = [] { MyApp->enterScene("MainScene"); };
    if (!updater || RoleData->data_md5 == RoleData->sdata_md5) return enter();
    updater->askForNews([enter](bool hasNews) {
        if (!hasNews) {
            if (UpdateFolders::giveWayTo(RoleData->sdata_md5)) return MyApp->restart();
            return Alert->showInTurn(Language->updater.other_tables, AlertModule::TYPE_OK, [enter](bool) { enter(); });
        }
        Alert->showInTurn(error_message_string(wire::VERSION_TOO_OLD).value_or(""), AlertModule::TYPE_OK,
                          [](bool) { MyApp->restart(); });
    });
}

// ---- the line below the restaurant ----

void LaunchScene::say(std::string_view what) {
    background["Button_again"].setVisible(false);
    background.text("Text_status_N").setText(std::string(what));
}

void LaunchScene::offerAgain(std::function<void()> what) {
    say("");
    background["Button_again"].setVisible(true);
    onTap(background["Button_again"], std::move(what));
}
