/*
 * Lets the game load and show ads by placement, with films from FilmService behind them. Preload()
 * and Show() ask for a film, and hear() turns the service's moments into onShown() and
 * onDismissed(), which, like onLoaded(), change the state, report the step and tell the game's
 * listener. Placements of one format share the rows that say which of them is loaded, showing and
 * last shown. Configurator starts the service and hands it the user and the data policy.
 */
#include "features/ads/film/Placement.h"

#include "core/Log.h"
#include "engine/world/World.h"

namespace Kx::Ads {

static constexpr const char* unknownNetwork = "UNKNOWN";

struct Placement::Rows {
    engine::Ref<Placement> loaded, showing, lastShown;
};
Placement::Rows& Placement::rows() const {
    struct All {
        Rows rewarded, interstitial;
    };
    auto& all = engine::World::current().part<All>();
    return Format == AdFormat::RewardedVideos ? all.rewarded : all.interstitial;
}

static FilmService& films() { return engine::World::current().part<FilmService>(); }
static FilmService::Format formatOf(const Placement& placement) {
    return placement.Format == AdFormat::RewardedVideos ? FilmService::Format::Rewarded
                                                        : FilmService::Format::Interstitial;
}

// The spelling of the mediator differs by format and goes into the reports as it stands.
Placement::Placement(AdFormat format, std::string name)
    : Format(format),
      MediatorName(format == AdFormat::RewardedVideos ? "ironSource" : "IronSource"),
      MediatorKey(std::move(name)) {
    hear();
}

// Calls the listener for this placement's format, if there is one.
template <class Video, class Interstitial>
static void tell(const Placement& placement, Video video, Interstitial interstitial) {
    auto& all = Configurator::current();
    if (placement.Format == AdFormat::RewardedVideos && all.rewardedVideos) video(*all.rewardedVideos);
    if (placement.Format == AdFormat::Interstitials && all.interstitials) interstitial(*all.interstitials);
}

// --- requests

bool Placement::Preload() {
    using enum PlacementState;
    // A repeated call starts nothing: it returns true while the film is loading or ready, and
    // false while it is shown.
    if (state == Loading || state == Ready || state == Showing) {
        LOG_INFO("Trying to Preload in a placement that is loaded or shown");
        return state != Showing;
    }
    state = Loading;
    EventReport::StartLoad(*this);
    // The service either has a film by now or it has not, so the result is known at once and the
    // listener is told before Preload() returns.
    const bool isThere = films().isAvailable();
    // Must come before onLoaded(), which may call Show(), and Show() refuses a placement that is
    // not in this row.
    if (isThere) rows().loaded = this;
    onLoaded(isThere, "");
    return isThere;
}

bool Placement::Show() {
    using enum PlacementState;
    if (state == RequestingShow || state == Showing) return true;
    // When two placements of a format have loaded, the later one holds the row, so Show() on the
    // earlier one returns false.
    if (state != Ready || rows().showing || rows().loaded.get() != this) return false;
    state = RequestingShow;
    // Set before the call, because films().show() can raise showFailed at once, and the handler
    // passes over a placement that is not in showing. The true below therefore means that a film
    // was asked for, not that it opened.
    rows().loaded = nullptr, rows().showing = this;
    films().show(formatOf(*this), MediatorKey);
    return true;
}

void Placement::ShowAsync(std::function<bool()> predicate) {
    // A ready placement shows without asking the predicate, which is for a film that still has to
    // load. An empty predicate stands for yes.
    if (IsReady()) {
        Show();
        return;
    }
    playOnSuccessPredicate = predicate ? std::move(predicate) : [] { return true; };
    Preload();
}

void Placement::Dispose() {
    if (std::exchange(isDisposed, true)) return;
    const auto* world = engine::World::currentOrNone();
    // The rest needs parts of the world, so it is skipped when there is no world or when it is
    // ending.
    if (!world || world->isEnding()) return;
    auto& moments = films().moments(formatOf(*this));
    moments.opened.unsubscribe(this), moments.closed.unsubscribe(this), moments.clicked.unsubscribe(this);
    moments.showFailed.unsubscribe(this), moments.rewarded.unsubscribe(this), moments.impression.unsubscribe(this);
    films().availabilityChanged.unsubscribe(this);
    for (auto* row : {&rows().loaded, &rows().showing, &rows().lastShown})
        if (row->get() == this) *row = nullptr;
}

// --- events

void Placement::hear() {
    auto& moments = films().moments(formatOf(*this));
    // Placements of one format hear the same moments, so a handler first has to check that the
    // film is its own.
    auto isShowing = [this] { return rows().showing.get() == this; };
    moments.opened.subscribe(this, [this, isShowing] {
        if (isShowing()) onShown(true, "");
    });
    moments.closed.subscribe(this, [this, isShowing] {
        if (!isShowing()) return;
        // lastShown is kept so that a reward that arrives after the close still finds its
        // placement.
        rows().showing = nullptr, rows().lastShown = this;
        onDismissed();
    });
    moments.showFailed.subscribe(this, [this, isShowing](const std::string& why) {
        if (!isShowing()) return;
        // Freed before the listener hears of the failure, so that a Show() from there is not
        // refused because of this film.
        rows().showing = nullptr;
        onShown(false, why);
    });
    moments.clicked.subscribe(this, [this, isShowing] {
        if (!isShowing() || state != PlacementState::Showing) return;
        EventReport::Click(*this);
        tell(
            *this, [this](auto& listener) { listener.OnRewardedVideoClicked(*this, unknownNetwork); },
            [this](auto& listener) { listener.OnInterstitialClicked(*this, unknownNetwork); });
    });
    // A reward also counts when it comes right after the film's end.
    moments.rewarded.subscribe(this, [this, isShowing](const std::string& currency, int amount) {
        if (!isShowing() && rows().lastShown.get() != this) return;
        // A late reward uses up lastShown, so a second one after the close is passed over.
        if (!isShowing()) rows().lastShown = nullptr;
        EventReport::Reward(*this);
        tell(
            *this, [&](auto& listener) { listener.OnRewardedVideoRewarded(*this, unknownNetwork, currency, amount); },
            [](auto&) {});
    });
    moments.impression.subscribe(this, [this, isShowing](const ImpressionData& data) {
        if (!isShowing()) return;
        tell(
            *this, [&](auto& listener) { listener.OnRewardedVideoImpressionRegistered(*this, data.adNetwork, data); },
            [&](auto& listener) { listener.OnInterstitialImpressionRegistered(*this, data.adNetwork, data); });
    });
    films().availabilityChanged.subscribe(this, [this] {
        // Just the last shown placement passes this on, or the listener would be told once for
        // each placement.
        if (rows().lastShown.get() != this) return;
        tell(
            *this, [this](auto& listener) { listener.OnAvailabilityChangedEvent(*this, unknownNetwork); },
            [](auto&) {});
    });
}

void Placement::onLoaded(bool success, const std::string& message) {
    state = success ? PlacementState::Ready : PlacementState::None;
    success ? EventReport::LoadSuccess(*this) : EventReport::LoadFailure(*this, message);
    tell(
        *this, [&](auto& listener) { listener.OnRewardedVideoLoaded(*this, unknownNetwork, success); },
        [&](auto& listener) { listener.OnInterstitialLoaded(*this, unknownNetwork, success); });
    // Taken out before it is used, and after a failed load too, so a predicate serves one load and
    // cannot start a show at a later one.
    const auto predicate = std::exchange(playOnSuccessPredicate, nullptr);
    if (success && predicate && predicate()) Show();
}

void Placement::onShown(bool success, const std::string& message) {
    state = success ? PlacementState::Showing : PlacementState::None;
    success ? EventReport::Show(*this) : EventReport::ShowFailure(*this, message);
    tell(
        *this, [&](auto& listener) { listener.OnRewardedVideoShown(*this, unknownNetwork, success); },
        [&](auto& listener) { listener.OnInterstitialShown(*this, unknownNetwork, success); });
}

void Placement::onDismissed() {
    // The film was closed before it opened, for instance with the back key while an interstitial's
    // hole was still loading. This counts as a failed show, so the reported step is "unavailable"
    // and not "dismiss".
    if (state == PlacementState::RequestingShow)
        return onShown(false, "Received Dismiss event while placement is Requesting Show");
    if (state != PlacementState::Showing) return;
    state = PlacementState::None;
    EventReport::Dismiss(*this);
    tell(
        *this, [this](auto& listener) { listener.OnRewardedVideoDismissed(*this, unknownNetwork); },
        [this](auto& listener) { listener.OnInterstitialDismissed(*this, unknownNetwork); });
}

// --- the library

Configurator& Configurator::current() { return engine::World::current().part<Configurator>(); }

bool Configurator::SetupIronSource(const std::string& appKey, const DataProtection& dataProtection) {
    SetDataProtectionPolicy(dataProtection);
    // The policy is renewed at each call, but the service starts once, with the first key; a later
    // key is passed over.
    if (!std::exchange(isInitialized, true)) films().start(appKey);
    return true;
}

void Configurator::SetDataProtectionPolicy(const DataProtection& dataProtection) {
    using enum DataProtection::Law;
    using engine::Json;
    policy = dataProtection;
    // Consent counts only under a law: with None this is false whatever consent says.
    const bool mayTell = policy.law != None && policy.consent;
    if (policy.law == GDPR) films().setPolicy(Json::object({{"gdpr_consent", policy.consent}}), mayTell);
    // do_not_sell is text and not a boolean. Without consent it is "true" and data_processing
    // holds "LDU"; with consent it is "false" and the list is empty.
    if (policy.law == CCPA)
        films().setPolicy(Json::object({{"do_not_sell", policy.consent ? "false" : "true"},
                                        {"data_processing", policy.consent ? Json::list() : Json::list({"LDU"})}}),
                          mayTell);
    if (policy.law == None) films().setPolicy(Json::object(), mayTell);
}

void Configurator::SetUserId(const std::string& id) {
    // A changed id is passed on and makes the service ask anew; the same id again does nothing.
    if (std::exchange(userId, id) != id) films().setUserId(id);
}

}
