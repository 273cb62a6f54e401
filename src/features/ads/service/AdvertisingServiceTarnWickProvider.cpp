/*
 * Plays rewarded films through the ads library and turns its callbacks into one promise per film.
 * showRewardAd preloads a placement, the answer leads to showLoaded, and the closing of the film
 * starts a short wait before resolveRewardedAd settles the result. A non-empty placementName marks
 * a film as running from the request until then. Whoever settles the film first empties
 * showAdPromise, so a later callback finds nothing to settle. After release,
 * postCreationInitialize has to run again before the next game uses the provider.
 */
#include "features/ads/service/AdvertisingServiceTarnWickProvider.h"

#include "analytics/Collector.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/text/NumberExtensions.h"
#include "engine/tween/Tween.h"
#include "presentation/audio/SoundManager.h"

namespace Game {

using Kx::Ads::Configurator;

static const std::string nameInMessages = "AdvertisingServiceTarnWickProvider: ";
static constexpr Seconds graceTime{0.25f};  // a reward that arrives right after the end counts

AdvertisingServiceTarnWickProvider& AdvertisingServiceTarnWickProvider::instance() {
    return World::current().part<AdvertisingServiceTarnWickProvider>();
}

AdvertisingServiceTarnWickProvider::AdvertisingServiceTarnWickProvider() {
    try {
        auto& library = Configurator::current();
        // Starts without a data protection policy; setThirdPartyAdvertisingPolicy sets one once
        // the user is known. An exception from the library is logged and goes no further, so the
        // provider exists all the same.
        const bool isSetUp =
            library.SetupIronSource(World::current().part<CollectorKeys>().films, Kx::Ads::NoDataProtection());
        LOG_INFO(nameInMessages + (isSetUp ? "is set up" : "could not be set up"));
        library.reportsEvents = true;
    } catch (const std::exception& exception) {
        LOG_ERROR(nameInMessages + exception.what());
        CrashManager::logNonFatalHandledException(Failure::current());
    }
}

// Members are destroyed in reverse order, which would take the promises before the placement.
// Resetting it here lets it go while everything the callbacks use still exists.
AdvertisingServiceTarnWickProvider::~AdvertisingServiceTarnWickProvider() { placement.reset(); }

AdvertisingServiceTarnWickProvider& AdvertisingServiceTarnWickProvider::postCreationInitialize() {
    Configurator::current().rewardedVideos = this;
    auto& films = World::current().part<FilmService>();
    films.beginAnew();
    // This runs at each start on the same object, so the former subscription has to go first, or
    // one change could be announced several times.
    films.availabilityChanged.unsubscribe(this);
    films.availabilityChanged.subscribe(this, [this] { statusChanged(); });
    return *this;
}

void AdvertisingServiceTarnWickProvider::release() {
    // The subscribers and promises belong to the game that ends; the promises are dropped without
    // an answer.
    statusChanged.clear();
    showAdPromise.reset(), placementLoadPromise.reset();
    placementName.clear();
    placement.reset();
    user = nullptr;
    // Gives the sound back if the restart came in the middle of a film.
    muteSounds(false);
}

// --- the player

void AdvertisingServiceTarnWickProvider::onHandleUserLoginEvent(const UserLoginEvent& event) {
    user = event.user;
    if (user) Configurator::current().SetUserId(user->id);
}

void AdvertisingServiceTarnWickProvider::setThirdPartyAdvertisingPolicy(bool consent) {
    // The laws that apply are read from the user, so a consent that comes before the login is not
    // passed on.
    if (!user) return;
    const auto& law = *user->targetedAdsConsentState;
    auto policy = Kx::Ads::NoDataProtection();
    if (law.requiresCCPAPolicy) policy = Kx::Ads::CCPADataProtection(consent);
    // Comes last so that GDPR wins when both laws apply. When neither does, the policy stays
    // NoDataProtection whatever the consent is.
    if (law.requiresGDPRPolicy) policy = Kx::Ads::GDPRDataProtection(consent);
    Configurator::current().SetDataProtectionPolicy(policy);
}

// --- a film

Promise<bool> AdvertisingServiceTarnWickProvider::isRewardAdAvailable(const std::string& name) {
    const auto& films = World::current().part<FilmService>();
    return Promise<bool>::resolved(films.isAvailable() && !films.isPlacementCapped(name));
}

Promise<AdResult> AdvertisingServiceTarnWickProvider::showRewardAd(const std::string& name) {
    // Also refuses during the 0.25 s after a film has closed, because the name is cleared only
    // when the result is settled.
    if (!placementName.empty())
        return Promise<AdResult>::rejected(
            std::runtime_error(nameInMessages + "Trying to start a new video before previous one is done"));
    // Forgets the reward of the former film, which would otherwise make this one count as seen.
    adRewarded.reset();
    placementName = name;
    placement = std::make_unique<Placement>(Kx::Ads::AdFormat::RewardedVideos, name);
    placement->EventReportingName = name;
    Kx::Ads::EventReport::RewardedVideosButtonPress(*placement);
    // Both promises are made first, because `Preload` answers before it returns.
    const Promise<AdResult> result = showAdPromise.emplace("film for " + name);
    placementLoadPromise.emplace("film for " + name)
        .then(this, [this](bool isLoaded) { showLoaded(isLoaded); })
        .catchError(this, [this](const Failure&) {
            fail("attempted to show placement '" + placementName + "' that was not loaded");
        });
    placement->Preload();
    // The local copy is needed: Preload can already have led to fail, which empties showAdPromise.
    return result;
}

void AdvertisingServiceTarnWickProvider::showLoaded(bool isLoaded) {
    const bool isReady = isLoaded && placement->IsReady();
    if (!isReady)
        return fail("Placement '" + placementName + "' is not ready to show. rejecting! loadResult=" +
                    (isLoaded ? "True" : "False") + " placement.IsReady=" + (placement->IsReady() ? "True" : "False"));
    // Muted before Show so that the game is silent when the film starts; fail undoes it if the
    // library refuses.
    muteSounds(true);
    if (!placement->Show()) fail("Placement '" + placementName + "' refuses to show");
}

void AdvertisingServiceTarnWickProvider::fail(const std::string& why) {
    muteSounds(false);
    // Cleared before the promise is rejected, so that whoever hears of the failure can ask for
    // another film.
    placementName.clear();
    if (const auto promise = std::exchange(showAdPromise, {})) promise->reject(NonFatalException(nameInMessages + why));
}

void AdvertisingServiceTarnWickProvider::muteSounds(bool isMuted) {
    // Acts only on a change, so several calls with false, as from handleClosed and then release,
    // restore the sound once.
    if (std::exchange(isSoundMuted, isMuted) == isMuted) return;
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    if (isMuted)
        sounds->muteMusic(), sounds->muteSFX();
    else
        sounds->restoreMutedMusic(), sounds->restoreMutedSFX();
}

// --- what the library tells

void AdvertisingServiceTarnWickProvider::OnRewardedVideoLoaded(Placement&, const std::string&, bool success) {
    if (!success) LOG_ERROR(nameInMessages + "Rewarded video failed to load.");
    // A failed load resolves with false instead of rejecting: showLoaded(false) then calls fail,
    // whose message says loadResult=False, and the caller's promise is rejected there.
    if (placementLoadPromise) placementLoadPromise->resolve(success);
}

// A film that could not be shown goes the way of a closed one. Its reward is cleared first, so the
// result is USER_CANCELLED, or REWARD_FOLLOWS if FilmService expects a reward.
void AdvertisingServiceTarnWickProvider::OnRewardedVideoShown(Placement&, const std::string&, bool success) {
    if (success) return;
    LOG_ERROR(nameInMessages + "Rewarded video failed to show.");
    adRewarded.reset();
    handleClosed();
}

void AdvertisingServiceTarnWickProvider::OnRewardedVideoRewarded(Placement&, const std::string&,
                                                                 const std::string& currency, int amount) {
    // Only noted here; the promise waits for the film to close.
    adRewarded = VideoRewardedItem{currency, amount};
}

void AdvertisingServiceTarnWickProvider::OnRewardedVideoDismissed(Placement&, const std::string&) { handleClosed(); }

void AdvertisingServiceTarnWickProvider::handleClosed() {
    muteSounds(false);
    // The reward may be reported before or after the closing. If the film closes at 10.00 s and
    // the reward comes at 10.10 s, the result settled at 10.25 s is still USER_SEEN.
    callLater(this, graceTime, [this] { resolveRewardedAd(); }).onRealTime();
}

void AdvertisingServiceTarnWickProvider::resolveRewardedAd() {
    placementName.clear();
    const auto promise = std::exchange(showAdPromise, {});
    // Happens when fail has already rejected the film or release has dropped it during the wait.
    // Past this line placement is set, since showRewardAd makes both and release drops both.
    if (!promise) return LOG_ERROR(nameInMessages + "Ad result either errored or resolved already.");
    if (adRewarded)
        Kx::Ads::EventReport::RewardedVideosRewardAttribution(*placement, adRewarded->currency, adRewarded->amount);
    using enum AdResult::ResultCode;
    const bool isOnItsWay = World::current().part<FilmService>().isRewardOnItsWay();
    // A reward in hand counts first. Without one, FilmService decides between a reward still to
    // come and a film that was broken off.
    promise->resolve(AdResult{"unknown", adRewarded ? USER_SEEN : isOnItsWay ? REWARD_FOLLOWS : USER_CANCELLED});
}

void AdvertisingServiceTarnWickProvider::OnRewardedVideoImpressionRegistered(Placement&, const std::string& network,
                                                                             const Kx::Ads::ImpressionData& data) {
    // The network fills both providerName and ad_source, and the ad unit both ad_unit and
    // ad_format. An impression without a revenue is sent with the value "0".
    AnalyticsUtils::post("ad-impression-revenue",
                         {{"providerName", network},
                          {"placement", data.placement},
                          {"precision", data.precision},
                          {"ad_unit", data.adUnit},
                          {"ad_platform", "ironSource"},
                          {"ad_source", network},
                          {"ad_unit_name", data.instanceName},
                          {"ad_format", data.adUnit},
                          {"currency", "USD"},
                          {"value", data.revenue ? toCulturalInvariantString(*data.revenue) : "0"}});
}

}
