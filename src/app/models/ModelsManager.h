#pragma once

#include <memory>
#include <vector>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

class MessageHandlers;

// Every message handler of the client, and the requests that a login and a new day bring.
class ModelsManagerModule {
public:
    ModelsManagerModule();
    ~ModelsManagerModule();

    // Before the connection opens.
    void init();
    void clean();

    // Asks for everything that the game needs. The server answers in the same order.
    void requestInit();
    void requestUpdateDay(bool newWeek);
    void requestUpdateDaySetTime(int reset_time);

private:
    std::vector<std::unique_ptr<MessageHandlers>> models;
    Listening events;
    int week = 0;  // of the last refresh
};
inline Shared<ModelsManagerModule> ModelsManager;
