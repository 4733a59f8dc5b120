#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// A value from a file or a reply whose format others decide: nothing, a boolean, a number, a text, a list or a map.
// Reading never fails: a value that is absent or of another kind gives the fallback. Numbers are also read from numeric
// texts, and texts from numbers, since writers of such files mix them.
class Value {
public:
    using List = std::vector<Value>;
    using Map = std::map<std::string, Value, std::less<>>;

    Value() = default;
    template <std::same_as<bool> Truth>
    Value(Truth truth) : content(truth) {}
    template <std::integral Number>
    requires(!std::same_as<Number, bool>)
    Value(Number number) : content(static_cast<std::int64_t>(number)) {}
    Value(double number) : content(number) {}
    Value(std::string text) : content(std::move(text)) {}
    Value(std::string_view text) : content(std::string(text)) {}
    Value(const char* text) : content(std::string(text)) {}
    Value(List list) : content(std::move(list)) {}
    Value(Map map) : content(std::move(map)) {}

    bool isAbsent() const { return holds<std::monostate>(); }
    bool isTruth() const { return holds<bool>(); }
    bool isNumber() const { return holds<std::int64_t>() || holds<double>(); }
    bool isText() const { return holds<std::string>(); }
    bool isList() const { return holds<List>(); }
    bool isMap() const { return holds<Map>(); }

    bool truth(bool fallback = false) const;
    double number(double fallback = 0) const;
    // A fraction loses its decimals.
    std::int64_t integer(std::int64_t fallback = 0) const;
    std::string text(std::string_view fallback = "") const;

    // Return an empty list or map if the value is of any other kind.
    const List& list() const;
    const Map& map() const;
    // Return an absent value if the key or place doesn't exist.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](std::size_t place) const;

    // These turn the value into a list or a map if it isn't one yet.
    List& list();
    Map& map();
    Value& operator[](std::string_view key);

    // 3 and 3.0 are the same number.
    friend bool operator==(const Value& a, const Value& b);

private:
    template <class Kind>
    bool holds() const {
        return std::holds_alternative<Kind>(content);
    }

    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Map> content;
};

// Returns nothing for a text that is not JSON, or is nested deeper than any real file.
std::optional<Value> fromJson(std::string_view text);
std::string toJson(const Value& value);

// XML property lists, in which maps and lists are kept on the device.
std::optional<Value> fromPropertyList(std::string_view xml);
std::string toPropertyList(const Value& value);

}  // namespace engine
