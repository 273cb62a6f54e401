#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"
#include "ui/views/Window.h"

namespace Game {

struct OutOfCurrencyLoadData {
    std::vector<CurrencyPrice> currenciesInNeed;  // with the whole price, not only the missing part
    // Resolved with the currency that the player wants more of, rejected with a NonFatalException if
    // the player gives up.
    Promise<CurrencyPrice> currencyToPurchasePromise{"currency to get more of"};
    Json::Object analyticDictionary;  // what the player wanted to pay for
};
inline constexpr Window<OutOfCurrencyLoadData> oocModal{"Blueprints/Modals/OOC/OOCModal"};

}
