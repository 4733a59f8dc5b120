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

// Dialogs: a message with one button to confirm it, or a question with two. One stands at a time, and what is asked
// meanwhile is dropped.
class AlertModule {
public:
    enum Type { TYPE_OK = 1, TYPE_YES_NO = 2 };
    struct Dialog {
        std::string msg;
        Type type = TYPE_OK;
        std::function<void(bool yes)> callback = {};
        bool inTurn = false, force = false;
        bool glad = false;        // a message that asks nothing is a mishap, unless it says so
        std::string noWord = {};  // picture on a "no" that does something too
    };

    AlertModule() {
        events.on(QvEvent::ShowAlert, [this](std::string_view msg) { show(msg); });
    }

    void show(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({std::string(msg), type, std::move(callback)});
    }
    void showGoodNews(std::string_view msg) { present({.msg = std::string(msg), .glad = true}); }
    // For answers that the game cannot go on without, as they restart it or carry the login on: waits while another
    // dialog stands, and comes back if its scene ends before it is answered.
    void showInTurn(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({.msg = std::string(msg), .type = type, .callback = std::move(callback), .inTurn = true});
    }
    // Above all else, wait signs included, and without any effect.
    void showForce(std::string_view msg, Type type = TYPE_OK, std::function<void(bool yes)> callback = {}) {
        present({.msg = std::string(msg), .type = type, .callback = std::move(callback), .force = true});
    }
    // The message is made of texts and of nodes between them.
    using RichPiece = std::variant<std::string, engine::Ref<engine::Node>>;
    void showRich(const std::vector<RichPiece>& msgs, Type type = TYPE_OK, std::function<void(bool yes)> callback = {});
    // For the caller to put on the screen. Nothing while another dialog stands.
    engine::Ref<engine::Node> showTypeTwo(std::string_view msg, Type type = TYPE_OK,
                                          std::function<void(bool yes)> callback = {});
    // Takes every dialog away unanswered, for a restart.
    void clean();

    bool isUp() const { return static_cast<bool>(standing); }
    // Whether one lies in front that only waits to be read.
    bool isNotice() const;

    // Puts the dialog on the screen. Tests put in their own.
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
