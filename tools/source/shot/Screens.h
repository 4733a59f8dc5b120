#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "app/Edition.h"

// The screens that can be shown by name. Each file in screens/ names those of its domain:
//
//     const Screens setting{
//         {"SettingLayer", [] { ScreenLayer::open<SettingLayer>(); }},
//     };
class Screens {
public:
    using Open = std::function<void()>;
    // Thrown by an Open if players of this edition have no such screen.
    struct NotInThisEdition : std::runtime_error {
        NotInThisEdition() : std::runtime_error("this edition has no such screen") {}
    };
    static Open onlyWhere(std::function<bool(const Edition&)> has, Open open) {
        return [has = std::move(has), open = std::move(open)] {
            if (!has(edition())) throw NotInThisEdition();
            open();
        };
    }
    Screens(std::initializer_list<std::pair<const std::string, Open>> screens) { all().insert(screens); }

    static std::map<std::string, Open>& all() {
        static std::map<std::string, Open> screens;
        return screens;
    }
};
