#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "app/LayoutMap.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "engine/ui/Panel.h"

// Each time the node enters the running scene, and now if it stands there.
void whileRunning(engine::Node& node, const std::function<void()>& begin, std::function<void()> end);

// Hears of an event while the node stands in the running scene, and no longer. A node may listen to one event several
// times, as when its base class does.
template <class Param, class Handler>
void listenTo(engine::Node& node, const Event<Param>& event, Handler handler) {
    const auto listener = std::make_shared<char>();
    whileRunning(
        node, [listener, event, handler] { QvEventCenter->RegisterEvent(event, listener.get(), handler); },
        [listener, event] { QvEventCenter->RemoveEvent(event, listener.get()); });
}

// What a finger that is lifted on the widget does, unless a request left since it came down: no request is made twice.
// A double click is one tap.
// A button with two captions shows the second while it is held:
// `Image_word1` and `Image_word2`, or in `Button_pay` the images `Image_pay1` and `Image_pay2`.
void onTap(engine::Node& widget, std::function<void()> callback);
// For captions of other names.
void onTap(engine::Node& widget, engine::Node& normal, engine::Node& pressed, std::function<void()> callback);
// For what spends without another question, or leads away from where one claims: of the taps that go on without a rest
// one counts, and the next once what it has brought has been in sight for a second. None does if they have opened
// the window that the button is on.
void onTapOnce(engine::Node& widget, std::function<void()> callback);
// For what counts or leafs, as plus, minus and the arrows of pages: each half of a double click is a tap.
void onEachTap(engine::Node& widget, std::function<void()> callback);

// What the back key does while the node is the topmost that listens to it. It listens until it leaves the scene, so
// the callback may ask first, or decline.
void onBackKey(engine::Node& node, std::string layerName, std::function<void()> callback);

// A screen over the running scene: covers it, darkens and blurs it and keeps its touches. Screens derive from it.
//
//     MailListLayer::MailListLayer() {
//         loadCentered("MailUI/Node_mail");
//         closesOn("Button_guanbi", backKey, atOnce);
//         onTap(uimap["Button_sure"], [this] { claimAll(); });
//         on(QvEvent::getMailReward, [this] { showMails(); });
//         showMails();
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

    // The player wants to leave. A screen that asks first, or has more to do, overrides it.
    virtual void dismiss();

protected:
    void load(std::string_view layout);
    // For windows that are drawn around their origin. Where the screen is higher than a long phone's, they grow.
    void loadCentered(std::string_view layout);
    void addCentered();  // the root of `uimap`
    template <class Param, class Handler>
    void on(const Event<Param>& event, Handler handler) {
        listenTo(*this, event, std::move(handler));
    }

    enum Closing {
        backKey,     // known there by the name of the screen's class
        tapOutside,  // beside all pictures of the layout: a ribbon that sticks out belongs to the popup
        tapAnywhere,
        atOnce,  // without the closing effect
    };
    // What dismisses the screen: buttons by their names, and any of the above.
    template <class... Causes>
    void closesOn(Causes... causes) {
        (closeOn(causes), ...);
    }
    // Pops up, and closes the same way.
    void showEffect();
    void close(std::function<void()> done = {});

    LayoutMap uimap;

private:
    static void addToScene(const engine::Ref<engine::Node>& screen, std::int64_t z);
    void closeOn(std::string_view button);
    void closeOn(Closing cause);

    bool withEffect = true, closing = false;
};

// The opener of a screen that is built from just what its way carries.
template <class Screen>
inline constexpr auto opens = [](auto... arguments) { ScreenLayer::open<Screen>(std::move(arguments)...); };
