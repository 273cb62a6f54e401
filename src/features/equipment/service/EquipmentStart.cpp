#include "account/LoginManager.h"
#include "app/FeatureStart.h"
#include "assets/BlueprintPaths.h"
#include "features/equipment/BallTemplates.h"
#include "features/equipment/service/CourseMasteryService.h"
#include "features/equipment/service/InventoryService.h"
#include "features/equipment/service/PinNotices.h"
#include "features/equipment/service/PinService.h"

namespace Game {

void FeatureStart::equipment() {
    managers.addSceneBehaviour<BallTemplates>();
    managers.addSceneBehaviour<PinNotices>();
    menu.notices.push_back({.name = "pins",
                            .needs = MenuEntries::Notice::Needs::Screen,
                            .isWaiting = [] { return PinNotices::instance()->isWaiting(); },
                            .showNext = [] { return PinNotices::instance()->showNext(); }});
    auto inventory = std::make_shared<InventoryService>();
    services.registerService<InventoryServiceApi>(inventory);
    if (auto* login = LoginManager::instance()) login->completesWhen([inventory] { return inventory->isValid(); });
    services.registerService<CourseMasteryServiceApi>(std::make_shared<CourseMasteryService>());
    services.registerService<PinServiceApi>(std::make_shared<PinService>());
    menu.tabs.push_back({.place = MenuEntries::TabPlace::Bag,
                         .icon = "icons/bag",
                         .text = "menu.bag",
                         .screen = BlueprintPaths::BagInventoryScreen,
                         .menu = "GOLF_BAG",
                         .badge = "GolfBagBadgeController"});
    menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint = "Components/CourseMasteryToaster"});
}

}
