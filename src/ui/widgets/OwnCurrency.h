#pragma once
#include "engine/interface/Label.h"
#include "engine/world/World.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// Stands on a CurrencyPill and shows the balance of the signed-in player. A tap leads to where the player can get more.
// Without a player it shows the blueprint's number. A payment shows at once; a gain is counted up and announced once no
// window shows it any more (HeldGains).
class OwnCurrency : public Component {
public:
    CurrencyType currency = CurrencyType::Virtual;  // or Premium
    int longest = 7;                                // letters of an amount that is told in full

    void getMore();  // opens the store at this currency; the pill's press calls it

    void created() override;
    void update() override;
    static void describe(Fields<OwnCurrency>& f);

private:
    std::optional<std::int64_t> balance() const;
    std::string told(std::int64_t amount) const;
    void show(std::int64_t amount);
    void showIfKnown();
    void tellGain(std::int64_t amount);
    void soundCount();
    void endGain();

    Ref<Label> label, gainLabel;
    std::optional<std::int64_t> shown;
    std::optional<double> gainSince;  // real time of the world
    Tween counting, ending;
};

// Keeps back the gains on the currency pills while a window shows what the player has won. As long as one of these
// objects exists, no pill shows a gain. They do when the last one ends.
class HeldGains {
public:
    HeldGains() { ++held(); }
    HeldGains& operator=(HeldGains&&) = delete;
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
