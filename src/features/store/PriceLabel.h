#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "models/GameDataVocabulary.h"

namespace Game {

struct StoreItemDefn;

// On a PriceTag: what something costs. It goes pale while the player has too little, and can be pressed all the same,
// since that leads to more.
//     PriceTag price  onClick=buy
//       + PriceLabel
class PriceLabel : public Component {
public:
    void setCosts(std::vector<CurrencyPrice> prices);  // nothing to pay is "Free"
    void setWord(const std::string& word);             // in place of a price
    // What an entry costs. Real money buys a token, whose price the store knows; none when it sells none.
    void setEntry(const CurrencyPrice& price, const StoreItemDefn* token);

    void created() override;
    static void describe(Fields<PriceLabel>& f);

private:
    void showWhetherPayable();
    Ref<Label> label;
    Ref<Picture> icon;
    std::vector<CurrencyPrice> costs;
    bool isTooDear = false;
};

}
