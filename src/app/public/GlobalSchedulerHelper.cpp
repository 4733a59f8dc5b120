#include "app/public/GlobalSchedulerHelper.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Loop.h"

void GlobalSchedulerHelperModule::removeOneHandler(Handle handle) {
    const auto found = std::find(handlers.begin(), handlers.end(), handle);
    if (found != handlers.end()) handlers.erase(found);
}

void GlobalSchedulerHelperModule::clearAllHandler() {
    for (const Handle handle : std::exchange(handlers, {})) {
        if (auto* loop = engine::Loop::current()) loop->scheduler.cancel(handle);
    }
}
