#pragma once
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// Stands on a CurrencyPill and shows the balance of the signed-in player. A tap leads to where the player can get more.
// Without a player it shows the blueprint's number. A payment shows at once; a gain is counted up and announced once no
// window shows it any more (HeldGains).
class OwnCurrency : public Component {
public:
    CurrencyType currency = CurrencyType::Virtual;  // or Premium

    void getMore();  // opens the store at this currency; the pill's press calls it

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
