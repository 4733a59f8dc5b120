#pragma once

#include <cassert>
#include <memory>

// Holds the one live object of a shared module (ServerTime, ConfigData, RoleData ...) under its global name.
// Loading again, after an update or a restart, destroys the old object and builds a new one, so a module never has to
// clear itself. The old object is gone before the new one is built: two never live side by side.
template <class T>
class Shared {
public:
    // If T is an interface, the start code names the class that implements it.
    template <class Kind = T>
    void load() {
        unload();
        module = {new Kind, [](T* old) { delete static_cast<Kind*>(old); }};
    }

    void unload() { module.reset(); }

    explicit operator bool() const { return module != nullptr; }

    T* operator->() const {
        assert(module && "the module is used before it is loaded");
        return module.get();
    }

    T& operator*() const { return *operator->(); }

private:
    // The deleter is chosen in load(). Otherwise every file that uses the module would compile its destructor.
    std::unique_ptr<T, void (*)(T*)> module{nullptr, nullptr};
};
