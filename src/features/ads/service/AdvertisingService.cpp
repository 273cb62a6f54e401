/*
 * Passes questions about films to the first provider that supports the kind asked for, and hands
 * login, consent and release to every registered provider, so the order of registration decides
 * who plays. The constructor subscribes before there is a provider; its handlers walk the list
 * anew at each event and so reach those registered later. A provider may need the user to apply a
 * consent, so the login has to be heard first.
 */
#include "features/ads/service/AdvertisingService.h"

#include "core/Failures.h"
#include "core/events/Hear.h"
#include "features/ads/film/FilmService.h"
#include "net/PeriodicPing.h"
#include "physics/course/CourseManager.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

AdvertisingService::AdvertisingService() {
    hear<TargetAdsConsentStateUpdatedEvent>(this, [this](const TargetAdsConsentStateUpdatedEvent& event) {
        setAdvertisingGDPRPermission(event.targetedAdsAllowed);
    });
    hear<UserLoginEvent>(this, [this](const UserLoginEvent& event) {
        for (auto* provider : providers) provider->onHandleUserLoginEvent(event);
    });
    hear<PeriodicPingEvent>(this, [](const PeriodicPingEvent&) { World::current().part<FilmService>().tick(); });
    hear<CourseManager::HoleLoadedEvent>(this, [](const CourseManager::HoleLoadedEvent&) {
        if (const auto* settings = GolfGameSettings::instance())
            World::current().part<PlayedHoles>().add(settings->currentCourseAssetName + " " +
                                                     std::to_string(settings->currentHoleNumber));
    });
}

Promise<AdResult> AdvertisingService::showRewardAd(const std::string& placement) {
    for (auto* provider : providers)
        if (provider->supportsRewardAds()) return provider->showRewardAd(placement);
    return Promise<AdResult>::rejected(std::runtime_error("Could not find a watch to earn provider."));
}

Promise<bool> AdvertisingService::isRewardAdReady(const std::string& placement) {
    // Chooses by the same test as showRewardAd, so the answer comes from the provider that would
    // play the film.
    for (auto* provider : providers)
        if (provider->supportsRewardAds()) return provider->isRewardAdAvailable(placement);
    return Promise<bool>::resolved(false);
}

Promise<bool> AdvertisingService::isViewAdReady(const std::string& placement) {
    for (auto* provider : providers)
        if (provider->supportsViewAds()) return provider->isViewAdAvailable(placement);
    return Promise<bool>::resolved(false);
}

bool AdvertisingService::validate() {
    // all_of is true for an empty list, hence the separate test that there is a provider.
    return !providers.empty() && std::ranges::all_of(providers, [](auto* provider) { return provider->validate(); });
}

void AdvertisingService::registerCallback(Object* owner, std::function<void()> callback) {
    // Reaches only the providers registered so far, so subscribe after the registrations.
    for (auto* provider : providers) provider->statusChanged.subscribe(owner, callback);
}

void AdvertisingService::registerProvider(AdvertisingServiceProviderApi& provider) {
    const std::string name = provider.getName();
    if (std::ranges::any_of(providers, [&name](auto* each) { return each->getName() == name; }))
        throw std::logic_error("Provider " + name + " already registered!");
    providers.push_back(&provider);
}

void AdvertisingService::setAdvertisingGDPRPermission(bool allowed) {
    for (auto* provider : providers) provider->setThirdPartyAdvertisingPolicy(allowed);
}

void AdvertisingService::destroy() {
    // The providers belong to the world, so they are told to let go but are not deleted. With the
    // list empty, showRewardAd rejects and the readiness questions resolve to false.
    for (auto* provider : providers) provider->release();
    providers.clear();
}

}
