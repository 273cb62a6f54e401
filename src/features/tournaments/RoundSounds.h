#pragma once

namespace Game {

// A round sounds of the course while a hole is played, and has music of its own while its card is read.
void playSoundsOfHole();
void playSoundsOfCard();

}
