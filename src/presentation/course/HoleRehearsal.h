#pragma once

namespace engine {
class Scenery;
}

namespace Game {

// Draws a tiny hole with everything that one can have, out of sight, so that the shaders are ready and no frame waits
// for them when a hole comes. Takes a quarter of a second: for start-up, under the loading screen.
void rehearseHole(engine::Scenery& scenery);

}
