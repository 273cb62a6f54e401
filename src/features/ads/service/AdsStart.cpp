/*
 * Registers the ads services and the banner manager as one feature, and gives the film service its
 * providers in the order in which it will ask them.
 */
#include "app/FeatureStart.h"
#include "features/ads/boards/BannerAds.h"
#include "features/ads/service/AdvertisingService.h"
#include "features/ads/service/AdvertisingServiceDummyProvider.h"
#include "features/ads/service/AdvertisingServiceTarnWickProvider.h"
#include "features/ads/service/WatchAndEarnService.h"

namespace Game {

const Feature adsFeature("ads", [](FeatureStart& game) {
    game.addService<AdvertisingServiceApi>([] {
        auto films = std::make_shared<AdvertisingService>();
        World& world = World::current();
        // Must come before the real provider: the first one that supports reward films is chosen.
        if (world.part<DebugButtons>().areOn) films->registerProvider(world.part<AdvertisingServiceDummyProvider>());
        films->registerProvider(AdvertisingServiceTarnWickProvider::instance().postCreationInitialize());
        return films;
    });
    game.addService<WatchAndEarnServiceApi, WatchAndEarnService>();
    game.addManager<BannerAdsManager>();
});

}
