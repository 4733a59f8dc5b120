#include "app/public/dialogs/ErrMessage.h"

#include <string>

#include "app/MyApp.h"
#include "app/net/ErrorText.h"
#include "app/public/dialogs/Alert.h"
#include "error_message.pb.h"

void ErrMessageModule::show(int ret) {
    if (ret == wire::GUILD_NOT_EXIST) return;
    const auto text = error_message_string(ret);
    if (ret == wire::NOT_SYNCHRONOUS)
        return Alert->showInTurn(*text, AlertModule::TYPE_OK, [](bool) { MyApp->restart(); });
    Alert->show(text.value_or(std::to_string(ret)));
}
