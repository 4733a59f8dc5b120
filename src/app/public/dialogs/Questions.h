#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/public/dialogs/Alert.h"
#include "engine/scene/Node.h"

// Asks a question to which a "no" changes nothing.
inline void ask(std::string_view question, std::function<void()> ifYes) {
    Alert->show(question, AlertModule::TYPE_YES_NO, [ifYes = std::move(ifYes)](bool yes) {
        if (yes) ifYes();
    });
}

// Asks a question for a screen. The dialog may outlast the screen, but a "yes" counts only while the screen exists, so
// `ifYes` can capture `this`.
inline void ask(engine::Node& screen, std::string_view question, std::function<void()> ifYes) {
    ask(question, [asker = engine::Weak<engine::Node>(&screen), ifYes = std::move(ifYes)] {
        if (asker) ifYes();
    });
}

// Asks a question whose "no" does something too. Its button says what: `noWord` is the picture of the word on it. A tap
// beside the dialog, or Escape, closes it without an answer.
inline void choose(std::string_view question, std::string noWord, std::function<void(bool yes)> answered) {
    Alert->present({.msg = std::string(question),
                    .type = AlertModule::TYPE_YES_NO,
                    .callback = std::move(answered),
                    .noWord = std::move(noWord)});
}
