#include "account/LoginManager.h"
#include "app/FeatureStart.h"
#include "features/store/service/MysteryBoxService.h"
#include "features/store/service/PromoCodeService.h"
#include "features/store/service/RewardService.h"
#include "features/store/service/StoreReminders.h"
#include "features/store/service/StoreService.h"

namespace Game {

void FeatureStart::store() {
    services.registerService<StoreServiceApi>(std::make_shared<StoreService>());
    services.registerService<RewardServiceApi>(std::make_shared<RewardService>());
    services.registerService<MysteryBoxServiceApi>(std::make_shared<MysteryBoxService>());
    services.registerService<PromoCodeServiceApi>(std::make_shared<PromoCodeService>());
    menu.reminders.push_back({.name = "bags", .rank = 1, .list = bagReminders});
    menu.reminders.push_back({.name = "pin chest", .rank = 3, .list = pinChestReminders});
    menu.reminders.push_back({.name = "offers", .rank = 9, .list = offerReminders});
    LoginManager::instance()->completesWhen([] { return !getService<StoreServiceApi>().getStoreItems().empty(); });
}

}
