#pragma once

namespace Game {

// A round plays the sounds of the course during a hole, and other music while the player reads the card.
void playSoundsOfHole();
void playSoundsOfCard();

}
