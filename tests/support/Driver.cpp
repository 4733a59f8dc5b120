#include "Driver.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "app/ScreenLayer.h"
#include "engine/scene/Loop.h"
#include "engine/text/Catalogue.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

constexpr double patience = 5;   // seconds for a widget to come within reach
constexpr double restless = 1;   // seconds; a widget that still moves after this long never rests
constexpr double glance = 0.05;  // seconds between two looks at the screen
constexpr double look = 0.55;    // seconds in which a player sees what his last touch has done

Loop& loop() { return *Loop::current(); }

Vec2 middle(const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); }

// The node and all that is shown below it, from the back to the front.
void collectShown(Node& node, std::vector<Node*>& nodes) {
    if (!node.isVisible()) return;
    const auto& children = node.inDrawingOrder();
    auto child = children.begin();
    for (; child != children.end() && (*child)->z() < 0; ++child) collectShown(**child, nodes);
    nodes.push_back(&node);
    for (; child != children.end(); ++child) collectShown(**child, nodes);
}

std::vector<Node*> shownFrom(Node* root) {
    std::vector<Node*> nodes;
    if (root && root->isShown()) collectShown(*root, nodes);
    return nodes;
}

template <class Kind>
Kind* around(const Node& node) {
    for (Node* above = node.parent(); above; above = above->parent()) {
        if (auto* found = dynamic_cast<Kind*>(above)) return found;
    }
    return nullptr;
}

bool isBelow(const Node& node, const Node& ancestor) {
    return &node == &ancestor || (node.parent() && isBelow(*node.parent(), ancestor));
}

int depthOf(const Node& node) { return node.parent() ? 1 + depthOf(*node.parent()) : 0; }

// The list or panel that hides the node at this point.
Node* cutterOf(const Node& node, Vec2 point) {
    for (Node* above = node.parent(); above; above = above->parent()) {
        if (above->cutsOff(point)) return above;
    }
    return nullptr;
}

bool isInView(const Node& node) {
    const Size screen = loop().screenSize();
    return Rect{0, 0, screen.width, screen.height}.contains(middle(node)) && !cutterOf(node, middle(node));
}

// What lies in front of the node and would keep a touch on its middle.
Node* coverOf(const Node& node) {
    const Vec2 point = middle(node);
    const auto nodes = shownFrom(loop().scene());
    for (auto other = nodes.rbegin(); other != nodes.rend() && *other != &node; ++other) {
        if ((*other)->swallowsAt(point) && !(*other)->isPaused() && !cutterOf(**other, point))
            return isBelow(**other, node) ? nullptr : *other;
    }
    return nullptr;
}

void sortForReading(std::vector<Node*>& nodes) {
    std::ranges::stable_sort(nodes, {}, [](const Node* node) {
        return std::pair(-std::lround(middle(*node).y), std::lround(middle(*node).x));
    });
}

std::vector<Node*> matches(const Target& target) {
    Node* root = target.hasFrom ? target.from.get() : loop().scene();
    if (!root || !root->isShown()) return {};
    std::vector<Node*> found{root};
    for (std::string_view rest = target.path; !rest.empty();) {
        const std::string_view name = rest.substr(0, rest.find('/'));
        rest.remove_prefix(std::min(rest.size(), name.size() + 1));
        std::vector<Node*> next;
        for (Node* parent : found) {
            for (Node* node : shownFrom(parent)) {
                if (node != parent && node->answersTo(name) && std::ranges::count(next, node) == 0)
                    next.push_back(node);
            }
        }
        found = std::move(next);
    }
    return found;
}

Node* match(const Target& target) {
    auto found = matches(target);
    if (found.empty()) return nullptr;
    const auto* front = around<ScreenLayer>(*found.back());
    std::erase_if(found, [&](const Node* node) { return around<ScreenLayer>(*node) != front; });
    sortForReading(found);
    return *std::ranges::min_element(found, {},
                                     [](const Node* node) { return std::pair(!isInView(*node), depthOf(*node)); });
}

std::optional<std::string> ownText(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node)) return label->text();
    if (const auto* field = dynamic_cast<const TextField*>(&node)) return field->text();
    if (const auto* button = dynamic_cast<const Button*>(&node); button && button->hasTitle()) return button->title();
    return {};
}

std::string textOn(Node& node) {
    std::string all;
    for (const Node* below : shownFrom(&node)) {
        const std::string text = ownText(*below).value_or("");
        if (!text.empty()) all += (all.empty() ? "" : " ") + text;
    }
    return all;
}

std::string pathOf(const Node& node) {
    const std::string above = node.parent() ? pathOf(*node.parent()) : "";
    return above + (above.empty() || node.name().empty() ? "" : "/") + node.name();
}

// Why a finger can't reach the node. Empty if it can.
std::string obstacleTo(const Node* node) {
    if (!node) return "is not shown";
    if (node->toWorld(Vec2{1, 1}) == node->toWorld(Vec2{})) return "has shrunk to nothing";
    if (!isInView(*node)) return "lies out of view";
    if (const Node* cover = coverOf(*node))
        return "is covered by " + pathOf(*cover) + " \"" + textOn(const_cast<Node&>(*cover)) + '"';
    if (!loop().dispatcher.isEnabled()) return "cannot be touched: all touches are switched off";
    return "";
}

}  // namespace

Target::Target(const Node& node, Place place) : from(const_cast<Node*>(&node)), hasFrom(true), place(place) {}

void Driver::fail(const Target& target, const std::string& why) const {
    const std::string from = !target.hasFrom ? "" : target.from ? pathOf(*target.from) + '/' : "a removed node/";
    throw std::runtime_error(formatted("{}:{}: {}{} {}\nThe player sees: {}",
                                       std::filesystem::path(target.place.file_name()).filename().string(),
                                       target.place.line(), from, target.path, why, seen()));
}

// ---- time ----

void Driver::playFrame(double dt, double real) { loop().step(dt, real); }

void Driver::pass(double seconds) {
    for (double left = seconds; left > 1e-6; left -= longFrame) step(std::min(left, longFrame));
}

testing::AssertionResult Driver::playUntil(const std::function<bool()>& happened, double seconds) {
    // Short frames at first, for what is about to happen.
    for (double waited = 0; !happened();) {
        if (waited >= seconds)
            return testing::AssertionFailure() << "not within " << seconds << " s. The player sees: " << seen();
        const double dt = waited < patience ? glance : longFrame;
        step(dt);
        waited += dt;
    }
    return testing::AssertionSuccess();
}

Node& Driver::waitFor(const Target& target, double seconds) {
    if (!playUntil([&] { return shows(target); }, seconds)) fail(target, "does not come");
    return find(target);
}

void Driver::waitUntilGone(const Target& target, double seconds) {
    if (!playUntil([&] { return !shows(target); }, seconds)) fail(target, "does not go");
}

// ---- the finger and the keys ----

Vec2 Driver::reach(const Target& target) {
    pass(std::min(look, lastTouch + look - loop().time()));  // after a restart, time() begins anew
    std::optional<std::pair<Vec2, Vec2>> before;
    for (double waited = 0, inReach = 0;; waited += glance) {
        if (const Weak<Node> hidden = match(target); hidden && cutterOf(*hidden, middle(*hidden))) {
            scrollUntil(*cutterOf(*hidden, middle(*hidden)), [&] { return !hidden || isInView(*hidden); });
        }
        const Node* node = match(target);
        std::string obstacle = obstacleTo(node);
        if (obstacle.empty()) {
            // The parent's corner shows whether a popup is still growing around a widget in its middle.
            const std::pair now(middle(*node), node->parent() ? node->parent()->toWorld(Vec2{1, 1}) : Vec2{});
            if (now == before || inReach >= restless) return now.first;
            before = now;
            inReach += glance;
        } else if (waited >= patience) {
            fail(target, obstacle);
        }
        step(glance);
    }
}

void Driver::tap(const Target& target) {
    tapAt(reach(target));
    awaitAnswers();
    lastTouch = loop().time();
}

void Driver::hold(const Target& target, double seconds, const std::function<void()>& meanwhile) {
    holdAt(reach(target), seconds, meanwhile);
    awaitAnswers();
}

void Driver::drag(const Target& target, Vec2 way) {
    const Vec2 from = reach(target);
    dragAt(from, from + way);
    awaitAnswers();
}

void Driver::type(const Target& field, const std::string& text) {
    tap(field);
    TextReceiver* receiver = loop().keyboard.receiver();
    if (!receiver) fail(field, "opens no keyboard");
    receiver->pressed(Key::end);
    if (const auto* typed = dynamic_cast<TextField*>(receiver)) {
        for (auto bytes = typed->text().size(); bytes > 0 && !typed->text().empty(); --bytes)
            receiver->pressed(Key::erase);
    }
    if (!text.empty()) receiver->typed(text);
    step();
    awaitAnswers();
}

void Driver::pressBack() {
    pass(look);
    if (loop().keyboard.back) loop().keyboard.back();
    step();
    awaitAnswers();
}

void Driver::tapAt(Vec2 point) {
    loop().dispatcher.clicks.forget();
    holdAt(point, frame);
}

void Driver::tapQuickly(const Target& target, int times) {
    for (const Vec2 place = middleOf(target); times > 0; --times) {
        holdAt(place, frame);
        pass(0.25);
    }
}

void Driver::holdAt(Vec2 point, double seconds, const std::function<void()>& meanwhile) {
    loop().dispatcher.fingerDown(0, point);
    for (double left = seconds; left > 1e-6; left -= frame) step();
    if (meanwhile) meanwhile();
    loop().dispatcher.fingerUp(0);
    step();
    lastTouch = loop().time();
}

void Driver::dragAt(Vec2 from, Vec2 to, double heldFirst) {
    constexpr int moves = 10, rests = 15;
    holdAt(from, std::max(heldFirst, frame), [&] {
        for (int move = 1; move <= moves + rests; ++move) {
            loop().dispatcher.fingerMoved(0, from + (to - from) * (double(std::min(move, moves)) / moves));
            step();
        }
    });
}

// ---- the eye ----

bool Driver::shows(const Target& target) const { return !matches(target).empty(); }

bool Driver::showsText(std::string_view korean) const {
    const std::string part = translated(std::string(korean));
    return std::ranges::any_of(shownFrom(loop().scene()), [&](const Node* node) {
        return ownText(*node).value_or("").find(part) != std::string::npos;
    });
}

bool Driver::canTap(const Target& target) const { return obstacleTo(match(target)).empty(); }

std::string Driver::text(const Target& target) const {
    Node& node = find(target);
    return ownText(node).value_or(textOn(node));
}

std::vector<std::string> Driver::texts(const Target& target) const {
    std::vector<std::string> all;
    for (const Node* node : findAll(target)) all.push_back(text(*node));
    return all;
}

Node& Driver::find(const Target& target) const {
    Node* node = match(target);
    if (!node) fail(target, "is not shown");
    return *node;
}

std::vector<Node*> Driver::findAll(const Target& target) const {
    auto found = matches(target);
    sortForReading(found);
    return found;
}

Vec2 Driver::middleOf(const Target& target) const { return middle(find(target)); }

std::string Driver::seen() const {
    constexpr std::size_t most = 2500, longest = 60;  // bytes of all, and about those of one text
    std::vector<std::string> words;
    std::string list;
    const auto nodes = shownFrom(loop().scene());
    for (auto node = nodes.rbegin(); node != nodes.rend() && list.size() < most; ++node) {
        std::string text = ownText(**node).value_or("");
        text.resize(std::min({text.size(), text.find('\n'), text.find(' ', longest)}));
        const std::string word = (*node)->name() + (text.empty() ? "" : '"' + text + '"');
        if (word.empty() || std::ranges::count(words, word)) continue;
        words.push_back(word);
        list += ' ' + word;
    }
    return "(from the front)" + list;
}

// ---- lists ----

Target Driver::within(Target parent, std::string_view path) {
    parent.path += (parent.path.empty() ? "" : "/") + std::string(path);
    return parent;
}

bool Driver::scrollUntil(Node& list, const std::function<bool()>& found) {
    const Weak<ScrollView> view = dynamic_cast<ScrollView*>(&list);
    if (!view) return found();
    const Size inner = view->innerSize(), outer = view->size();
    const int stops = int(std::ceil(4 * std::max(inner.width / outer.width, inner.height / outer.height)));
    for (int stop = 0; stop <= stops && view && !found(); ++stop) {
        view->jumpToPercent(100.0 * stop / stops);
        step();
    }
    return found();
}

Node& Driver::rowWith(const Target& list, std::string_view korean) {
    const std::string part = translated(std::string(korean));
    Node* row = nullptr;
    const auto comesIntoView = [&] {
        for (Node* candidate : rowsOf(list)) {
            for (const Node* node : shownFrom(candidate)) {
                if (ownText(*node).value_or("").find(part) == std::string::npos || !isInView(*node)) continue;
                row = candidate;
                return true;
            }
        }
        return false;
    };
    waitFor(list, patience);
    // The list may still be opening, or waiting for its rows.
    for (double waited = 0; !scrollUntil(find(list), comesIntoView); waited += 1) {
        if (waited >= patience) fail(list, "has no row with \"" + std::string(part) + '"');
        pass(1);
    }
    return *row;
}

std::vector<Node*> Driver::rowsOf(const Target& list) const {
    std::vector<Node*> rows;
    for (const auto& row : find(list).children()) {
        if (std::ranges::any_of(shownFrom(row.get()), [](const Node* node) { return isInView(*node); }))
            rows.push_back(row.get());
    }
    sortForReading(rows);
    return rows;
}
