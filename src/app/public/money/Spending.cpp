#include "app/public/money/Spending.h"

#include "app/ScreenLayer.h"
#include "app/public/dialogs/MoveMessage.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr std::string_view mark = "spends";
}

void SpendingModule::rest(double seconds, std::string word) {
    until = Loop::current()->time() + seconds;
    this->word = std::move(word);
}

bool SpendingModule::isAtRest() const { return Loop::current()->time() < until; }

void onSpend(Node& button, std::function<void()> spend) {
    button.fields.set(mark, true);
    onTap(button, [spend = std::move(spend)] {
        if (!Spending->isAtRest()) return spend();
        if (!Spending->reason().empty()) MoveMessage->show(Spending->reason());
    });
}

bool isResting(const Node& button) { return Spending && Spending->isAtRest() && button.fields.get(mark, false); }
