#pragma once

struct Visit;

// Gives the player this icon for `seconds` more, or for ever if that is -1.
void grantHead(Visit& visit, int icon_id, int seconds);
// Gives the player the icon that comes with a pet or a skin, if it has one.
void grantPortrait(Visit& visit, int pet_or_skin_id);
