#include "app/public/ComingSoon.h"

#include "app/NotThereYet.h"
#include "app/public/MoveMessage.h"
#include "app/texts/MainScreenTexts.h"

void comingSoon(std::string_view name) {
    notThereYet(name);
    MoveMessage->show(Language->mainui.coming_soon);
}
