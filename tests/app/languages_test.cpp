// Texts of the translated editions that none of the screens in tools/shot shows.
#include "Editions.h"
#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MailData.h"
#include "app/net/ErrorText.h"
#include "engine/Strings.h"
#include "error_message.pb.h"

namespace {

MATCHER(IsTranslated, "") {
    return std::ranges::none_of(arg, [](unsigned char lead) { return lead >= 0xEA && lead <= 0xED; });
}

struct Abroad : Played, testing::WithParamInterface<Country> {
    Abroad() : Played({.edition = GetParam(), .entered = false}) { enter("Momo"); }
};

TEST_P(Abroad, RefusalsAndLettersAreInItsLanguage) {
    const auto* codes = wire::error_message_descriptor();
    for (int i = 1; i < codes->value_count(); ++i)
        EXPECT_THAT(error_message_string(codes->value(i)->number()).value(), IsTranslated());

    ASSERT_FALSE(MailData->mail_list.empty());
    for (const auto& mail : MailData->mail_list) EXPECT_THAT(mail.title + mail.sender + mail.context, IsTranslated());
}

TEST_P(Abroad, NoNameOfTheDiceIsTooLongForTheServer) {
    int longest = 0;
    for (const auto part : {&PlayerNameRow::name1, &PlayerNameRow::name2, &PlayerNameRow::name3}) {
        int length = 0;
        for (const auto& row : ConfigData->st_player_name)
            length = std::max(length, int(engine::utf8::length(row.*part)));
        longest += length;
    }
    EXPECT_LE(longest, 8);
}

INSTANTIATE_TEST_SUITE_P(Languages, Abroad, testing::ValuesIn(editionsWhere(isTranslated)));

}  // namespace
