/*
 * Fills in the name and picture of a pack of coins or gems; the name's node is switched off when
 * titleOf gives no text, and the picture's path is built from the dashed store item id.
 */
#include "features/store/shop/StoreCurrencyController.h"

#include "features/store/shop/OfferPart.h"

namespace Game {

static const ComponentClass<StoreCurrencyController> storeCurrencyClass("StoreCurrencyController");

void StoreCurrencyController::describe(Fields<StoreCurrencyController>& f) {
    f("itemName", &StoreCurrencyController::itemName);
    f("itemImage", &StoreCurrencyController::itemImage);
}

void StoreCurrencyController::setItemDefn(const StoreItemDefn& item) {
    const std::string name = titleOf(item);
    itemName->node().setActive(!name.empty());
    itemName->setText(name);
    showPicture({.picture = "Images/store/" + dashed(item.storeItemId)}, *itemImage);
}

}
