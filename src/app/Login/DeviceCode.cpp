#include "app/Login/DeviceCode.h"

#include <openssl/rand.h>

#include <stdexcept>

#include "engine/files/Codecs.h"
#include "engine/files/Settings.h"
#include "rules/GuestKey.h"

namespace {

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
    engine::settings.flush();  // before a server knows it: it is the only way back to the restaurant
    return code;
}
