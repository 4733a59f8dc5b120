#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "app/LayoutMap.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "engine/ui/Panel.h"

// Calls `begin` each time the node enters the running scene, and at once if it is there already. Calls `end` each time
// it leaves.
void whileRunning(engine::Node& node, const std::function<void()>& begin, std::function<void()> end);

// Listens to an event while the node is in the running scene. A node may listen to one event several times, for example
// if its base class does so too.
template <class Param, class Handler>
void listenTo(engine::Node& node, const Event<Param>& event, Handler handler) {
    const auto listener = std::make_shared<char>();
    whileRunning(
        node, [listener, event, handler] { QvEventCenter->RegisterEvent(event, listener.get(), handler); },
        [listener, event] { QvEventCenter->RemoveEvent(event, listener.get()); });
}

// Calls `callback` when a finger is lifted on the widget. Does nothing if a request was sent since the finger came
// down, so that no request is made twice. A double click is one tap. A button with two captions shows the second while
// it is held: `Image_word1` and `Image_word2`, or in `Button_pay` the images `Image_pay1` and `Image_pay2`.
void onTap(engine::Node& widget, std::function<void()> callback);
// Like the other onTap(), for a button whose two captions have other names.
void onTap(engine::Node& widget, engine::Node& normal, engine::Node& pressed, std::function<void()> callback);
// For buttons that spend something without asking first, or that lead away from a screen where the player claims
// something. Of several quick taps, only one counts. A further tap counts once the result has been in sight for a
// second. Quick taps that have opened the button's own window don't count at all.
void onTapOnce(engine::Node& widget, std::function<void()> callback);
// For buttons that count or turn pages, like plus, minus and the arrows of pages: each half of a double click is a tap.
void onEachTap(engine::Node& widget, std::function<void()> callback);

// Calls `callback` for the back key while the node is the topmost that listens to it. The node listens until it leaves
// the scene, so the callback may ask first, or do nothing.
void onBackKey(engine::Node& node, std::string layerName, std::function<void()> callback);

// A screen on top of the running scene, which it covers, darkens and blurs. The scene gets no touches meanwhile.
// Screens derive from this class.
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

    // Called when the player wants to leave. Screens that ask first, or have more to do, override it.
    virtual void dismiss();

protected:
    void load(std::string_view layout);
    // Loads a window that is drawn around its origin, into the middle of the screen. On screens higher than a long
    // phone's, the window grows.
    void loadCentered(std::string_view layout);
    void addCentered();  // the root of `uimap`
    template <class Param, class Handler>
    void on(const Event<Param>& event, Handler handler) {
        listenTo(*this, event, std::move(handler));
    }

    enum Closing {
        backKey,     // registered under the name of the screen's class
        tapOutside,  // outside all pictures of the layout: a ribbon that sticks out belongs to the popup
        tapAnywhere,
        atOnce,  // without the closing effect
    };
    // Sets what dismisses the screen: buttons by their names, and any of the above.
    template <class... Causes>
    void closesOn(Causes... causes) {
        (closeOn(causes), ...);
    }
    // Makes the window pop up; close() shrinks it again before it removes the screen.
    void showEffect();
    void close(std::function<void()> done = {});

    LayoutMap uimap;

private:
    static void addToScene(const engine::Ref<engine::Node>& screen, std::int64_t z);
    void closeOn(std::string_view button);
    void closeOn(Closing cause);

    bool withEffect = true, closing = false;
};

// For an `Offer`: opens a screen whose constructor takes exactly the arguments of the way.
template <class Screen>
inline constexpr auto opens = [](auto... arguments) { ScreenLayer::open<Screen>(std::move(arguments)...); };
