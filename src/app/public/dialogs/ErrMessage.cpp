#include "app/public/dialogs/ErrMessage.h"

#include <string>

#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/net/CFightData.h"
#include "app/net/ErrorText.h"
#include "app/public/dialogs/Alert.h"
#include "engine/files/Codecs.h"
#include "error_message.pb.h"

namespace {

void reportBattleLog() {
    const std::string& told = CFightData.battle_log_buf;
    if (!told.empty()) QVutil->send_log(QVutil->printHex(engine::zlib::compress(told, 9)), LogType::Battle);
}

}  // namespace

void ErrMessageModule::show(int ret) {
    if (ret == wire::GUILD_NOT_EXIST) return;
    const auto text = error_message_string(ret);
    if (ret == wire::NOT_SYNCHRONOUS) {
        reportBattleLog();
        return Alert->showInTurn(*text, AlertModule::TYPE_OK, [](bool) { MyApp->restart(); });
    }
    Alert->show(text.value_or(std::to_string(ret)));
}
