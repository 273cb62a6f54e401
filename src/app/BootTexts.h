#pragma once

namespace engine {
class World;
}

namespace Game {

// Gives the first screen its texts in the player's language, from the texts that came with the game. The localization
// manager takes over as soon as it is there.
void useBootTexts(engine::World& world);

}
