/*
 * Runs the pins page of the golf bag: the choice of pins, which it hands to pinSelectController,
 * and the player's mastery pin beside it. afterLoad sets up the choice and then listens for
 * changes, each of which renews only the part it concerns. The mastery pin is read from the
 * player's data on each redraw, and its button goes through the same gate as the other ways to
 * course mastery.
 */
#include "features/equipment/pins/BagInventoryPinController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BagInventoryPinController> bagInventoryPinControllerClass("BagInventoryPinController");

void BagInventoryPinController::describe(Fields<BagInventoryPinController>& f) {
    using C = BagInventoryPinController;
    f.inherit<UIView>();
    // The mode is optional, while the other fields are expected to be bound.
    f.optional("gameMode", &C::gameMode);
    f("pinSelectController", &C::pinSelectController);
    f("masteryPinImage", &C::masteryPinImage), f("masteryPinBackground", &C::masteryPinBackground);
    f("masteryProgressBar", &C::masteryProgressBar), f("masteryProgressBarLabel", &C::masteryProgressBarLabel);
    f("masteryPinGrowl", &C::masteryPinGrowl);
    f.method("onMasteryPinButton", &C::onMasteryPinButton);
}

// The page is kept while the bag is open, and loads each time that the player turns to it.
void BagInventoryPinController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "GOLF_BAG"}, {"WHAT", "PINS"}});
    UIView::beginLoad(loadPromise, data, restoreState);
}

void BagInventoryPinController::afterLoad() {
    // Any stands for no restriction and is passed on as an empty optional; any other mode limits
    // the choice to itself.
    const bool isForOne = gameMode != PinSelectController::GameModeRequired::Any;
    pinSelectController->show(nullptr, {}, isForOne ? std::optional(gameMode) : std::nullopt);
    UIView::afterLoad();
    hear<CourseMasteryUserDataUpdatedEvent>(this,
                                            [this](const CourseMasteryUserDataUpdatedEvent&) { showMasteryPin(); });
    // A change in the inventory can alter both the equipped pins and the list to choose from,
    // whereas a selection alters only what is equipped.
    hear<InventoryPinUpdatedEvent>(this, [this](const InventoryPinUpdatedEvent&) {
        pinSelectController->updateEquippedPins();
        pinSelectController->updateActiveList();
    });
    hear<InventoryPinSelectedEvent>(
        this, [this](const InventoryPinSelectedEvent&) { pinSelectController->updateEquippedPins(); });
    // The player may have seen or claimed something on the mastery screen when it closes.
    auto& hidden = UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide;
    // afterLoad runs again each time the page is turned to, so the old subscription goes first;
    // otherwise they would pile up and redraw the pin several times per popup.
    hidden.unsubscribe(this);
    hidden.subscribe(this, [this](UIView*) { showMasteryPin(); });
}

// Ring, background and label all take the same tier, so they can't disagree within one redraw.
void BagInventoryPinController::showMasteryPin() {
    const CourseMasteryUserData& mastery = *player().courseMastery;
    const CourseMasteryTier tier = mastery.masteryPinTier;
    showMasteryRing(*masteryPinImage, *masteryProgressBar, tier, mastery.percentageCompleted);
    masteryPinBackground->setResourceImageDefaultOnFail(CourseMasteryServiceApi::getMasteryPinBackgroundPath(tier));
    masteryProgressBarLabel->setText(CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier));
    masteryPinGrowl->setActive(hasMasteryNews());
}

void BagInventoryPinController::onMasteryPinButton() { openCourseMastery(); }

}
