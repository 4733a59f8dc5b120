#include "app/MyApp.h"

#include "engine/Log.h"
#include "engine/scene/Loop.h"

void MyAppModule::restart() {
    if (!fix_restart_runtime) return engine::log("restart: nobody has said how");
    engine::Loop::current()->atFrameEnd(fix_restart_runtime);
}
