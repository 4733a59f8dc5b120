#include <gtest/gtest.h>

#include "error_message.pb.h"
#include "proto/Messages.h"

// A number without its message, or a message without a number, would be noticed only when a player needs it.
TEST(Wire, EveryMessageHasItsNumber) {
    const auto* numbers = wire::game_cmd::Id_descriptor();
    for (int i = 1; i < numbers->value_count(); ++i) {
        const auto* number = numbers->value(i);
        const auto message = wire::newMessage(number->number());
        ASSERT_TRUE(message) << number->name();
        EXPECT_EQ(wire::numberOf(*message->GetDescriptor()), number->number());
    }
    EXPECT_FALSE(wire::newMessage(0));
    EXPECT_FALSE(wire::newMessage(65535));
}

TEST(Wire, EveryRefusalHasItsText) {
    const auto* codes = wire::error_message_descriptor();
    for (int i = 1; i < codes->value_count(); ++i)
        EXPECT_TRUE(codes->value(i)->options().HasExtension(wire::desc)) << codes->value(i)->name();
}
