#pragma once

#include <string>
#include <string_view>

#include "app/Shared.h"

// The characters that players' names may have in the Korea edition.
class MsgParserModule {
public:
    // Whether the name has only these characters. An empty name passes; the server refuses it.
    bool checkFoutlib(std::string_view name) const;
    // Returns the text with an asterisk in place of every byte of an allowed character.
    std::string getString(std::string_view text) const;
};
inline Shared<MsgParserModule> MsgParser;
