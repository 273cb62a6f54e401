#pragma once

// The sentence that tells how to swing. It stands beside the meter until the player has done it, on this device.
namespace Game::SwingRule {

bool isKnown();
void learn();

}
