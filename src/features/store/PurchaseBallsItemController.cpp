/*
 * Fills the tile of one pack with its quantity, price and ball. `disabled` chooses between the
 * turning ball and a flat picture; both are switched every time, so `setData` can be called again
 * with another pack.
 */
#include "features/store/PurchaseBallsItemController.h"

#include "core/text/NumberExtensions.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<PurchaseBallsItemController> purchaseBallsClass("PurchaseBallsItemController");

void PurchaseBallsItemController::describe(Fields<PurchaseBallsItemController>& f) {
    f("purchaseButton", &PurchaseBallsItemController::purchaseButton);
    f("ballImage", &PurchaseBallsItemController::ballImage);
    f("ball3D", &PurchaseBallsItemController::ball3D), f("turning", &PurchaseBallsItemController::turning);
    f("numBallsLabel", &PurchaseBallsItemController::numBallsLabel);
    f("purchaseCostLabel", &PurchaseBallsItemController::purchaseCostLabel);
}

void PurchaseBallsItemController::setData(const std::string& ballId, int quantity, const CurrencyPrice& currencyPrice,
                                          bool disabled) {
    numBallsLabel->setText(toText(quantity, NumberFormat::Thousands));
    purchaseCostLabel->setCosts({currencyPrice});
    purchaseButton->setInteractable(!disabled);
    // Includes inactive nodes, because the ball or the picture may still be hidden from the last
    // call and is shown only below. Passing `disabled` also takes the grey away again.
    for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) graphic->setGreyed(disabled);
    turning->setActive(!disabled);
    ballImage->node().setActive(disabled);
    if (disabled)
        GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get());
    else
        ball3D->setBall(ballId);
}

}
