#pragma once
// From a message to its number on the wire and back.
#include <google/protobuf/message.h>

#include <memory>
#include <string>

#include "game_cmd.pb.h"

namespace wire {

// 0 for a record that is no message of its own.
inline int numberOf(const google::protobuf::Descriptor& type) {
    game_cmd::Id id = game_cmd::NONE;
    game_cmd::Id_Parse(type.name(), &id);
    return id;
}

template <class Message>
int numberOf() {
    return numberOf(*Message::descriptor());
}

// An empty message of that number; nothing for a number that no message has.
inline std::unique_ptr<google::protobuf::Message> newMessage(int number) {
    const std::string& name = game_cmd::Id_Name(static_cast<game_cmd::Id>(number));
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("wire." + name);
    if (!type) return nullptr;
    return std::unique_ptr<google::protobuf::Message>(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

}  // namespace wire
