#include "app/net/ErrorText.h"

#include "engine/text/Catalogue.h"
#include "error_message.pb.h"

std::optional<std::string> error_message_string(int code) {
    const auto* value = wire::error_message_descriptor()->FindValueByNumber(code);
    if (!value || !value->options().HasExtension(wire::desc)) return {};
    return engine::translated(value->options().GetExtension(wire::desc));
}
