#include "app/FeatureStart.h"
#include "core/AnalyticsServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/service/H2HService.h"
#include "features/matches/MatchReturn.h"
#include "net/services/MaintenanceService.h"
#include "presentation/PlayParts.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr int firstTour = 1;

using Mode = FlowManager::GameModeLaunchData;

// Whoever gives up waiting for a match gives up the match too, also one that is only found later: nobody would play it,
// and it would keep the player from every other one.
static Promise<Mode> modeOf(const H2HServiceApi::JoinedMatch& joined) {
    const auto mode = modeOfMatch(joined, {.blueprintPath = h2hSimultaneousGameMode});
    mode.catchError(detached([joined](const Failure&) -> Mode {
        getService<H2HServiceApi>().cancelMatch();
        joined
            .then([](const std::shared_ptr<const MatchInfo>&) { getService<H2HServiceApi>().sendForfeitMatchAction(); })
            .orTold();
        return {};
    }));
    return mode;
}

// Finds the way back into the match that the player has left, if there is one.
static Promise<BootSteps::GameMode> findActiveMatch() {
    if (!player().h2hUserData->activeMatch) return Promise<BootSteps::GameMode>::resolved(std::nullopt);
    return modeOf(getService<H2HServiceApi>().resumeMatch()).then(detached([](const Mode& mode) {
        return BootSteps::GameMode(mode);
    }));
}

// A player who has just learned to play gets the first match at once.
static Promise<Mode> joinFirstMatch() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* tour = gameData ? gameData->h2hConfig.get(firstTour) : nullptr;
    if (!tour) return Promise<Mode>::rejected(NonFatalException("There is no first tour"));
    return modeOf(getService<H2HServiceApi>().joinMatch(*tour, CurrencyType::Virtual, false));
}

// Opens the tours, with the mode selection behind them.
static Promise<> openTours(const InAppLinks::Parts&) {
    return FlowManager::instance()->loadFrontEndScreen(modeSelectScreen).then([] {
        AnalyticsUtils::post("enter-menu", {{"MENU", "H2H"}});
        return loadWindow(tourSelectionScreen).then([](const Ref<UIView>&) {});
    });
}

const Feature h2hFeature("h2h", [](FeatureStart& game) {
    game.addService<H2HServiceApi, H2HService>();
    game.steps.activeMatches.push_back(findActiveMatch);
    game.steps.firstMatch = joinFirstMatch;
    game.links.add("h2h", {"modes", openTours});
    // True for the match's results, too: by then, the player's document has forgotten the match.
    World::current().part<LiveMatch>().isPlayed = [] { return PlayParts::isPlaying(GameModeKind::HeadToHead); };
});
}
