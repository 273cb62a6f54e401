#pragma once

namespace Game {

// Tells the player that a purchase did not happen. Silent while the game has something worse to say.
void showTransactionError();

}
