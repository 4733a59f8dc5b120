#pragma once

#include <functional>
#include <string_view>

#include "app/LayoutMap.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "engine/ui/Panel.h"

// Hears of an event while the node stands in the running scene, and no longer.
template <class Param, class Handler>
void listenTo(engine::Node& node, const Event<Param>& event, Handler handler) {
    const auto begin = [&node, event, handler] { QvEventCenter->RegisterEvent(event, &node, handler); };
    if (node.isRunning()) begin();
    node.whenEntered(begin);
    node.whenLeft([&node, event] {
        if (QvEventCenter) QvEventCenter->RemoveEvent(event, &node);
    });
}

// What a finger that is lifted on the widget does.
void onTap(engine::Node& widget, std::function<void()> callback);

// A screen over the running scene: covers it, darkens it and keeps its touches. Screens derive from it.
//
//     SettingLayer::SettingLayer() {
//         load("SettingUI/Node_setting");
//         onTap(uimap["Button_guanbi"], [this] { close(); });
//         on(QvEvent::ChangeName, [this] { refreshName(); });
//     }
class ScreenLayer : public engine::Panel {
public:
    static constexpr double darkened = 178, clear = 0;

    explicit ScreenLayer(double shade = darkened);

    // Opens the layer over the running scene.
    template <class Screen, class... Arguments>
    static engine::Ref<Screen> open(Arguments&&... arguments) {
        auto screen = engine::make<Screen>(std::forward<Arguments>(arguments)...);
        addToScene(screen, Screen::z);
        return screen;
    }
    static constexpr std::int64_t z = 0;

    using Widget::onTap;
    static void onTap(engine::Node& widget, std::function<void()> callback) { ::onTap(widget, std::move(callback)); }

protected:
    void load(std::string_view layout);
    // For layouts that are drawn around their origin.
    void loadCentered(std::string_view layout);
    template <class Param, class Handler>
    void on(const Event<Param>& event, Handler handler) {
        listenTo(*this, event, std::move(handler));
    }
    // Pops up, and closes the same way.
    void showEffect();
    void close(std::function<void()> done = {});

    LayoutMap uimap;

private:
    static void addToScene(const engine::Ref<engine::Node>& screen, std::int64_t z);
};
