#pragma once

namespace engine {

class World;

// Opens, beside the frames, the typefaces that stand in for others. Without this, the first letter that a typeface
// lacks, such as one in somebody's name, waits for all of them.
void openFallbackFontsBesideFrames(World& world);

}
