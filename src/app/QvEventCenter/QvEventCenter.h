#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/QvEventCenter/QvEvent.h"
#include "app/Shared.h"

// Tells whoever is interested what changed, so that a message handler never needs to know which screens are open.
class QvEventCenterModule {
public:
    // Any object; only its identity counts. It has at most one handler for an event: a later one takes its place.
    using Listener = const void*;

    // The handler may take the event's parameter or leave it.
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

    // Calls every listener before it returns; in no particular order. True when there was none.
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
        std::shared_ptr<Handler> handler;  // none once it is removed
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    void store(std::string_view event, Listener listener, Handler handler);
    void remove(std::string_view event, Listener listener);
    bool dispatch(std::string_view event, const void* param);

    std::map<std::string_view, Entries> event_pool;
};
inline Shared<QvEventCenterModule> QvEventCenter;

// What a shared module listens to: as a member of it, this hears of events for as long as the module lives.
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
