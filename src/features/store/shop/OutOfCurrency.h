#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// What the modal at BlueprintPaths::OOCModal opens with.
struct OutOfCurrencyLoadData {
    std::vector<CurrencyPrice> currenciesInNeed;  // with the whole price, not only the missing part
    // Resolved with the currency that the player wants more of, rejected with a NonFatalException if
    // the player gives up.
    Promise<CurrencyPrice> currencyToPurchasePromise{"currency to get more of"};
    Json::Object analyticDictionary;  // what the player wanted to pay for
};

}
