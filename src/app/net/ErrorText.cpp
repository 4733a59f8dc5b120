#include "app/net/ErrorText.h"

#include "error_message.pb.h"

std::optional<std::string> error_message_string(int code) {
    const auto* value = wire::error_message_descriptor()->FindValueByNumber(code);
    if (!value || !value->options().HasExtension(wire::desc)) return {};
    return value->options().GetExtension(wire::desc);
}
