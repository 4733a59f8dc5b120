#include "app/public/GuestPortrait.h"

#include "app/IconPath.h"
#include "engine/Strings.h"

namespace {

constexpr int gladFrom = 9, crossUpTo = 4;

const char* moodFor(std::optional<int> score) {
    if (!score) return "normal";
    return *score >= gladFrom ? "happy" : *score <= crossUpTo ? "angry" : "normal";
}

}  // namespace

bool hasPortrait(int icon) {
    return IconPath->checkFile(engine::formatText("res/battle/lihui/SP_%d/SP_%d.atlas", icon, icon));
}

engine::Ref<engine::Skeleton> guestPortrait(int model, std::optional<int> score, double scale) {
    auto portrait = IconPath->loadPetBigModle(model);
    portrait->setScale(-scale, scale);
    IconPath->changeAction(*portrait, moodFor(score), true);
    return portrait;
}
