#include "app/Chat/InputHelper.h"

#include "app/DataCenter/RoleData.h"
#include "app/ScreenLayer.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/NameField.h"
#include "app/texts/ChatTexts.h"
#include "chat.pb.h"
#include "rules/formulas/Friends.h"

InputHelper::InputHelper(engine::Node& textField) : messageEdit(dynamic_cast<engine::TextField&>(textField)) {
    setMaxLength(chats::longestLine);
    messageEdit.setLimited(true);
    setInputContent("");
    messageEdit.keepEndInSight();
    focusOnDesktop(messageEdit);
}

void InputHelper::onSend(engine::Node& button, std::function<void()> send) {
    const auto trySending = [&field = messageEdit, send = std::move(send)] {
        field.closeKeyboard();
        field.text().empty() ? MoveMessage->show(Language->chatui.not_nil_sendmessage) : send();
    };
    onTap(button, trySending);
    messageEdit.onEnterKey(trySending);
}

void InputHelper::takeLine(wire::ChatMessage& line) {
    const auto& player = RoleData->player_info;
    line.set_type(chats::playerLine);
    line.set_player_id(player.player_id);
    line.set_icon(player.icon_id);
    line.set_level(player.level);
    line.set_talk(getContentText());
    setInputContent("");
}
