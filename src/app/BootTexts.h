#pragma once

namespace engine {
class World;
}

namespace Game {

// Gives the first screen its texts, in the player's language, from those that came with the game. The localization
// manager takes over when it is there.
void useBootTexts(engine::World& world);

}
