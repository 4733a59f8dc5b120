#pragma once

#include <cstdint>

#include "scene.pb.h"
#include "server/guests_save.pb.h"

struct Experience {
    int player = 0, restaurant = 0;
};
Experience experienceOfGuest(const wire::SGetMainSceneInfo& restaurant);

void setOpen(save::Guests& guests, bool business, std::int64_t now);
