#include "app/public/MoveMessage.h"

#include "engine/Log.h"

void MoveMessageModule::notThereYet(const std::string& msg) {
    engine::log("short messages are not there yet, so nobody sees \"{}\"", msg);
}
