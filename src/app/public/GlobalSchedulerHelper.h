#pragma once

#include <vector>

#include "app/Shared.h"
#include "engine/scene/Scheduler.h"

// Keeps a record of the timers that belong to no screen, so that a restart or a reload can end them all.
class GlobalSchedulerHelperModule {
public:
    using Handle = engine::Scheduler::Handle;

    ~GlobalSchedulerHelperModule() { clearAllHandler(); }

    void addOneHandler(Handle handle) { handlers.push_back(handle); }
    void removeOneHandler(Handle handle);
    void clearAllHandler();

private:
    std::vector<Handle> handlers;
};
inline Shared<GlobalSchedulerHelperModule> GlobalSchedulerHelper;
