#pragma once

// What the player has done once on this device. Until then, the game tells how to do it.
namespace Game {

enum class Gesture { Aim, Swing };

bool isLearned(Gesture gesture);
void learn(Gesture gesture);

}
