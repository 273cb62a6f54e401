#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// What the modal at BlueprintPaths::OOCModal opens with.
struct OutOfCurrencyLoadData {
    std::vector<CurrencyPrice> currenciesInNeed;  // with the whole price, not with what is missing
    // Resolved with the currency that the player wants more of, rejected with a NonFatalException when he gives up.
    Promise<CurrencyPrice> currencyToPurchasePromise{"currency to get more of"};
    Json::Object analyticDictionary;  // tells what he wanted to pay for
};

}
