#pragma once

struct Visit;

// For so many seconds more, or with -1 for ever.
void grantHead(Visit& visit, int icon_id, int seconds);
// The icon that comes with a pet or a skin, if it has one.
void grantPortrait(Visit& visit, int pet_or_skin_id);
