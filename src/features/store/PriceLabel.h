#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "models/GameDataVocabulary.h"

namespace Game {

struct StoreItemDefn;

// Put on a PriceTag: shows what something costs. It is pale while the player has too little, but can still be pressed,
// since that leads to more of the currency.
//     PriceTag price  onClick=buy
//       + PriceLabel
class PriceLabel : public Component {
public:
    void setCosts(std::vector<CurrencyPrice> prices);  // nothing to pay is "Free"
    void setWord(const std::string& word);             // in place of a price
    // Shows what an entry costs. For real money the store sells a token, which has the price. `token` is none if the
    // store does not sell it.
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
