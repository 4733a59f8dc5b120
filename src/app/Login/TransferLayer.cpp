#include "app/Login/TransferLayer.h"

#include <cctype>

#include "app/DataCenter/OwnRestaurants.h"
#include "app/KearaUI/WaitingHttpLayer.h"
#include "app/Login/DeviceCode.h"
#include "app/MyApp.h"
#include "app/models/OwnAccount.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/NameField.h"
#include "app/texts/LoginTexts.h"
#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/files/Codecs.h"
#include "engine/files/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

// The code in its plain form: the keyboard may have written it in capitals, in full width or with blanks.
std::string plainCode(std::string_view typed) {
    std::string code;
    while (!typed.empty()) {
        char32_t letter = utf8::next(typed);
        if (letter >= U'！' && letter <= U'～') letter -= U'！' - U'!';
        if (letter < 128 && std::isalnum(static_cast<int>(letter))) code += static_cast<char>(std::tolower(letter));
    }
    return code;
}

// Restarts the game, so that this device logs in with the new id. Only then does the server hand the restaurant over;
// until then nothing has changed.
void take(int server_id, const std::string& user_id) {
    OwnRestaurants::remember(server_id);
    settings.set("last_server", server_id);
    OwnAccount::comeBackAs(user_id);
    settings.save();
    Alert->present({.msg = Language->loginui.inherit_success,
                    .callback = [](bool) { MyApp->restart(); },
                    .inTurn = true,
                    .glad = true});
}

// Handles the server's answer, even if the player has closed the window meanwhile.
void answered(const Value& answer) {
    const auto& texts = Language->loginui;
    const std::string user_id = answer["user_id"].text(), replaced = answer["replaces"].text();
    if (answer["ret"].integer(-1) != 0 || user_id.empty()) return Alert->show(texts.inherit_fail);
    const auto accept = [server_id = static_cast<int>(answer["server_id"].integer()), user_id] {
        take(server_id, user_id);
    };
    replaced.empty() ? accept() : ask(texts.inherit_instead(replaced), accept);
}

}  // namespace

TransferLayer::TransferLayer() {
    load("JapanUI/Node_iniheritanceUI");
    closesOn("Button_cancel", backKey);
    onTap(uimap["Button_sure"], [this] { confirm(); });
    auto& field = uimap.get<TextField>("TextField_accountInput");
    focusOnDesktop(field);
    field.onEnterKey([this] { confirm(); });
    showEffect();
}

void TransferLayer::confirm() {
    auto& field = uimap.get<TextField>("TextField_accountInput");
    field.closeKeyboard();
    const std::string code = plainCode(field.text()), key = deviceCode();
    const std::string address = platform.global("origin_info")["inherit_code"].text();
    const auto& texts = Language->loginui;
    if (code.empty()) return Alert->show(texts.inherit_error_code);
    if (address.empty()) return Alert->show(texts.inherit_error_info);
    if (!isDeviceCodeSafe()) return Alert->show(texts.inherit_no_room);
    showWaiting(true);
    const auto done = [self = Weak<TransferLayer>(this)] {
        if (self) self->showWaiting(false);
    };
    WaitingHttpLayer->SendHttpRequest(
        address + "?" + queryText({{"inherit_code", code}, {"machine_info", key}}),
        [done](const Value& answer) {
            done();
            answered(answer);
        },
        [done] {
            done();
            Alert->show(Language->loginui.inherit_error_server);
        });
}

void TransferLayer::showWaiting(bool waiting) {
    uimap["Text_hint"].setVisible(!waiting);
    uimap["Text_waiting"].setVisible(waiting);
    uimap.button("Button_sure").setEnabled(!waiting);
}
