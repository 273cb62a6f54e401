#include "app/FeatureStart.h"
#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "features/h2h/service/H2HService.h"
#include "features/matches/MatchReturn.h"
#include "net/services/MaintenanceServiceApi.h"
#include "presentation/PlayParts.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr int firstTour = 1;

using Mode = FlowManager::GameModeLaunchData;

static Promise<Mode> modeOf(const H2HServiceApi::JoinedMatch& joined) {
    return modeOfMatch(joined, {.blueprintPath = BlueprintPaths::H2HSimultaneousGameMode});
}

// The way back into the match that the player has left, if there is one.
static Promise<BootSteps::GameMode> findActiveMatch() {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user || !user->h2hUserData || !user->h2hUserData->activeMatch)
        return Promise<BootSteps::GameMode>::resolved(std::nullopt);
    return modeOf(getService<H2HServiceApi>().resumeMatch()).then(detached([](const Mode& mode) {
        return BootSteps::GameMode(mode);
    }));
}

// Who has just learned to play finds his opponent at once.
static Promise<Mode> joinFirstMatch() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* tour = gameData ? gameData->h2hConfig.get(firstTour) : nullptr;
    if (!tour) return Promise<Mode>::rejected(NonFatalException("There is no first tour"));
    return modeOf(getService<H2HServiceApi>().joinMatch(*tour, CurrencyType::Virtual, false));
}

// To the tours, with the mode selection behind them.
static Promise<> openTours(const InAppLinks::Parts&) {
    return FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::ModeSelectScreen).then([] {
        AnalyticsUtils::post("enter-menu", {{"MENU", "H2H"}});
        return UIManager::instance()
            ->loadViewIntoLayer(BlueprintPaths::TourSelectionScreen, LayerType::Screen)
            .then([](const Ref<UIView>&) {});
    });
}

const Feature h2hFeature("h2h", [](FeatureStart& game) {
    game.addService<H2HServiceApi, H2HService>();
    game.steps.activeMatches.push_back(findActiveMatch);
    game.steps.firstMatch = joinFirstMatch;
    game.links.add("h2h", {"modes", openTours});
    // Its results, too: the player's document has forgotten the match by then.
    World::current().part<LiveMatch>().isPlayed = [] { return PlayParts::isPlaying(GameModeKind::HeadToHead); };
});
}
