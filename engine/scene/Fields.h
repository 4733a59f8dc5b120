#pragma once

#include <any>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Values and functions of any type that code attaches to a node or a layout map, by name. Any of them may be absent.
class Fields {
public:
    template <class T>
    void set(std::string_view name, T value) {
        if (!values) values = std::make_unique<Values>();
        (*values)[std::string(name)] = std::move(value);
    }
    // Null if the field is absent or holds another type.
    template <class T>
    T* get(std::string_view name) const {
        if (!values) return nullptr;
        const auto found = values->find(name);
        return found == values->end() ? nullptr : std::any_cast<T>(&found->second);
    }
    template <class T>
    T get(std::string_view name, T fallback) const {
        const T* value = get<T>(name);
        return value ? *value : fallback;
    }
    bool has(std::string_view name) const { return values && values->find(name) != values->end(); }
    void remove(std::string_view name) {
        if (!values) return;
        if (const auto found = values->find(name); found != values->end()) values->erase(found);
    }

private:
    using Values = std::map<std::string, std::any, std::less<>>;
    std::unique_ptr<Values> values;  // most nodes have none
};

}  // namespace engine
