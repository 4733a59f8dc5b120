#pragma once

#include <memory>
#include <vector>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

class MessageHandlers;

// Holds every message handler of the client, and sends the requests that are due at a login and on a new day.
class ModelsManagerModule {
public:
    ModelsManagerModule();
    ~ModelsManagerModule();

    // Call before the connection opens.
    void init();
    void clean();

    // Requests everything that the game needs. The server answers in the same order.
    void requestInit();
    void requestUpdateDay(bool newWeek);
    void requestUpdateDaySetTime(int reset_time);

private:
    std::vector<std::unique_ptr<MessageHandlers>> models;
    Listening events;
    int week = 0;  // of the last refresh
};
inline Shared<ModelsManagerModule> ModelsManager;
