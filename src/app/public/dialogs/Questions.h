#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/public/dialogs/Alert.h"
#include "engine/scene/Node.h"

// Yes or no, where a no changes nothing.
inline void ask(std::string_view question, std::function<void()> ifYes) {
    Alert->show(question, AlertModule::TYPE_YES_NO, [ifYes = std::move(ifYes)](bool yes) {
        if (yes) ifYes();
    });
}

// The dialog may outlast the screen that asks: a yes counts only while that exists, so `ifYes` can hold `this`.
inline void ask(engine::Node& screen, std::string_view question, std::function<void()> ifYes) {
    ask(question, [asker = engine::Weak<engine::Node>(&screen), ifYes = std::move(ifYes)] {
        if (asker) ifYes();
    });
}

// A question whose "no" does something too, and bears that word: `noWord` is its picture. Who taps beside the dialog,
// or presses Escape, answers nothing.
inline void choose(std::string_view question, std::string noWord, std::function<void(bool yes)> answered) {
    Alert->present({.msg = std::string(question),
                    .type = AlertModule::TYPE_YES_NO,
                    .callback = std::move(answered),
                    .noWord = std::move(noWord)});
}
