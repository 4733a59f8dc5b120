#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/Shared.h"

// Shared modules that are loaded one after another and unloaded in reverse: each may use those before it, from its
// first moment to its last.
class LoadedModules {
public:
    LoadedModules() = default;
    LoadedModules(const LoadedModules&) = delete;
    LoadedModules& operator=(const LoadedModules&) = delete;
    ~LoadedModules() { unload(); }

    // Where a lower floor declares the module as an interface, Kind is the class that fills it.
    template <class Kind = void, class Module>
    void load(Shared<Module>& module) {
        module.template load<std::conditional_t<std::is_void_v<Kind>, Module, Kind>>();
        unloads.push_back([&module] { module.unload(); });
    }

    void unload() {
        while (!unloads.empty()) {
            const auto last = std::move(unloads.back());
            unloads.pop_back();
            last();
        }
    }

private:
    std::vector<std::function<void()>> unloads;
};
