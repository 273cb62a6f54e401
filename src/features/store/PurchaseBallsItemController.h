#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/PriceLabel.h"
#include "play/ui/PanelApis.h"

namespace Game {

// One pack of a ball: how many balls it holds, and what it costs. The blueprint is Components/PurchaseBallsItem. The
// window around it decides what its button does.
class PurchaseBallsItemController : public Component {
public:
    Ref<Button> purchaseButton;

    // The ball turns. A disabled pack is grey, still, and cannot be pressed.
    void setData(const std::string& ballId, int quantity, const CurrencyPrice& currencyPrice, bool disabled);

    static void describe(Fields<PurchaseBallsItemController>& f);

private:
    Ref<WebImage> ballImage;
    Ref<SpinBallApi> ball3D;
    Ref<Node> turning;
    Ref<Label> numBallsLabel;
    Ref<PriceLabel> purchaseCostLabel;
};

}
