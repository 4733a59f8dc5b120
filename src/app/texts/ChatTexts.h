#pragma once

#include "app/Language.h"

namespace texts {

struct Chat {
    COLUMNS;
    TEXTS(chat_talk_level, check_talk_person, hint_max_length, not_friends, not_nil_sendmessage);
    FORMATS(1, call_share, chat_time);
};

struct ChatLength {
    COLUMNS;
    TEXTS(to_lang);
};

}  // namespace texts
