#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Kinds of combat attribute are numbers; these are the first and the last.
enum class Attr_Type : int { first = 1, last = 30 };

// Combat attributes of a hero or a piece of equipment.
class Attr {
public:
    // Returns the key of a kind's bonus. The bonus is in percent.
    static constexpr int bonusOf(int kind) { return kind + 100; }

    void add(int kind, std::int64_t value) { data[kind] += value; }
    void sub(int kind, std::int64_t value) { data[kind] -= value; }
    void set(int kind, std::int64_t value) { data[kind] = value; }
    std::int64_t get(int kind) const { return data.contains(kind) ? data.at(kind) : 0; }
    void clear() { data.clear(); }
    void addAttr(const Attr& other) {
        for (const auto& [kind, value] : other.data) add(kind, value);
    }

    // The value with its bonus, rounded down.
    std::int64_t getAttrValue(int kind) const {
        const std::int64_t hundredths = get(kind) * (100 + get(bonusOf(kind)));
        return hundredths / 100 - (hundredths % 100 < 0);
    }
    std::string getStr(int kind) const {
        constexpr int percentages[] = {8, 12, 13, 14, 18, 19, 20, 22, 23, 24, 25, 26, 27};
        return std::to_string(getAttrValue(kind)) + (std::ranges::count(percentages, kind) ? "%" : "");
    }
    std::vector<std::int64_t> getFinalAttr() const {
        std::vector<std::int64_t> values;
        for (int kind = int(Attr_Type::first); kind <= int(Attr_Type::last); ++kind)
            values.push_back(getAttrValue(kind));
        return values;
    }

private:
    std::map<int, std::int64_t> data;
};
