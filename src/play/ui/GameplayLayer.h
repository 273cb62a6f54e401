#pragma once

// Hides and shows the whole interface of play, for players who have chosen to see only the course while the
// ball is on its way.
namespace Game::GameplayLayer {

void setVisible(bool isVisible);  // does nothing unless the player's settings say so

}
