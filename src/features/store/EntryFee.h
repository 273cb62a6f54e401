#pragma once
#include "engine/async/Promise.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

// What the player pays an entry with that costs either coins or tickets. Only who has the tickets is asked. Rejected with
// a NonFatalException when the question is closed.
Promise<CurrencyPrice> chooseFee(const CurrencyPrice& coins, const CurrencyPrice& tickets);

}
