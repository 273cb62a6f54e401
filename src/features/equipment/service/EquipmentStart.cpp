/*
 * Hooks the equipment feature into the app: its managers and services, the bag's tab and screen, a
 * link to the pins, their notices and a widget. The services are given as functions that make
 * them, and the notices as callbacks.
 */
#include "account/LoginManager.h"
#include "app/FeatureStart.h"
#include "features/equipment/BallTemplates.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/mastery/PinNotices.h"
#include "features/equipment/service/InventoryService.h"

namespace Game {

// The bag lies behind the window, which has no page of its own.
static Promise<> openPins(const InAppLinks::Parts&) {
    // While the feature is still locked, the link ends at once as a success, so the player sees
    // neither a window nor an error.
    if (!passesSchool(QSchoolUnlock::CourseMastery)) return Promise<>::resolved();
    return World::current().part<InAppLinks>().openInside("bag").then(openCourseMastery);
}

const Feature equipmentFeature("equipment", [](FeatureStart& game) {
    game.addManager<BallTemplates>();
    game.addManager<PinNotices>();
    // Both callbacks fetch PinNotices when they are called, so the manager added above must exist
    // by then.
    game.menu.notices.push_back({.name = "pins",
                                 .needs = MenuEntries::Notice::Needs::Screen,
                                 .isWaiting = [] { return PinNotices::instance()->isWaiting(); },
                                 .showNext = [] { return PinNotices::instance()->showNext(); }});
    game.addService<InventoryServiceApi>([] {
        // Makes the login wait for the inventory. The condition looks the service up when it is
        // asked, because the object is created only on the next line.
        LoginManager::instance()->completesWhen([] { return getService<InventoryServiceApi>().isValid(); });
        return std::make_shared<InventoryService>();
    });
    game.addService<CourseMasteryServiceApi>(makeCourseMasteryService);
    game.addService<PinServiceApi>(makePinService);
    game.menu.tabs.push_back({.place = MenuEntries::TabPlace::Bag,
                              .icon = "icons/bag",
                              .text = "menu.bag",
                              .screen = bagInventoryScreen,
                              .menu = "GOLF_BAG",
                              .badge = "GolfBagBadgeController"});
    game.links.addScreen("bag", bagInventoryScreen);
    game.links.add("pins", {"pins", openPins});
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint = "Components/CourseMasteryToaster"});
});
}
