#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/Object.h"

namespace engine {
class Node;
}

// Shows dialogs: a message with one button to confirm it, or a question with two. Only one dialog is open at a time.
// Others that are requested meanwhile are dropped, except by showInTurn().
class AlertModule {
public:
    enum Type { TYPE_OK = 1, TYPE_YES_NO = 2 };
    struct Dialog {
        std::string msg;
        Type type = TYPE_OK;
        std::function<void(bool yes)> callback = {};
        bool inTurn = false, force = false;
        bool glad = false;        // good news; other messages are taken for a mishap, and get a worried dog
        std::string noWord = {};  // for a "no" that does something too: the picture of the word on its button
    };

    AlertModule() {
        events.on(QvEvent::ShowAlert, [this](std::string_view msg) { show(msg); });
    }

    void show(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({std::string(msg), type, std::move(callback)});
    }
    void showGoodNews(std::string_view msg) { present({.msg = std::string(msg), .glad = true}); }
    // Shows a dialog whose answer the game needs, as it restarts the game or continues the login. The dialog waits
    // while another is open, and comes back if its scene ends before it is answered.
    void showInTurn(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({.msg = std::string(msg), .type = type, .callback = std::move(callback), .inTurn = true});
    }
    // Shows the dialog in front of all screens, even of the wait overlay, and without the popup effect.
    void showForce(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({.msg = std::string(msg), .type = type, .callback = std::move(callback), .force = true});
    }
    // The message is made of texts and of nodes between them.
    using RichPiece = std::variant<std::string, engine::Ref<engine::Node>>;
    void showRich(const std::vector<RichPiece>& msgs, Type type = TYPE_OK, std::function<void(bool yes)> callback = {});
    // Makes a dialog that the caller adds to the screen. Null while another dialog is open.
    engine::Ref<engine::Node> showTypeTwo(std::string_view msg, Type type = TYPE_OK,
                                          std::function<void(bool yes)> callback = {});
    // Takes every dialog away unanswered, for a restart.
    void clean();

    bool isUp() const { return static_cast<bool>(standing); }
    // Whether a dialog is in front that only has to be read and confirmed.
    bool isNotice() const;

    // Puts the dialog on the screen. Tests replace this function.
    std::function<void(Dialog)> present = [this](Dialog dialog) { open(std::move(dialog)); };

private:
    friend class AlertUI;
    engine::Ref<engine::Node> create(Dialog dialog);
    void open(Dialog dialog);
    void left(const Dialog& dialog, bool answered);

    engine::Weak<engine::Node> standing;
    std::deque<Dialog> waiting;
    Listening events;
};
inline Shared<AlertModule> Alert;
