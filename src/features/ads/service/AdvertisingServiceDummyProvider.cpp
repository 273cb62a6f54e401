/*
 * Plays a film as a mere timer: showRewardAd makes a promise, and end resolves it after 3 s with
 * the chosen result code, or earlier if a button on the local web page was pressed. The page is
 * answered on the server's thread and touches only the shared Choice, which the game polls while a
 * film runs. currentResult doubles as the sign that a film is running.
 */
#include "features/ads/service/AdvertisingServiceDummyProvider.h"

#include "features/ads/testers/WebServer.h"

namespace Game {

static constexpr Seconds pretendedFilm{3}, eachState{20}, eachLook{0.1};

struct AdvertisingServiceDummyProvider::Choice {
    std::mutex mutex;
    std::optional<AdResult::ResultCode> incomingResult;  // the first one that no film has taken yet

    std::string answer(const HttpRequest& request) {
        using enum AdResult::ResultCode;
        static constexpr std::pair<std::string_view, AdResult::ResultCode> words[] = {
            {"WATCH", USER_SEEN},
            {"CANCEL", USER_CANCELLED},
            {"CLICKTHROUGH", USER_CLICKED_THROUGH},
            {"ERROR", AD_ERROR}};
        std::lock_guard lock(mutex);
        std::string counts;
        std::string page =
            "<!doctype html><meta name=viewport content=\"width=device-width\"><title>Films</title>"
            "<h1>How does the film end?</h1>";
        for (const auto& [word, code] : words) {
            // The first press stays until a film takes it, and later ones are ignored: after
            // /CANCEL, a request for /WATCH still shows CANCEL as the one that counts. Other
            // addresses just show the page.
            if (request.url.ends_with("/" + std::string(word)) && !incomingResult) incomingResult = code;
            if (incomingResult == code) counts = word;
            page += "<p><a href=\"/" + std::string(word) + "\"><button>" + std::string(word) + "</button></a>";
        }
        if (counts.empty()) return page;
        return page + "<p><b>" + counts +
               "</b> ends the film that runs, or else the next one. Then you can choose again.";
    }
    std::optional<AdResult::ResultCode> take() {
        std::lock_guard lock(mutex);
        // Reads and empties in one step under the lock, so one press ends one film.
        return std::exchange(incomingResult, {});
    }
};

// Defined here because destroying the unique_ptr needs the complete WebServer, which the header
// only declares.
AdvertisingServiceDummyProvider::AdvertisingServiceDummyProvider() = default;
AdvertisingServiceDummyProvider::~AdvertisingServiceDummyProvider() = default;

Promise<AdResult> AdvertisingServiceDummyProvider::showRewardAd(const std::string& placement) {
    auto refused = [](const char* why) {
        return Promise<AdResult>::rejected(std::runtime_error(std::string("AdvertisingServiceDummyProvider: ") + why));
    };
    if (!adsAvailable) return refused("showRewardAd - Ads arent available yet, you cant call this!");
    if (currentResult) return refused("Trying to start a new video before previous one is done");
    placementName = placement;
    const Promise<AdResult> result = currentResult.emplace("a film that nobody sees");
    // resultCode is read when the film ends, so setReturn still affects a film that is already
    // running.
    film = callLater(this, pretendedFilm, [this] { end(resultCode); }).onRealTime();
    followPage();
    return result;
}

void AdvertisingServiceDummyProvider::end(AdResult::ResultCode code) {
    film.kill();
    looking.kill();
    // The promise and the name are taken out before resolving, so that whoever hears the result
    // finds no film running and can start the next one.
    if (const auto result = std::exchange(currentResult, {}))
        result->resolve(AdResult{std::exchange(placementName, {}), code});
}

void AdvertisingServiceDummyProvider::followPage() {
    if (!webServer) return;
    // Looks once and schedules the next look itself, every 0.1 s until the film ends. A press made
    // before the film began is found at the first look and wins over resultCode.
    looking = callLater(this, eachLook, [this] {
        if (const auto code = choice->take()) return end(*code);
        followPage();
    });
    looking.onRealTime();
}

std::string AdvertisingServiceDummyProvider::openPage() {
    const std::string here = "http://127.0.0.1:";
    if (!webServer) {
        choice = std::make_shared<Choice>();
        // The handler holds its own share of the Choice and does not capture the provider, so the
        // server's thread never reads the provider's members.
        const auto answer = [choice = choice](const HttpRequest& request) { return choice->answer(request); };
        try {
            webServer = std::make_unique<WebServer>(localUrl, answer);
        } catch (const std::runtime_error&) {  // another game has that port
            // Port 0 lets the system pick a free port, which is why the address returned below is
            // built from port().
            webServer = std::make_unique<WebServer>(here + "0/", answer);
        }
        webServer->Run();
    }
    return here + std::to_string(webServer->port()) + "/";
}

void AdvertisingServiceDummyProvider::release() {
    for (Tween* each : {&film, &looking, &toggling}) each->kill();
    // A running film is dropped without a result. What the testers set (isUsed, adsAvailable,
    // resultCode) is left as it is.
    currentResult.reset();
    placementName.clear();
    webServer.reset();
}

void AdvertisingServiceDummyProvider::setUsed(bool isInPlaceOfFilms) {
    isUsed = isInPlaceOfFilms;
    statusChanged();
}

bool AdvertisingServiceDummyProvider::setAdsAvailable(bool isAvailable) {
    const bool before = std::exchange(adsAvailable, isAvailable);
    statusChanged();
    return before;
}

void AdvertisingServiceDummyProvider::makeCallbacks() {
    if (toggling.isActive()) return;
    toggling = callLater(this, eachState, [this] {
        setAdsAvailable(!adsAvailable);
        // Empties the handle first, so that the isActive test at the top lets the next round be
        // scheduled from within this one.
        toggling = {};
        makeCallbacks();
    });
    toggling.onRealTime();
}

}
