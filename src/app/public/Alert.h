#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Dialogs: a message with one button to confirm it, or a question with two.
class AlertModule {
public:
    enum Type { TYPE_OK = 1, TYPE_YES_NO = 2 };
    struct Dialog {
        std::string msg;
        Type type;
        std::function<void(bool yes)> callback;
    };

    void show(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({std::string(msg), type, std::move(callback)});
    }

    // Puts the dialog on the screen.
    std::function<void(Dialog)> present = [](const Dialog& dialog) {
        notThereYet("a dialog with \"" + dialog.msg + '"');
    };
};
inline Shared<AlertModule> Alert;
