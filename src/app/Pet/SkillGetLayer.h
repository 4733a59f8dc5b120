#pragma once

#include "app/ScreenLayer.h"
#include "app/events/PetEvents.h"

// Announces the skills that a pet has just learned, one after another, and then closes.
class SkillGetLayer : public ScreenLayer {
public:
    explicit SkillGetLayer(NewSkills learned);

private:
    void showNext();

    const NewSkills learned;
    std::size_t shown = 0;
};
