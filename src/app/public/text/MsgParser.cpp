#include "app/public/text/MsgParser.h"

#include <algorithm>
#include <iterator>

#include "engine/Strings.h"

namespace {

struct Characters {
    char32_t first, last;
};
constexpr Characters Foutlib[] = {
    {U'가', U'힣'},  // the syllables
    {U'ㄱ', U'ㅣ'},  // letters by themselves
    // for players without a Korean keyboard
    {U'A', U'Z'},
    {U'a', U'z'},
    {U'0', U'9'},
};

bool isAllowed(char32_t character) {
    return std::any_of(std::begin(Foutlib), std::end(Foutlib),
                       [&](const Characters& range) { return range.first <= character && character <= range.last; });
}

}  // namespace

bool MsgParserModule::checkFoutlib(std::string_view name) const {
    while (!name.empty())
        if (!isAllowed(engine::utf8::next(name))) return false;
    return true;
}

std::string MsgParserModule::getString(std::string_view text) const {
    std::string masked;
    while (!text.empty()) {
        std::string_view rest = text;
        const bool allowed = isAllowed(engine::utf8::next(rest));
        const std::string_view character = text.substr(0, text.size() - rest.size());
        masked += allowed ? std::string(character.size(), '*') : std::string(character);
        text = rest;
    }
    return masked;
}
