#pragma once

// While the player looks at the launch scene, gets ready what the first screens after it are made of: their layouts are
// parsed, one a frame, and their pictures decoded beside the game.
void warmUp();
