#include "app/models/OwnAccount.h"

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/KoreaTexts.h"
#include "engine/Strings.h"
#include "engine/files/Settings.h"
#include "error_message.pb.h"
#include "login.pb.h"

using engine::settings;

namespace {

constexpr auto idKey = "user_id";
constexpr auto bindingKey = "binding";  // open, or the store's account that was refused
constexpr auto open = "open";

// Whether the device keeps the player's id. It keeps only a guest's, as nothing else leads back to him.
bool keepsId() {
    return edition().hasOnlyGuests ||
           (edition().bindsAccounts && SDKCenter->platform() == SDKCenterModule::japan_edition);
}

std::string nameOf(const PlatformLogin& store) { return store.platform + ' ' + store.RoleID; }

// Notes on the device how far a binding has come. Saves that at once, since the game may be ended while the store's
// screen covers it, or right after. False if saving fails.
bool note(const std::string& binding) {
    settings.set(bindingKey, binding);
    settings.save();
    return settings.isSaved(bindingKey);
}

// Since a binding began, the phone reports the store's account; until that is bound, the player stays the guest. If the
// phone reports any other account, that is the player's own choice.
void stayGuestWhileNotBound() {
    const std::string noted = settings.getText(bindingKey);
    if (noted.empty()) return;
    const PlatformLogin store = SDKCenter->login;
    const bool isOpen = noted == open && DyHeadIcon->isTourists(store) != UN_BIND_TYPE;
    if (!isOpen && noted != nameOf(store)) return settings.remove(bindingKey);
    const PlatformLogin guest = SDKCenter->guest();
    SDKCenter->SetSDKCenterData(guest);
    DyHeadIcon->SDKCenterData = guest;
    if (isOpen) DyHeadIcon->toBind = store;
}

}  // namespace

namespace OwnAccount {

void choose() {
    stayGuestWhileNotBound();
    const std::string kept = keepsId() ? settings.getText(idKey) : "";
    RoleData->user_id = kept.empty() ? SDKCenter->login.RoleID : kept;
    RoleData->platform = SDKCenter->platform();
}

void remember(const std::string& user_id) {
    if (user_id.empty()) return;
    RoleData->user_id = user_id;
    comeBackAs(user_id);
}

void comeBackAs(const std::string& user_id) {
    if (keepsId()) settings.set(idKey, user_id);
}

void forget() {
    RoleData->user_id.clear();
    comeBackAs("");
}

bool beginBinding() {
    const engine::Value before = settings.get(bindingKey);
    if (note(open)) return true;
    settings.set(bindingKey, before);
    return false;
}

void bind(const PlatformLogin& store) {
    DyHeadIcon->toBind = store;
    wire::CGuestBind request;
    request.set_platform(static_cast<int>(engine::parseNumber(store.platform).value_or(0)));
    request.set_user_id(store.RoleID);
    request.set_token(store.accessToken);
    NetEngine->sendMessage(request);
}

void finishBinding() {
    if (DyHeadIcon->toBind) bind(PlatformLogin(*DyHeadIcon->toBind));
}

void bindingAnswered(const wire::SGuestBind& answer) {
    constexpr int bound = 100, notBound = 200;
    const bool done = answer.ret() == wire::SUCCESS;
    SDKCenter->setUserInfo("", "", done ? bound : notBound);
    const auto guest = std::exchange(DyHeadIcon->SDKCenterData, std::nullopt);
    const PlatformLogin store = std::exchange(DyHeadIcon->toBind, std::nullopt).value_or(SDKCenter->login);
    if (done) {
        settings.set(idKey, "");
        settings.remove(bindingKey);
        return SDKCenter->SetSDKCenterData(store);  // the phone may have reported another login meanwhile
    }
    if (guest) SDKCenter->SetSDKCenterData(*guest);
    if (answer.ret() != wire::SERVER_ERROR) note(nameOf(store));
    if (answer.ret() != wire::PLAYER_EXISTS) return ErrMessage->show(answer.ret());
    ask(Language->KOREAUI.bound_elsewhere, [] {
        settings.remove(bindingKey);
        MyApp->restart();
    });
}

}  // namespace OwnAccount
