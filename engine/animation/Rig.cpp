#include "engine/animation/Rig.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "engine/files/Value.h"

namespace engine {

struct Track::Key {
    double time = 0, value = 0;
    std::string way;  // how the value comes here from the key before
};

namespace {

using Key = Track::Key;

constexpr double shortest = 1.0 / 60;  // a looping movement without a duration would run for ever in one frame
constexpr int mostCopies = 64;

[[noreturn]] void mistake(const std::string& reason) { throw std::runtime_error(reason); }

Pose::Channel channelNamed(const std::string& name) {
    static constexpr std::string_view names[] = {"x", "y", "turn", "scalex", "scaley", "alpha"};
    const auto found = std::find(std::begin(names), std::end(names), name);
    if (found == std::end(names)) mistake("there is no \"" + name + "\" to move");
    return Pose::Channel(found - std::begin(names));
}

std::vector<Key> keysOf(const Value& value, double duration) {
    std::vector<Key> keys;
    const Value::List& list = value.list();
    for (const Value& entry : list) {
        if (entry.isList())
            keys.push_back({entry[std::size_t(0)].number(), entry[1].number(), entry[2].text()});
        else
            keys.push_back(
                {list.size() < 2 ? 0 : duration * double(keys.size()) / double(list.size() - 1), entry.number(), ""});
        if (keys.size() > 1 && keys.back().time < keys[keys.size() - 2].time) mistake("keys stand in order of time");
    }
    if (keys.empty()) keys.push_back({0, value.number(), ""});
    return keys;
}

}  // namespace

void Pose::read(const Value& bone) {
    const auto set = [&](Channel channel, const Value& value) {
        if (!value.isAbsent()) values[channel] = float(value.number());
    };
    set(x, bone["x"]);
    set(y, bone["y"]);
    set(turn, bone["turn"]);
    set(scaleX, bone["scale"]);
    set(scaleY, bone["scale"]);
    set(scaleX, bone["scalex"]);
    set(scaleY, bone["scaley"]);
    set(alpha, bone["alpha"]);
}

// ---- tracks ----

Track::Track(const Value& keys, double duration, bool loops) : duration(duration), loops(loops) {
    const std::vector<Key> list = keysOf(keys, duration);
    first = float(list.front().value);
    last = float(list.back().value);
    join(list, loops && list.size() > 2 && first == last);
}

void Track::join(const std::vector<Key>& keys, bool round) {
    // How steeply the value passes a key: level at a turning point, else between its neighbours' slopes.
    const std::size_t count = keys.size();
    const auto rise = [&](std::size_t i) {
        const double time = keys[i + 1].time - keys[i].time;
        return time > 0 ? (keys[i + 1].value - keys[i].value) / time : 0.0;
    };
    const auto slope = [&](std::size_t i) {
        const bool end = i == 0 || i + 1 == count;
        if (end && !round) return 0.0;
        const double before = rise(i == 0 ? count - 2 : i - 1), after = rise(end ? 0 : i);
        return before * after <= 0 ? 0.0 : 2 * before * after / (before + after);
    };
    for (std::size_t i = 0; i + 1 < count; ++i) {
        const Key &from = keys[i], &to = keys[i + 1];
        const double time = to.time - from.time, way = to.value - from.value;
        if (time <= 0) continue;
        Curve curve{float(from.time), float(1 / time), 0, 0, 0, float(from.value)};
        const auto shape = [&](double a, double b, double c) {
            curve.a = float(a * way);
            curve.b = float(b * way);
            curve.c = float(c * way);
        };
        if (to.way.empty()) {
            const double out = slope(i) * time, in = slope(i + 1) * time;
            curve.a = float(out + in - 2 * way);
            curve.b = float(3 * way - 2 * out - in);
            curve.c = float(out);
        } else if (to.way == "line") {
            shape(0, 0, 1);
        } else if (to.way == "in") {
            shape(0, 1, 0);
        } else if (to.way == "out") {
            shape(0, -1, 2);
        } else if (to.way == "back") {  // goes a little too far, and returns
            constexpr double s = 1.70158;
            shape(s + 1, -2 * s - 3, s + 3);
        } else if (to.way != "jump") {
            mistake("there is no way \"" + to.way + "\" from key to key");
        }
        curves.push_back(curve);
    }
}

float Track::at(double time) const {
    time -= delay;
    if (time < 0 && loops) time += duration * std::ceil(-time / duration);
    if (curves.empty() || time <= curves.front().start) return first;
    auto curve = curves.end();
    while ((--curve)->start > time) {
    }
    const float t = (float(time) - curve->start) * curve->perSecond;
    if (t >= 1) return curve + 1 == curves.end() ? last : (curve + 1)->d;
    return ((curve->a * t + curve->b) * t + curve->c) * t + curve->d;
}

// ---- rigs ----

Rig::Rig(const Value& file) : props(file["props"].text()), blend(file["blend"].number()) {
    addBones(file["bones"]);
    addViews(file["views"]);
    const Value& all = file["movements"];
    const std::string first = file["first"].text();
    if (!all[first].isAbsent()) addMovement(first, all);
    for (const auto& [name, movement] : all.map()) {
        if (name != first) addMovement(name, all);
    }
    if (movements.empty()) mistake("there are no movements");
}

void Rig::addBones(const Value& list) {
    // A bone's parent may stand anywhere in the file.
    std::vector<std::string> open;
    const auto add = [&](const auto& self, const std::string& name) -> const std::vector<Copy>& {
        if (const auto known = copies.find(name); known != copies.end()) return known->second;
        const auto& all = list.list();
        const auto found =
            std::find_if(all.begin(), all.end(), [&](const Value& v) { return v["name"].text() == name; });
        if (found == all.end()) mistake("there is no bone " + name);
        const Value& bone = *found;
        if (std::find(open.begin(), open.end(), name) != open.end()) mistake("the bone " + name + " hangs on itself");
        open.push_back(name);
        const std::string above = bone["in"].text();
        const std::vector<Copy> parents = above.empty() ? std::vector<Copy>{{-1, 0}} : self(self, above);
        open.pop_back();

        Pose rest;
        rest.read(bone);
        // Copies of a bone stand around the parent or in a row, and move one after another.
        const Value& around = bone["copies"];
        const int count = std::clamp(int(around["count"].integer(1)), 1, mostCopies);
        const double step = around["turn"].number(360.0 / count), delay = around["delay"].number();
        const double apart = around["x"].number();
        std::vector<Copy> made;
        for (const Copy& parent : parents) {
            for (int i = 0; i < count; ++i) {
                int hub = parent.bone;
                if (count > 1) {
                    hub = int(bones.size());
                    bones.push_back({"", parent.bone, {}});
                    Pose& place = bones.back().rest;
                    place.values[Pose::turn] = float(apart != 0 ? 0 : around["from"].number() + step * i);
                    place.values[Pose::x] = float(apart * (i - (count - 1) / 2.0));
                }
                const int order = apart != 0 ? i * 3 % count : i;  // neighbours in a row don't move in turn
                made.push_back({int(bones.size()), parent.delay + delay * order});
                bones.push_back({name, hub, rest});
            }
        }
        return copies[name] = std::move(made);
    };
    for (const Value& bone : list.list()) add(add, bone["name"].text());
    if (bones.empty()) mistake("there are no bones");
}

void Rig::addViews(const Value& list) {
    for (const auto& [name, parts] : list.map()) {
        View& view = views[name];
        for (const Value& entry : parts.list()) {
            std::istringstream words(entry.text());
            std::string word, place;
            words >> word;
            const std::size_t at = word.find('@');
            place = at == word.npos ? word : word.substr(at + 1);
            word = word.substr(0, at);
            const auto bone = copies.find(place);
            if (bone == copies.end()) mistake("\"" + entry.text() + "\" hangs on no bone");
            const auto known = std::find(pictures.begin(), pictures.end(), word);
            Part part{int(known - pictures.begin())};
            if (known == pictures.end()) pictures.push_back(word);
            while (words >> word) {
                if (word == "light")
                    part.light = true;
                else
                    part.tint = color(word);
            }
            for (const Copy& copy : bone->second) {
                part.bone = copy.bone;
                view.push_back(part);
            }
        }
    }
    if (views.empty()) mistake("there are no views");
}

Color Rig::color(const std::string& text) {
    unsigned value = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (text.size() != 7 || error != std::errc() || end != text.data() + text.size())
        mistake("\"" + text + "\" is no colour like #ffcc00");
    return {std::uint8_t(value >> 16), std::uint8_t(value >> 8), std::uint8_t(value)};
}

void Rig::addMovement(const std::string& name, const Value& all) {
    // What a movement doesn't say itself comes from the movement named in its "like".
    std::map<std::string, const Value*> words;
    std::string from = name;
    for (int depth = 0; !from.empty(); ++depth) {
        if (all[from].isAbsent()) mistake(name + " is like " + from + ", which is missing");
        if (depth > 8) mistake(name + " is like itself");
        for (const auto& [key, value] : all[from].map()) words.emplace(key, &value);
        from = all[from]["like"].text();
    }
    const auto word = [&](const char* key) -> const Value& {
        static const Value none;
        const auto found = words.find(key);
        return found == words.end() ? none : *found->second;
    };

    Movement movement{name, std::max(shortest, word("time").number(1)), word("loop").truth(), nullptr, {}};
    const auto view = word("view").isAbsent() ? views.begin() : views.find(word("view").text());
    if (view == views.end()) mistake(name + " shows " + word("view").text() + ", which is no view");
    movement.view = &view->second;
    for (const auto& [key, value] : words) {
        const std::size_t dot = key.rfind('.');
        if (dot == key.npos) {
            if (key != "time" && key != "loop" && key != "view" && key != "like")
                mistake(name + ": \"" + key + "\" is not known");
            continue;
        }
        const auto moved = copies.find(key.substr(0, dot));
        if (moved == copies.end()) mistake(name + " moves " + key + ", but there is no such bone");
        const std::string what = key.substr(dot + 1);
        try {
            Track track(*value, movement.duration, movement.loop);
            for (const Copy& copy : moved->second) {
                track.bone = copy.bone;
                track.delay = copy.delay;
                for (const char* channel : {"scalex", "scaley"}) {
                    if (what != "scale" && what != channel) continue;
                    track.channel = channelNamed(channel);
                    movement.tracks.push_back(track);
                }
                if (what.starts_with("scale")) continue;
                track.channel = channelNamed(what);
                movement.tracks.push_back(track);
            }
        } catch (const std::runtime_error& error) {
            mistake(name + ", " + key + ": " + error.what());
        }
    }
    movements.push_back(std::move(movement));
}

const Rig::Movement* Rig::movement(std::string_view name) const {
    const auto found =
        std::find_if(movements.begin(), movements.end(), [&](const auto& one) { return one.name == name; });
    return found == movements.end() ? nullptr : &*found;
}

}  // namespace engine
