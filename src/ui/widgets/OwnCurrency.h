#pragma once
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// On a CurrencyPill: keeps it at what the signed-in player has, and leads to more. Without a player it shows what the
// blueprint says. What he pays is gone at once; what he gets is counted up and told, once no window shows it any more
// (HeldGains).
class OwnCurrency : public Component {
public:
    CurrencyType currency = CurrencyType::Virtual;  // or Premium

    void getMore();  // in the store; what the pill is pressed for

    void created() override;
    void update() override;
    static void describe(Fields<OwnCurrency>& f);

private:
    std::optional<std::int64_t> balance() const;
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

}
