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

    // By the button or the Enter key, and only when something is typed.
    void onSend(engine::Node& button, std::function<void()> send);
    // Makes the player's line of what is typed, and empties the field.
    void takeLine(wire::ChatMessage& line);
    void closeKeyboard() { messageEdit.closeKeyboard(); }

private:
    engine::TextField& messageEdit;
};
