#include "app/Login/DeviceCode.h"

#include <openssl/rand.h>

#include <stdexcept>

#include "app/public/GlobalSchedulerHelper.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Codecs.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "rules/GuestKey.h"

namespace {

constexpr double betweenWarnings = 600;

std::string randomCode() {
    unsigned char bytes[32];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("the system has no random numbers");
    return engine::sha256({reinterpret_cast<const char*>(bytes), sizeof bytes}).substr(0, 32);
}

}  // namespace

std::string deviceCode() {
    const std::string kept = engine::settings.getText("machine_info");
    if (!kept.empty() && kept != GuestKey::common) return kept;
    const std::string code = std::string(kept.empty() ? "" : GuestKey::heirMark) + randomCode();
    engine::settings.set("machine_info", code);
    engine::settings.save();  // before a server knows it: it is the only way back to the restaurant
    return code;
}

bool isDeviceCodeSafe() { return engine::settings.isSaved("machine_info"); }

void warnWhileDeviceCodeIsUnsafe() {
    const auto warn = [] {
        if (!isDeviceCodeSafe()) Alert->show(Language->loginui.key_not_kept);
    };
    warn();
    GlobalSchedulerHelper->addOneHandler(engine::Loop::current()->scheduler.every(betweenWarnings, warn));
}
