#include "app/Login/TransferLayer.h"

#include "app/DataCenter/OwnRestaurants.h"
#include "app/Login/DeviceCode.h"
#include "app/MyApp.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/LoginTexts.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

std::string withoutBlanks(std::string text) {
    std::erase_if(text, [](unsigned char letter) { return letter <= ' '; });
    return text;
}

}  // namespace

TransferLayer::TransferLayer() {
    load("JapanUI/Node_iniheritanceUI");
    closesOn("Button_cancel", backKey);
    onTap(uimap["Button_sure"], [this] { confirm(); });
    showEffect();
}

void TransferLayer::confirm() {
    auto& field = uimap.get<TextField>("TextField_accountInput");
    field.closeKeyboard();
    code = withoutBlanks(field.text());
    if (code.empty()) return Alert->show(Language->loginui.inherit_error_code);
    if (settings.getText("user_id").empty()) return send();
    ask(*this, Language->loginui.inherit_instead, [this] { send(); });
}

void TransferLayer::send() {
    const std::string address = platform.global("origin_info")["inherit_code"].text();
    if (address.empty()) return Alert->show(Language->loginui.inherit_error_info);
    uimap.button("Button_sure").setEnabled(false);
    const std::string query = queryText({{"inherit_code", code}, {"machine_info", deviceCode()}});
    http.get(address + "?" + query, [self = Weak<TransferLayer>(this)](const HttpReply& reply) {
        if (self) self->answered(reply.status, reply.body);
    });
}

void TransferLayer::answered(int status, const std::string& body) {
    uimap.button("Button_sure").setEnabled(true);
    const auto& texts = Language->loginui;
    if (status != 200) return Alert->show(texts.inherit_error_server);
    const Value answer = fromJson(body).value_or(Value());
    const std::string user_id = answer["user_id"].text();
    if (answer["ret"].integer(-1) != 0 || user_id.empty()) return Alert->show(texts.inherit_fail);

    OwnRestaurants::forget();
    OwnRestaurants::remember(static_cast<int>(answer["server_id"].integer()));
    settings.set("user_id", user_id);
    settings.flush();  // the other device has no way back any more
    Alert->present(
        {.msg = texts.inherit_success, .callback = [](bool) { MyApp->restart(); }, .inTurn = true, .glad = true});
}
