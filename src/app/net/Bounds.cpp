#include "app/net/Bounds.h"

#include <google/protobuf/message.h>
#include <google/protobuf/reflection.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <string_view>

using google::protobuf::Message;
using Field = google::protobuf::FieldDescriptor;

namespace {

constexpr int mostRewards = 200, mostSkills = 20;
constexpr std::size_t longestText = 16 << 10;  // bytes
constexpr std::int64_t largestAmount = 1'000'000'000'000'000, latestTime = 100'000'000'000;
constexpr int largestCount = 1'000'000'000, largestAttribute = 100'000, largestLevel = 10'000, largestStep = 1000;

bool isAmong(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

bool isTime(std::string_view name) { return name.ends_with("time"); }

// The largest value of a field. It depends on the field's name only, so that new messages need no line here.
int largestOf(std::string_view name) {
    if (name.ends_with("level")) return largestLevel;
    const bool isKey = name.ends_with("_id") || name.ends_with("_ids") || isAmong(name, {"id", "ids"});
    const bool isMask = isAmong(name, {"help_reward", "vip_rewarded"});
    if (isAmong(name, {"m", "n", "width", "height", "advance", "unlock_num", "gird_id"})) return largestStep;
    if (isKey || isMask || isTime(name)) return std::numeric_limits<int>::max();
    const bool isAttribute =
        isAmong(name, {"colour", "incense", "flavour", "quantity", "appearance", "tart", "sweet", "peppery", "salty",
                       "fresh", "fidelity", "cur_capacity", "speed", "values", "x"});
    return isAttribute ? largestAttribute : largestCount;
}

int longestOf(const Field& list) {
    if (list.name() == "rewards" && list.message_type()) return mostRewards;
    return list.name() == "skill_datas" ? mostSkills : longestList;
}

class Cutter {
public:
    void cut(Message& message) {
        std::vector<const Field*> fields;
        message.GetReflection()->ListFields(message, &fields);
        for (const Field* field : fields) {
            if (field->is_repeated()) cutLength(message, *field);
            cutValues(message, *field);
        }
    }

    bool hasCut = false;

private:
    using Reflection = google::protobuf::Reflection;

    void cutLength(Message& message, const Field& field) {
        const Reflection& reflection = *message.GetReflection();
        const int longest = longestOf(field);
        for (int length = reflection.FieldSize(message, &field); length > longest; --length) {
            reflection.RemoveLast(&message, &field);
            hasCut = true;
        }
    }

    void cutValues(Message& message, const Field& field) {
        switch (field.cpp_type()) {
            case Field::CPPTYPE_INT32:
                return change(message, field, &Reflection::GetInt32, &Reflection::SetInt32,
                              [most = largestOf(field.name())](int value) { return std::clamp(value, -most, most); });
            case Field::CPPTYPE_INT64:
                return change(message, field, &Reflection::GetInt64, &Reflection::SetInt64,
                              [most = isTime(field.name()) ? latestTime : largestAmount](std::int64_t value) {
                                  return std::clamp(value, -most, most);
                              });
            case Field::CPPTYPE_DOUBLE:
                return change(message, field, &Reflection::GetDouble, &Reflection::SetDouble, [](double value) {
                    return std::isnan(value) ? 0 : std::clamp<double>(value, -largestAmount, largestAmount);
                });
            case Field::CPPTYPE_STRING:
                return change(message, field, &Reflection::GetString, &Reflection::SetString,
                              [](std::string text) { return cutToBounds(std::move(text)); });
            case Field::CPPTYPE_MESSAGE:
                return cutRecords(message, field);
            default:
                return;
        }
    }

    void cutRecords(Message& message, const Field& field) {
        const Reflection& reflection = *message.GetReflection();
        if (!field.is_repeated()) return cut(*reflection.MutableMessage(&message, &field));
        for (int i = 0; i < reflection.FieldSize(message, &field); ++i)
            cut(*reflection.MutableRepeatedMessage(&message, &field, i));
    }

    template <class Value, class Set, class Bound>
    void change(Message& message, const Field& field, Value (Reflection::*get)(const Message&, const Field*) const,
                Set set, Bound bound) {
        const Reflection& reflection = *message.GetReflection();
        const auto bounded = [&](const Value& value) {
            Value kept = bound(value);
            hasCut |= kept != value;
            return kept;
        };
        if (!field.is_repeated())
            return (reflection.*set)(&message, &field, bounded((reflection.*get)(message, &field)));
        const auto values = reflection.GetMutableRepeatedFieldRef<Value>(&message, &field);
        for (int i = 0; i < values.size(); ++i) values.Set(i, bounded(values.Get(i)));
    }
};

}  // namespace

bool cutToBounds(Message& message) {
    Cutter cutter;
    cutter.cut(message);
    return cutter.hasCut;
}

std::string cutToBounds(std::string text) {
    if (text.size() <= longestText) return text;
    std::size_t end = longestText;
    while (end > 0 && (text[end] & 0xC0) == 0x80) --end;  // not in the middle of a character
    text.resize(end);
    return text;
}
