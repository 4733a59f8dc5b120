#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

// What a test means on the screen: a node itself, a name, or a path of names with any levels between them, such as
// "Node_2/CheckBox_yes". A name means what is shown; of several, the one on the screen in front that a reader meets
// first.
struct Target {
    using Place = std::source_location;
    Target(const char* path, Place place = Place::current()) : path(path), place(place) {}
    Target(std::string_view path, Place place = Place::current()) : path(path), place(place) {}
    Target(std::string path, Place place = Place::current()) : path(std::move(path)), place(place) {}
    Target(const engine::Node& node, Place place = Place::current());

    engine::Weak<engine::Node> from;  // where the path begins
    bool hasFrom = false;             // else at the scene
    std::string path;
    Place place;  // in the test, for the message of a failure
};

// Plays the running game as a player does: by real touches, on a clock that only it moves.
//
// What cannot be done ends the test, with the line that asked for it and a list of what the player sees.
class Driver {
public:
    static constexpr double frame = 1.0 / 60;
    virtual ~Driver() = default;

    // ---- time ----
    // One frame. `real` is the time that really went by, when the device slept.
    void step(double dt = frame, double real = 0) { playFrame(dt, std::max(dt, real)); }
    // In frames of `longFrame`.
    void pass(double seconds);
    // Frames pass until it has happened, for so many seconds of the game at most: ASSERT_TRUE(playUntil(...)).
    [[nodiscard]] testing::AssertionResult playUntil(const std::function<bool()>& happened, double seconds = 30);
    engine::Node& waitFor(const Target& target, double seconds = 30);
    void waitUntilGone(const Target& target, double seconds = 30);

    // ---- the finger and the keys ----
    // Each first waits a few seconds, if it must, until the widget is there, at rest and uncovered, and scrolls it into
    // view. One frame passes afterwards, and as many as the answer takes if the server was asked for something.
    void tap(const Target& target);
    void hold(const Target& target, double seconds = 1, const std::function<void()>& meanwhile = {});
    // The finger rests before it is lifted: nothing glides on.
    void drag(const Target& target, engine::Vec2 way);
    // Replaces what stands in the field.
    void type(const Target& field, const std::string& text);
    void pressBack();
    // At once, whatever lies there, and without waiting for an answer: for the map, for taps beside a popup, for taps
    // that must not get through and for those of a player without patience.
    void tapAt(engine::Vec2 point);
    // Where it is now, whatever stands there by the next tap. While those of `tapAt` are all meant, however soon they
    // follow, two of these are a double click.
    void tapQuickly(const Target& target, int times);
    void holdAt(engine::Vec2 point, double seconds = 1, const std::function<void()>& meanwhile = {});
    // With `heldFirst` the finger rests for so many seconds before it moves.
    void dragAt(engine::Vec2 from, engine::Vec2 to, double heldFirst = 0);

    // ---- the eye ----
    bool shows(const Target& target) const;
    // Whether some text that is shown contains this one.
    bool showsText(std::string_view part) const;
    // Shown, and no other widget would take the touch.
    bool canTap(const Target& target) const;
    // Of a label or a field; of anything else, the texts on it, with spaces between them.
    std::string text(const Target& target) const;
    // Of all that are shown under this name, in the order of reading.
    std::vector<std::string> texts(const Target& target) const;
    engine::Node& find(const Target& target) const;
    template <class Kind>
    Kind& find(const Target& target) const {
        auto* found = dynamic_cast<Kind*>(&find(target));
        if (!found) fail(target, "is of another kind");
        return *found;
    }
    std::vector<engine::Node*> findAll(const Target& target) const;
    engine::Vec2 middleOf(const Target& target) const;
    // Names and texts, for whoever has to find out why a step did not come.
    std::string seen() const;

    // ---- lists ----
    // tap(within(rowWith("ScrollView_1", "환영"), "Button_get"))
    static Target within(Target parent, std::string_view path);
    // The row or cell that has a text containing this one. The list is scrolled until it is in view.
    engine::Node& rowWith(const Target& list, std::string_view part);
    // The rows or cells in view, in the order of reading.
    std::vector<engine::Node*> rowsOf(const Target& list) const;

protected:
    virtual void playFrame(double dt, double real);
    // Lets whatever the player has just asked for come.
    virtual void awaitAnswers() {}
    engine::Vec2 reach(const Target& target);  // its middle, once a finger gets there
    double longFrame = 0.25;

private:
    double lastTouch = -1;

    bool scrollUntil(engine::Node& list, const std::function<bool()>& found);
    [[noreturn]] void fail(const Target& target, const std::string& why) const;
};
