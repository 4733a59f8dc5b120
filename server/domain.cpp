#include "server/domain.h"

#include <stdexcept>

#include "proto/Answers.h"

namespace {

// Filled before main begins, and only read afterwards.
std::multimap<std::string, void (*)(Duties&)>& offers() {
    static std::multimap<std::string, void (*)(Duties&)> all;
    return all;
}

const std::string& nameOf(int number) { return wire::game_cmd::Id_Name(wire::game_cmd::Id(number)); }

}  // namespace

Domain::Domain(const char* name, void (*offer)(Duties&)) { offers().emplace(name, offer); }

Duties::Duties() {
    for (const auto& [name, offer] : offers()) offer(*this);
}

Duties::Answer& Duties::newAnswer(int number) {
    if (answers.contains(number)) throw std::logic_error("two domains answer " + nameOf(number));
    return answers[number] = {{}, wire::answerTo(number), false};
}

const Duties::Answer* Duties::find(int number) {
    const auto found = answers.find(number);
    if (found != answers.end()) return &found->second;

    if (!wire::isRequest(number)) return nullptr;
    return &(answers[number] = {{}, wire::answerTo(number), false});
}

void Duties::tell(Visit& visit, std::type_index type, const void* event) const {
    const auto found = listeners.find(type);
    if (found == listeners.end()) return;
    for (const auto& listener : found->second) listener(visit, event);
}
