#pragma once

// Handles Escape on a desktop, where it stands for the phone's back key. But in every edition it first closes what is
// in front: at a keyboard everybody expects that, and nobody expects Escape to end the game while something is open.
void pressEscape();
