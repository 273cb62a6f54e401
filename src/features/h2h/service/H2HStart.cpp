#include "app/FeatureStart.h"
#include "assets/BlueprintPaths.h"
#include "core/tasks/AutoPromiseTimer.h"
#include "features/h2h/service/H2HService.h"

namespace Game {

static constexpr float longestWaitForMatch = 10;  // seconds, until the server has told how it stands
static constexpr int firstTour = 1;

using Mode = FlowManager::GameModeLaunchData;

// The mode to play a match in, once the player is in it and the server has told how it stands.
static Promise<Mode> modeOf(const H2HServiceApi::JoinedMatch& joined) {
    Promise<Mode> mode("the mode of a match");
    const auto listener = std::make_shared<Object>();
    joined
        .then(detached([mode, listener](const std::shared_ptr<const MatchInfo>& match) {
            EventHub::instance()->subscribe<MatchSessionUpdatedEvent>(
                listener.get(), [mode, id = match->id](const MatchSessionUpdatedEvent& event) {
                    const bool hasStarted = event.matchSession->matchInfo->id == id &&
                                            event.matchSession->log.last<MatchStartedEvent>();
                    if (hasStarted && mode.isPending())
                        mode.resolve(Mode{.blueprintPath = BlueprintPaths::H2HSimultaneousGameMode});
                });
        }))
        .catchError(detached([mode](const Failure& failure) { mode.rejectIfPending(failure); }));
    AutoPromiseTimer::instance()->WaitFor(longestWaitForMatch).then(detached([mode, listener] {
        mode.rejectIfPending(NonFatalException("The server tells nothing of the match"));
    }));
    return mode;
}

// The way back into the match that the player has left, if there is one.
static Promise<BootSteps::GameMode> findActiveMatch() {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user || !user->h2hUserData || !user->h2hUserData->activeMatch)
        return Promise<BootSteps::GameMode>::resolved(std::nullopt);
    return modeOf(getService<H2HServiceApi>().resumeMatch())
        .then(detached([](const Mode& mode) { return BootSteps::GameMode(mode); }));
}

// Who has just learned to play finds his opponent at once.
static Promise<Mode> joinFirstMatch() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* tour = gameData ? gameData->h2hConfig.get(firstTour) : nullptr;
    if (!tour) return Promise<Mode>::rejected(NonFatalException("There is no first tour"));
    return modeOf(getService<H2HServiceApi>().joinMatch(*tour, CurrencyType::Virtual, false));
}

const Feature h2hFeature("h2h", [](FeatureStart& game) {
    game.addService<H2HServiceApi, H2HService>();
    game.steps.activeMatches.push_back(findActiveMatch);
    game.steps.firstMatch = joinFirstMatch;
});
}
