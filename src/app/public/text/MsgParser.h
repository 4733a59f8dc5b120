#pragma once

#include <string>
#include <string_view>

#include "app/Shared.h"

// The characters of which players' names are made in the Korea edition.
class MsgParserModule {
public:
    // Whether the name holds nothing else. The empty one passes: the server answers that.
    bool checkFoutlib(std::string_view name) const;
    // The text with an asterisk for every byte of an allowed character.
    std::string getString(std::string_view text) const;
};
inline Shared<MsgParserModule> MsgParser;
