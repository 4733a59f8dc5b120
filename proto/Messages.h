#pragma once
// Finds a message's number on the wire, and the message for a number.
#include <google/protobuf/message.h>

#include <memory>
#include <string>

#include "game_cmd.pb.h"

namespace wire {

// The number of a message type. 0 for a record that is only a part of messages.
inline int numberOf(const google::protobuf::Descriptor& type) {
    game_cmd::Id id = game_cmd::NONE;
    game_cmd::Id_Parse(type.name(), &id);
    return id;
}

template <class Message>
int numberOf() {
    return numberOf(*Message::descriptor());
}

// Returns an empty message of the type with this number. Null if no message has the number.
inline std::unique_ptr<google::protobuf::Message> newMessage(int number) {
    const std::string& name = game_cmd::Id_Name(static_cast<game_cmd::Id>(number));
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("wire." + name);
    if (!type) return nullptr;
    return std::unique_ptr<google::protobuf::Message>(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

}  // namespace wire
