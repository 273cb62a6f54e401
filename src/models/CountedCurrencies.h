#pragma once
#include "models/User.h"

namespace Game {

// The currencies that the wallet has no member for are counted in records of features. Finds the player's count; null
// without such a record. `told` gets the record, too: the sideband, if the count is going to change.
int* findCount(const PlayerRecords& own, CurrencyType type, PlayerRecords* told = nullptr);

}
