#include "engine/files/Value.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <sstream>

#include "engine/Strings.h"

namespace engine {

namespace {

const Value absent;
constexpr std::size_t deepest = 100;  // nobody nests deeper; without a limit a hostile text could exhaust the stack

// Builds values straight from the reader's events.
class JsonBuilder : public nlohmann::json_sax<nlohmann::json> {
public:
    Value result;

    bool null() override { return put({}); }
    bool boolean(bool truth) override { return put(truth); }
    bool number_integer(number_integer_t number) override { return put(number); }
    bool number_unsigned(number_unsigned_t number) override {
        // All whole numbers from 0 up arrive here. Those too large for a signed integer are kept as a double.
        return number <= INT64_MAX ? put(number) : put(static_cast<double>(number));
    }
    bool number_float(number_float_t number, const string_t&) override { return put(number); }
    bool string(string_t& text) override { return put(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return open(Value::Map{}); }
    bool key(string_t& name) override {
        names.back() = std::move(name);
        return true;
    }
    bool end_object() override { return close(); }
    bool start_array(std::size_t) override { return open(Value::List{}); }
    bool end_array() override { return close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    Value& place() {
        if (parents.empty()) return result;
        if (parents.back()->isMap()) return (*parents.back())[names.back()] = {};
        return parents.back()->list().emplace_back();
    }
    bool put(Value value) {
        place() = std::move(value);
        return true;
    }
    bool open(Value value) {
        if (parents.size() == deepest) return false;
        Value& opened = place();
        opened = std::move(value);
        parents.push_back(&opened);  // stays valid: the parent gets no new member before this one is closed
        names.emplace_back();
        return true;
    }
    bool close() {
        parents.pop_back();
        names.pop_back();
        return true;
    }

    std::vector<Value*> parents;
    std::vector<std::string> names;
};

nlohmann::json asJson(const Value& value) {
    if (value.isMap()) {
        auto object = nlohmann::json::object();
        for (const auto& [name, member] : value.map()) object[name] = asJson(member);
        return object;
    }
    if (value.isList()) {
        auto array = nlohmann::json::array();
        for (const Value& member : value.list()) array.push_back(asJson(member));
        return array;
    }
    if (value.isText()) return value.text();
    if (value.isTruth()) return value.truth();
    if (value.isAbsent()) return nullptr;
    // Other programs expect 3, not 3.0.
    if (value == Value(value.integer())) return value.integer();
    return value.number();
}

void write(pugi::xml_node parent, const Value& value) {
    if (value.isMap()) {
        auto dict = parent.append_child("dict");
        for (const auto& [name, member] : value.map()) {
            if (member.isAbsent()) continue;
            dict.append_child("key").text().set(name.c_str());
            write(dict, member);
        }
    } else if (value.isList()) {
        auto array = parent.append_child("array");
        for (const Value& member : value.list()) write(array, member);
    } else if (value.isTruth()) {
        parent.append_child(value.truth() ? "true" : "false");
    } else if (value.isNumber()) {
        const bool whole = value == Value(value.integer());
        char digits[32];
        const auto end = std::to_chars(digits, digits + sizeof digits - 1, value.number()).ptr;
        *end = '\0';
        if (whole)
            parent.append_child("integer").text().set(static_cast<long long>(value.integer()));
        else
            parent.append_child("real").text().set(digits);
    } else {
        parent.append_child("string").text().set(value.text().c_str());
    }
}

// The first element from this node on: blanks between elements are no content.
pugi::xml_node element(pugi::xml_node node) {
    while (node && node.type() != pugi::node_element) node = node.next_sibling();
    return node;
}

std::optional<Value> read(pugi::xml_node node, std::size_t depth) {
    const std::string_view kind = node.name();
    const std::string_view text = node.text().get();
    if (kind == "string" || kind == "date") return Value(text);
    if (kind == "true" || kind == "false") return Value(kind == "true");
    if (kind == "integer" || kind == "real") {
        const Value number(text);
        return kind == "integer" ? Value(number.integer()) : Value(number.number());
    }
    if (depth == deepest) return std::nullopt;
    if (kind == "array") {
        Value::List list;
        for (pugi::xml_node child = element(node.first_child()); child; child = element(child.next_sibling())) {
            auto member = read(child, depth + 1);
            if (!member) return std::nullopt;
            list.push_back(std::move(*member));
        }
        return list;
    }
    if (kind == "dict") {
        Value::Map map;
        for (pugi::xml_node key = element(node.first_child()); key; key = element(key.next_sibling())) {
            const std::string name = key.text().get();
            const std::string_view kindOfKey = key.name();
            key = element(key.next_sibling());
            auto member = read(key, depth + 1);
            if (kindOfKey != "key" || !member) return std::nullopt;
            map.insert_or_assign(name, std::move(*member));
        }
        return map;
    }
    return std::nullopt;
}

}  // namespace

bool operator==(const Value& a, const Value& b) {
    if (a.isNumber() && b.isNumber() && a.content.index() != b.content.index()) return a.number() == b.number();
    return a.content == b.content;
}

bool Value::truth(bool fallback) const {
    if (const bool* truth = std::get_if<bool>(&content)) return *truth;
    if (isNumber()) return number() != 0;
    if (isText()) return text() == "true" || (text() != "false" && fallback);
    return fallback;
}

double Value::number(double fallback) const {
    if (const double* number = std::get_if<double>(&content)) return *number;
    if (const std::int64_t* whole = std::get_if<std::int64_t>(&content)) return static_cast<double>(*whole);
    if (const std::string* text = std::get_if<std::string>(&content)) return parseNumber(*text).value_or(fallback);
    return fallback;
}

std::int64_t Value::integer(std::int64_t fallback) const {
    if (const std::int64_t* whole = std::get_if<std::int64_t>(&content)) return *whole;
    if (const std::string* text = std::get_if<std::string>(&content)) {
        // Ids of 19 digits do not fit a double.
        std::int64_t whole = 0;
        const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), whole);
        if (error == std::errc() && end == text->data() + text->size()) return whole;
        if (!parseNumber(*text)) return fallback;
    }
    if (!isNumber() && !isText()) return fallback;
    return FormatValue(number()).integer();
}

std::string Value::text(std::string_view fallback) const {
    if (const std::string* text = std::get_if<std::string>(&content)) return *text;
    if (const std::int64_t* whole = std::get_if<std::int64_t>(&content)) return std::to_string(*whole);
    if (const double* number = std::get_if<double>(&content)) return numberText(*number);
    if (const bool* truth = std::get_if<bool>(&content)) return *truth ? "true" : "false";
    return std::string(fallback);
}

const Value::List& Value::list() const {
    static const List none;
    const List* list = std::get_if<List>(&content);
    return list ? *list : none;
}

const Value::Map& Value::map() const {
    static const Map none;
    const Map* map = std::get_if<Map>(&content);
    return map ? *map : none;
}

const Value& Value::operator[](std::string_view key) const {
    const auto found = map().find(key);
    return found == map().end() ? absent : found->second;
}

const Value& Value::operator[](std::size_t place) const { return place < list().size() ? list()[place] : absent; }

Value::List& Value::list() {
    if (!isList()) content = List{};
    return std::get<List>(content);
}

Value::Map& Value::map() {
    if (!isMap()) content = Map{};
    return std::get<Map>(content);
}

Value& Value::operator[](std::string_view key) {
    const auto found = map().find(key);
    return found == map().end() ? map()[std::string(key)] : found->second;
}

std::optional<Value> fromJson(std::string_view text) {
    JsonBuilder builder;
    if (!nlohmann::json::sax_parse(text, &builder)) return std::nullopt;
    return std::move(builder.result);
}

std::string toJson(const Value& value) {
    return asJson(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

std::optional<Value> fromPropertyList(std::string_view xml) {
    // Texts come back as they were written, blanks and line ends included.
    constexpr unsigned flags = pugi::parse_escapes | pugi::parse_cdata | pugi::parse_ws_pcdata_single;
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size(), flags)) return std::nullopt;
    return read(document.child("plist").first_child(), 0);
}

std::string toPropertyList(const Value& value) {
    pugi::xml_document document;
    auto head = document.append_child(pugi::node_declaration);
    head.append_attribute("version") = "1.0";
    head.append_attribute("encoding") = "UTF-8";
    auto plist = document.append_child("plist");
    plist.append_attribute("version") = "1.0";
    write(plist, value);
    std::ostringstream out;
    document.save(out, "  ", pugi::format_indent, pugi::encoding_utf8);
    return std::move(out).str();
}

}  // namespace engine
