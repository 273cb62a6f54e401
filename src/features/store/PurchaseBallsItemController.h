#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/UIBall3D.h"
#include "features/store/PriceLabel.h"

namespace Game {

// One pack of a ball: how many, and what they cost. The blueprint is Components/PurchaseBallsItem; what its button does
// is up to the window.
class PurchaseBallsItemController : public Component {
public:
    Ref<Button> purchaseButton;

    // A disabled one is grey and cannot be pressed, and its ball lies still.
    void setData(const std::string& ballId, int quantity, const CurrencyPrice& currencyPrice, bool disabled);
    void set3DBall(const std::string& ballId);  // turns in place of the flat picture
    void set3DBallActive(bool isActive);        // off while another window covers it

    static void describe(Fields<PurchaseBallsItemController>& f);

private:
    Ref<WebImage> ballImage;
    Ref<UIBall3D> ball3D;
    Ref<Label> numBallsLabel;
    Ref<PriceLabel> purchaseCostLabel;
    bool has3DBall = false;
};

}
