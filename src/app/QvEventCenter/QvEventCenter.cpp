#include "app/QvEventCenter/QvEventCenter.h"

#include <algorithm>

void QvEventCenterModule::store(std::string_view event, Listener listener, Handler handler) {
    auto& entries = event_pool[event];
    const auto known = std::ranges::find(entries, listener, &Entry::listener);
    auto shared = std::make_shared<Handler>(std::move(handler));
    if (known != entries.end())
        (*known)->handler = std::move(shared);
    else
        entries.push_back(std::make_shared<Entry>(Entry{listener, std::move(shared)}));
}

void QvEventCenterModule::remove(std::string_view event, Listener listener) {
    const auto pool = event_pool.find(event);
    if (pool == event_pool.end()) return;
    std::erase_if(pool->second, [&](const auto& entry) {
        if (entry->listener != listener) return false;
        entry->handler.reset();  // a dispatch under way skips it
        return true;
    });
    if (pool->second.empty()) event_pool.erase(pool);
}

void QvEventCenterModule::RemoveAllEvents(Listener listener) {
    std::vector<std::string_view> names;
    for (const auto& [name, entries] : event_pool) names.push_back(name);
    for (const auto name : names) remove(name, listener);
}

bool QvEventCenterModule::dispatch(std::string_view event, const void* param) {
    const auto pool = event_pool.find(event);
    if (pool == event_pool.end()) return true;
    // Handlers may register and remove listeners, themselves included: the copies keep what is running alive.
    const Entries entries = pool->second;
    for (const auto& entry : entries) {
        if (const auto handler = entry->handler) (*handler)(param);
    }
    return false;
}
