#pragma once

#include <functional>
#include <string>

#include "engine/ui/TextField.h"

namespace wire {
class ChatMessage;
}

// The field in which a line of the chat is typed.
class InputHelper {
public:
    explicit InputHelper(engine::Node& textField);

    void setInputContent(std::string text) { messageEdit.setText(std::move(text)); }
    std::string getContentText() const { return messageEdit.text(); }
    void setPlaceHolder(std::string text) { messageEdit.setPlaceholder(std::move(text)); }
    void setMaxLength(int characters) { messageEdit.setLimit(characters); }

    // `send` is called for the button and the Enter key, but only if something is typed.
    void onSend(engine::Node& button, std::function<void()> send);
    // Writes what is typed into `line`, as said by the player, and empties the field.
    void takeLine(wire::ChatMessage& line);
    void closeKeyboard() { messageEdit.closeKeyboard(); }

private:
    engine::TextField& messageEdit;
};
