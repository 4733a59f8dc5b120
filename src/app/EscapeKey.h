#pragma once

// The desktop's Escape. It is the phone's back key, but at a keyboard everybody expects it to close what lies in front,
// in every edition, and nobody expects it to end the game from there.
void pressEscape();
