#include "features/store/PurchaseBallsItemController.h"

#include "core/text/NumberExtensions.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<PurchaseBallsItemController> purchaseBallsClass("PurchaseBallsItemController");

void PurchaseBallsItemController::describe(Fields<PurchaseBallsItemController>& f) {
    f("purchaseButton", &PurchaseBallsItemController::purchaseButton);
    f("ballImage", &PurchaseBallsItemController::ballImage);
    f("ball3D", &PurchaseBallsItemController::ball3D);
    f("numBallsLabel", &PurchaseBallsItemController::numBallsLabel);
    f("purchaseCostLabel", &PurchaseBallsItemController::purchaseCostLabel);
}

void PurchaseBallsItemController::setData(const std::string& ballId, int quantity, const CurrencyPrice& currencyPrice,
                                          bool disabled) {
    numBallsLabel->setText(toText(quantity, NumberFormat::Thousands));
    purchaseCostLabel->setCosts({currencyPrice});
    purchaseButton->setInteractable(!disabled);
    for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) graphic->setGreyed(disabled);
    if (!disabled) return set3DBall(ballId);
    has3DBall = false;
    ball3D->node().setActive(false);
    ballImage->node().setActive(true);
    (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get());
}

void PurchaseBallsItemController::set3DBall(const std::string& ballId) {
    has3DBall = true;
    ballImage->node().setActive(false);
    ball3D->node().setActive(true);
    ball3D->setBall(ballId);
}

void PurchaseBallsItemController::set3DBallActive(bool isActive) {
    if (has3DBall) ball3D->node().setActive(isActive);
}

}
