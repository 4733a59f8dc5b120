#include "app/QvExitTip.h"

#include "app/MyApp.h"
#include "app/NotThereYet.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/GlobalSchedulerHelper.h"
#include "engine/scene/Loop.h"

namespace QvExitTip {

namespace {
constexpr double tip_show_time = 3;
bool is_exit = false;  // the farewell is showing
}  // namespace

void onExit() {
    if (is_exit) {
        SDKCenter->onCloseGame();
        return MyApp->exit();
    }
    is_exit = true;
    notThereYet("the farewell");
    GlobalSchedulerHelper->addOneHandler(
        engine::Loop::current()->scheduler.after(tip_show_time, [] { is_exit = false; }));
}

}  // namespace QvExitTip
