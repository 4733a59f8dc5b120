#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/Shared.h"

// Loads shared modules one after another, and unloads them in reverse order. So each module can use those before it,
// even in its constructor and destructor.
class LoadedModules {
public:
    LoadedModules() = default;
    LoadedModules(const LoadedModules&) = delete;
    LoadedModules& operator=(const LoadedModules&) = delete;
    ~LoadedModules() { unload(); }

    // If a lower floor (see CONTRIBUTING.md) declares the module as an interface, Kind is the class that implements
    // it.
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
