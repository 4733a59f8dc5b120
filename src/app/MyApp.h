#pragma once

#include <functional>

#include "app/Shared.h"

// The running application.
class MyAppModule {
public:
    // Back to the launch scene, with everything loaded anew. Whoever calls stands in what is dropped, so it happens at
    // the end of the frame.
    void restart();

    // False while something stands that the back key must not take away.
    bool isFinshClose = true;

    // Set by the start code: drops and rebuilds the whole game.
    std::function<void()> fix_restart_runtime;
};
inline Shared<MyAppModule> MyApp;
