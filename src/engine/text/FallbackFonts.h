#pragma once

namespace engine {

class World;

// Opens the typefaces that stand in for others beside the frames. Without this, the first letter that a typeface lacks,
// such as one in somebody's name, waits for all of them.
void openFallbackFontsBesideFrames(World& world);

}
