#pragma once
#include "engine/async/Promise.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

// Finds out how the player pays an entry that costs either coins or tickets. Only players who have the tickets are
// asked. Rejected with a NonFatalException if the question is closed.
Promise<CurrencyPrice> chooseFee(const CurrencyPrice& coins, const CurrencyPrice& tickets);

}
