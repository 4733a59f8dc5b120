#pragma once

// Prepares the screens that follow the launch scene, while the player still looks at that scene: parses their layouts,
// one every tenth of a second, and has their pictures decoded in the background.
void warmUp();
