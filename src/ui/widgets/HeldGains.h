#pragma once
#include "engine/world/World.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

// Keeps back the gains on the currency pills while a window shows what the player has won. As long as one of these
// objects exists, no pill shows a gain. They do when the last one ends.
class HeldGains {
public:
    HeldGains() { ++held(); }
    HeldGains(const HeldGains&) = delete;
    ~HeldGains() { --held(); }
    static bool areThere() { return held() > 0; }

private:
    struct Count {
        int windows = 0;
    };
    static int& held() { return World::current().part<Count>().windows; }
};

// The same for one gain that is on its way to its pill. The player's balance holds it already, so a pill that comes only
// now begins without it.
class FlyingGain : HeldGains {
public:
    FlyingGain(CurrencyType currency, std::int64_t amount) : currency(currency), amount(amount) {
        of(currency) += amount;
    }
    ~FlyingGain() { of(currency) -= amount; }
    static std::int64_t& of(CurrencyType currency) { return World::current().part<Flying>().amounts[currency]; }

private:
    struct Flying {
        std::map<CurrencyType, std::int64_t> amounts;
    };
    const CurrencyType currency;
    const std::int64_t amount;
};

}
