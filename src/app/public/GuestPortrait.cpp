#include "app/public/GuestPortrait.h"

#include "app/IconPath.h"

namespace {

constexpr int gladFrom = 9, crossUpTo = 4;

const char* moodFor(std::optional<int> score) {
    if (!score) return "normal";
    return *score >= gladFrom ? "happy" : *score <= crossUpTo ? "angry" : "normal";
}

}  // namespace

engine::Ref<engine::Skeleton> guestPortrait(int model, std::optional<int> score, double scale) {
    auto portrait = IconPath->loadPetBigModle(model);
    portrait->setScale(-scale, scale);
    IconPath->changeAction(*portrait, moodFor(score), true);
    return portrait;
}
