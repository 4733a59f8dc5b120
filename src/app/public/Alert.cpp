#include "app/public/Alert.h"

#include "engine/Log.h"

void AlertModule::notThereYet(const Dialog& dialog) {
    engine::log("dialogs are not there yet, so nobody sees \"{}\"", dialog.msg);
}
