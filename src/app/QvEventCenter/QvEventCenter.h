#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/QvEventCenter/QvEvent.h"
#include "app/Shared.h"

// Tells listeners what has changed, so that a message handler never needs to know which screens are open.
class QvEventCenterModule {
public:
    // Identifies a listener by the address of any object, which is only compared. A listener has at most one handler
    // for each event: a later one replaces it.
    using Listener = const void*;

    // The handler takes the event's parameter, or nothing.
    template <class Param, class Handler>
    void RegisterEvent(const Event<Param>& event, Listener listener, Handler handler) {
        if constexpr (std::is_invocable_v<Handler&>)
            store(event.name, listener, [handler = std::move(handler)](const void*) mutable { handler(); });
        else
            store(event.name, listener, [handler = std::move(handler)](const void* param) mutable {
                handler(*static_cast<const Param*>(param));
            });
    }

    template <class Param>
    void RemoveEvent(const Event<Param>& event, Listener listener) {
        remove(event.name, listener);
    }
    void RemoveAllEvents(Listener listener);

    // Calls every listener before it returns, in no particular order. Returns true if there was no listener.
    template <class Param>
    bool DispichEvent(const Event<Param>& event, const std::type_identity_t<Param>& param) {
        return dispatch(event.name, &param);
    }
    template <class Param>
    bool DispichEvent(const Event<Param>& event) {
        if constexpr (std::is_void_v<Param>)
            return dispatch(event.name, nullptr);
        else
            return DispichEvent(event, Param{});
    }

private:
    using Handler = std::function<void(const void* param)>;
    struct Entry {
        Listener listener;
        std::shared_ptr<Handler> handler;  // null once the listener is removed
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    void store(std::string_view event, Listener listener, Handler handler);
    void remove(std::string_view event, Listener listener);
    bool dispatch(std::string_view event, const void* param);

    std::map<std::string_view, Entries> event_pool;
};
inline Shared<QvEventCenterModule> QvEventCenter;

// Registers handlers for a shared module. As a member of the module, it removes them when the module is destroyed.
class Listening {
public:
    Listening() = default;
    Listening(const Listening&) = delete;
    Listening& operator=(const Listening&) = delete;
    ~Listening() {
        if (QvEventCenter) QvEventCenter->RemoveAllEvents(this);
    }

    template <class Param, class Handler>
    void on(const Event<Param>& event, Handler handler) {
        QvEventCenter->RegisterEvent(event, this, std::move(handler));
    }
};
