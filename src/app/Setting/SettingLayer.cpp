#include "app/Setting/SettingLayer.h"

#include <cmath>
#include <string>
#include <vector>

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/HeadInformation/CodeRewardLayer.h"
#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/IconPath.h"
#include "app/KearaUI/AccountSettingLayer.h"
#include "app/KearaUI/FaqPage.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/public/CTButtonTalk.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/ProfileTexts.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const Offer offer(Ways::settings, opens<SettingLayer>);

constexpr int settingsPage = 38;
constexpr std::int64_t helpZ = 1000;
constexpr Rect ringArea{-88, -88, 176, 176}, frameMiddle{32, 32, 16, 16};
constexpr double frameGap = 9, captionGap = 8, beforeTheDoor = -190, besideTheDoor = 512, guideRoom = 154;
constexpr auto markers = "Image_leveltip", pushSwitch = "Image_pushtip";
constexpr auto markersKey = "UpLevelKey", pushKey = "Push_Message";

// Draws the controls that the help explains on top of its dark veil, in their usual places: the player's card with
// everything on it, the currency bar, and the two large buttons with rings around them. The main screen's other
// controls are hidden meanwhile.
class Limelight : public Node {
public:
    explicit Limelight(const Node& scene) {
        ring.load("UI/helpUI/BZ_light.png");
        frame.load("UI/helpUI/BZ_frame.png");
        card = scene.descendant("Image_name");
        if (card) {
            const auto show = [hud = Weak<Node>(card->parent()->parent())](bool shown) {
                if (hud) hud->setVisible(shown);
            };
            whileRunning(*this, [show] { show(false); }, [show] { show(true); });
            for (const auto& part : card->parent()->children())
                if (part.get() == card.get() || card->boundingBox().contains(part->position())) add(part.get(), false);
        }
        add(scene.descendant("FileNode_currency"), false);
        for (const char* button : {"Button_run", "Button_manadge"}) add(scene.descendant(button), true);
    }

    void visit(Renderer& renderer, const Affine&, double opacity) override {
        if (card && card->parent()) {
            const Rect box = card->boundingBox();
            const Rect round{box.x - frameGap, box.y - frameGap, box.width + 2 * frameGap, box.height + 2 * frameGap};
            frame.draw(renderer, card->parent()->toWorld(), round, frameMiddle, {}, opacity);
        }
        for (const auto& [control, ringed] : controls) {
            if (!control || !control->parent()) continue;
            if (ringed) ring.draw(renderer, Affine::translation(control->worldPosition()), ringArea, {}, {}, opacity);
            control->visit(renderer, control->parent()->toWorld(), opacity);
        }
    }

private:
    void add(Node* control, bool ringed) { controls.emplace_back(control, ringed); }

    std::vector<std::pair<Weak<Node>, bool>> controls;
    Weak<Node> card;
    Art ring, frame;
};

}  // namespace

SettingLayer::SettingLayer() {
    SDKCenter->reportPage(settingsPage);
    DyHeadIcon->SDKCenterData.reset();
    loadCentered(edition().accountInSettings ? "KearaUI/Node_setting_KE" : "MainUI/Node_setting");
    closesOn(tapOutside, atOnce);
    addVolumes();
    addSwitches();
    onTap(uimap["Button_help"], [this] { onEventHelp(); });
    if (edition().accountInSettings) initKoreaUI();

    onBackKey(*this, "SettingLayer", [this] { close(); });
    whenLeft([this] { getAccountType(); });  // goes back to the previous login if the account wasn't bound
}

void SettingLayer::addVolumes() {
    const auto bind = [this](std::string_view name, double volume, void (*change)(double)) {
        auto& slider = uimap.get<Slider>(name);
        slider.setPercent(std::round(volume * 100));
        slider.onSlide([&slider, change](Slider::Event) { change(slider.percent() / 100); });
    };
    bind("Slider_music", QvSound->getMusicVolume(), [](double volume) { QvSound->setMusicVolume(volume); });
    bind("Slider_sound", QvSound->getSoundVolume(), [](double volume) { QvSound->setSoundVolume(volume); });
}

// ---- switches ----

// A switch has two images, named by what a tap on them does: "off" shows while the switch is on.
void SettingLayer::showSwitch(std::string_view caption, bool on) {
    uimap[std::string(caption) + "off"].setVisible(on);
    uimap[std::string(caption) + "open"].setVisible(!on);
}

void SettingLayer::addSwitches() {
    const auto bind = [this](const std::string& caption, const std::function<void(bool)>& turn) {
        for (const bool on : {true, false}) {
            Widget& face = uimap.widget(caption + (on ? "open" : "off"));
            onTap(face, [turn, on] { turn(on); });
        }
    };
    showSwitch(markers, settings.getTruth(markersKey, true));
    bind(markers, [this](bool on) {
        showSwitch(markers, on);
        settings.set(markersKey, on);
        CTButtonTalk->CheckUpdataAdornForMap();
    });
    showSwitch(pushSwitch, settings.getTruth(pushKey, true));
    bind(pushSwitch, [this](bool on) { turnPushes(on); });
}

// If a push service keeps the player's choice, the switch changes only once the service has confirmed it.
void SettingLayer::turnPushes(bool on) {
    if (!pushes.isKnown()) return setPushes(on);
    pushes.change(on, [screen = Weak<SettingLayer>(this), on] {
        if (screen) screen->setPushes(on);
    });
}

void SettingLayer::setPushes(bool on) {
    showSwitch(pushSwitch, on);
    settings.set(pushKey, on);
    SDKCenter->setPushState(Push_Type::lunch, on);
}

// ---- help ----

void SettingLayer::onEventHelp() {
    const LayoutMap help = QVutil->createSceneNode("HelpUI/Node_mainhelp");
    const double right = size().width / 2, top = size().height / 2;
    help.root->setPosition(right, top);
    Node& scene = *Loop::current()->scene();
    const Node* corner = scene.descendant("Node_top_l");
    const double side = right - (corner ? corner->worldPosition().x : 0);  // the controls keep clear of a notch
    help["Image_top"].setPosition(-side, top);
    help["Image_bottom_l"].setPosition(-side, -top);
    help["Image_bottom_r"].setPosition(side, -top);
    // The middle caption stands between the lower ones, or above them if the gap is too narrow.
    const Rect left = help["Image_bottom_l"].boundingBox(), middle = help["Image_center"].boundingBox();
    const bool fits = help["Image_bottom_r"].boundingBox().x - left.right() > middle.width;
    help["Image_center"].setPosition(fits ? 0 : beforeTheDoor, fits ? left.y : left.top() + captionGap);
    if (!fits) {  // the captions are numbered, and above the others the middle one is step 2
        help.image("Image_center").load("UI/helpUI/word/BZ_02_above.png");
        help.image("Image_bottom_l").load("UI/helpUI/word/BZ_03_below.png");
    }
    help["Node_guide"].setPosition(std::min(side - guideRoom, besideTheDoor), 0);
    help["Node_head"].setPosition(0, top);
    help["Node_corner"].setPosition(side, top);
    Image& mask = help.image("Image_zhezhao");
    mask.setOwnSize(false);
    mask.setSize(size());
    onWayOut(mask, [root = help.root.get()] { root->removeFromParent(); });
    help.root->addChild(make<Limelight>(scene));
    scene.addChild(help.root, helpZ);
    removeFromParent();
}

// ---- the Korea edition ----

void SettingLayer::initKoreaUI() {
    uimap.text("Text_accountID").setText(std::to_string(RoleData->player_info.player_id));
    const std::string version = versionOf(UpdateFiles::manifest);
    uimap.text("Text_vernum").setText(version.empty() ? "" : "Ver.  " + version);
    onTap(uimap["Button_exchange"], [this] { addChild(make<CodeRewardLayer>()); });
    onTap(uimap["Button_gm"], [] { SDKCenter->onOpenReportUrl(faqPage()); });
    onTap(uimap["Button_setaccount"], [this] { changeAccount(); });
    koreaSetUIState(getAccountType());
    getKoreaPushState();
}

void SettingLayer::getKoreaPushState() {
    if (!PushService::isThere()) return;
    for (const char* face : {"off", "open"}) uimap[std::string(pushSwitch) + face].setVisible(false);
    pushes.ask([screen = Weak<SettingLayer>(this)](std::optional<bool> on) {
        if (on) settings.set(pushKey, *on);
        if (screen) screen->showSwitch(pushSwitch, settings.getTruth(pushKey, true));
    });
}

// Returns what the player's account is bound to. If a login was made only for binding, and the server hasn't confirmed
// it, goes back to the previous login.
ACCOUNT_BIND_TYPE SettingLayer::getAccountType() {
    if (const auto before = std::exchange(DyHeadIcon->SDKCenterData, std::nullopt))
        SDKCenter->SetSDKCenterData(*before);
    return DyHeadIcon->isTourists(SDKCenter->login);
}

void SettingLayer::koreaSetUIState(ACCOUNT_BIND_TYPE kind) {
    for (const auto& [badge, own] : {std::pair("Image_googleac", GOOGLE_TYPE), {"Image_facebookac", FACEBOOK_TYPE}}) {
        const LayoutMap words = QVutil->createMap(uimap[badge]);
        words["Image_word1"].setVisible(kind == own);
        words["Image_word2"].setVisible(kind != own);
    }
    const LayoutMap captions = QVutil->createMap(uimap["Button_setaccount"]);
    const std::string caption = kind == UN_BIND_TYPE ? "SZ_bangding" : "SZ_fanhuidenglu";
    captions.image("Image_word1").load("UI/kearaUI/word/" + caption + ".png");
    captions.image("Image_word2").load("UI/kearaUI/word/" + caption + "1.png");
}

void SettingLayer::updateBinding(const PlatformLogin& login) { koreaSetUIState(DyHeadIcon->isTourists(login)); }

void SettingLayer::changeAccount() {
    if (getAccountType() != UN_BIND_TYPE) return koreaLogoutEvent();
    addChild(make<AccountSettingLayer>([this](const PlatformLogin& login) { updateBinding(login); },
                                       [this] { onEventHelp(); }));
}

void SettingLayer::koreaLogoutEvent() {
    ask(Language->informationui.is_switch_account, [] { SDKCenter->onSDKLoginOut(); });
}
