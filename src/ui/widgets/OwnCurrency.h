#pragma once
#include "engine/interface/Label.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

// On a CurrencyPill: keeps it at what the signed-in player has, and leads to more. Without a player it shows what the
// blueprint says.
class OwnCurrency : public Component {
public:
    CurrencyType currency = CurrencyType::Virtual;  // or Premium

    void getMore();  // in the store; what the pill is pressed for

    void created() override;
    void update() override;
    static void describe(Fields<OwnCurrency>& f);

private:
    void showIfKnown();
    Ref<Label> label;
    std::optional<std::int64_t> shown;
};

}
