#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

// How a test names something on the screen: by the node itself, a name, or a path of names with any levels between
// them, such as "Node_2/CheckBox_yes". Only what is shown counts. If several nodes match, only those on the screen in
// front count: one in view goes first, then the least nested one, then the first in the order of reading.
struct Target {
    using Place = std::source_location;
    Target(const char* path, Place place = Place::current()) : path(path), place(place) {}
    Target(std::string_view path, Place place = Place::current()) : path(path), place(place) {}
    Target(std::string path, Place place = Place::current()) : path(std::move(path)), place(place) {}
    Target(const engine::Node& node, Place place = Place::current());

    engine::Weak<engine::Node> from;  // where the path begins
    bool hasFrom = false;             // if false, the path begins at the scene
    std::string path;
    Place place;  // in the test, for the message of a failure
};

// Plays the running game as a player does: by real touches, on a clock that only it moves.
//
// A step that can't be done ends the test, with the line that asked for it and a list of what the player sees.
class Driver {
public:
    static constexpr double frame = 1.0 / 60;
    virtual ~Driver() = default;

    // ---- time ----
    // Plays one frame of `dt` seconds. `real` is the time that really went by, if the device has slept.
    void step(double dt = frame, double real = 0) { playFrame(dt, std::max(dt, real)); }
    // Lets time pass, in frames of `longFrame`.
    void pass(double seconds);
    // Lets frames pass until `happened` returns true, for at most `seconds` of the game: ASSERT_TRUE(playUntil(...)).
    [[nodiscard]] testing::AssertionResult playUntil(const std::function<bool()>& happened, double seconds = 30);
    engine::Node& waitFor(const Target& target, double seconds = 30);
    void waitUntilGone(const Target& target, double seconds = 30);

    // ---- the finger and the keys ----
    // tap(), hold(), drag() and type() first wait up to a few seconds until the widget is there, at rest and uncovered,
    // and scroll it into view. Afterwards one frame passes, and more of them if an answer of the server is awaited.
    void tap(const Target& target);
    void hold(const Target& target, double seconds = 1, const std::function<void()>& meanwhile = {});
    // Drags the target. The finger rests before it is lifted, so that nothing glides on.
    void drag(const Target& target, engine::Vec2 way);
    // Replaces what stands in the field.
    void type(const Target& field, const std::string& text);
    void pressBack();
    // Taps at once, whatever is there, and waits for no answer: for the map, for taps outside a popup, for taps that
    // must not get through, and for players without patience.
    void tapAt(engine::Vec2 point);
    // Taps where the target is now, whatever is there by the next tap. Two of these taps are a double click; those of
    // `tapAt` never are, however quickly they follow each other.
    void tapQuickly(const Target& target, int times);
    void holdAt(engine::Vec2 point, double seconds = 1, const std::function<void()>& meanwhile = {});
    // With `heldFirst`, the finger rests for that many seconds before it moves.
    void dragAt(engine::Vec2 from, engine::Vec2 to, double heldFirst = 0);

    // ---- the eye ----
    bool shows(const Target& target) const;
    // Whether some text that is shown contains this one.
    bool showsText(std::string_view part) const;
    // Whether the target is shown, and no other widget would take a touch on it.
    bool canTap(const Target& target) const;
    // The text of a label, field or button; for anything else, the texts on it, separated by spaces.
    std::string text(const Target& target) const;
    // The texts of all that are shown under this name, in the order of reading.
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
    // Names and texts of what is on the screen, to find out why a step has failed.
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
    // Waits for the answers to what the player has just asked for.
    virtual void awaitAnswers() {}
    engine::Vec2 reach(const Target& target);  // the target's middle, once a finger can touch it
    double longFrame = 0.25;

private:
    double lastTouch = -1;

    bool scrollUntil(engine::Node& list, const std::function<bool()>& found);
    [[noreturn]] void fail(const Target& target, const std::string& why) const;
};
