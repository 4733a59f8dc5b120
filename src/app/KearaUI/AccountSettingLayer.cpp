#include "app/KearaUI/AccountSettingLayer.h"

#include "app/DataCenter/DyHeadIcon.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/LoginEvents.h"
#include "app/models/OwnAccount.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/KoreaTexts.h"
#include "login.pb.h"

namespace {

void logIn(ACCOUNT_BIND_TYPE store) {
    if (!SDKCenter->bridge) return MoveMessage->show(Language->KOREAUI.no_store_login);
    if (!OwnAccount::beginBinding()) return Alert->show(Language->KOREAUI.bind_no_room);
    store == GOOGLE_TYPE ? SDKCenter->onCallGoogleLoginUI() : SDKCenter->onCallFaceBookLoginUI();
}

}  // namespace

AccountSettingLayer::AccountSettingLayer(std::function<void(const PlatformLogin&)> bound, std::function<void()> help)
    : guest(SDKCenter->login) {
    loadCentered("KearaUI/Node_accountSetting_KE");
    closesOn(tapOutside, atOnce);
    onTap(uimap["Button_google"], [] { logIn(GOOGLE_TYPE); });
    onTap(uimap["Button_facebook"], [] { logIn(FACEBOOK_TYPE); });
    onTap(uimap["Button_help"], std::move(help));
    on(QvEvent::UpdateBinding, [this](const PlatformLogin& login) { updateBinding(login); });
    on(QvEvent::ReconnectSuccess, [this] { SendCGuestBindMessage(); });
    onSuccess<wire::SGuestBind>(*this, [this, bound = std::move(bound)] {
        bound(SDKCenter->login);
        dismiss();
    });
}

// Requests the binding to the store's account. Reconnects first, since the game was in the background during the
// store's login.
void AccountSettingLayer::updateBinding(const PlatformLogin& login) {
    DyHeadIcon->SDKCenterData = guest;  // the login to restore if no binding succeeds, however many are tried
    pending = login;
    if (!NetEngine->is_reconnecting) NetEngine->reconnect();
}

void AccountSettingLayer::SendCGuestBindMessage() {
    if (pending) OwnAccount::bind(*std::exchange(pending, std::nullopt));
}
