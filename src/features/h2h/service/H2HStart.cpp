#include "app/FeatureStart.h"
#include "assets/BlueprintPaths.h"
#include "core/tasks/AutoPromiseTimer.h"
#include "features/h2h/service/H2HService.h"
#include "features/h2h/service/MatchService.h"

namespace Game {

static constexpr float longestWaitForMatch = 10;  // seconds, until the server has told how it stands

// The way back into the match that the player has left: none, or the mode to play it in.
static Promise<BootSteps::GameMode> findActiveMatch() {
    using Mode = Promise<BootSteps::GameMode>;
    const auto user = getService<UserServiceApi>().getUser();
    if (!user || !user->h2hUserData || !user->h2hUserData->activeMatch) return Mode::resolved(std::nullopt);
    Mode mode;
    const auto listener = std::make_shared<Object>();
    getService<H2HServiceApi>()
        .resumeMatch()
        .then(detached([mode, listener](const std::shared_ptr<const MatchInfo>& match) {
            EventHub::instance()->subscribe<H2HMatchSessionUpdatedEvent>(
                listener.get(),
                [mode](const H2HMatchSessionUpdatedEvent& event) {
                    const bool hasStarted = std::ranges::any_of(event.matchEvents, [](auto& each) {
                        return dynamic_cast<const MatchStartedEvent*>(each.get());
                    });
                    if (hasStarted && mode.isPending())
                        mode.resolve(FlowManager::GameModeLaunchData{
                            .blueprintPath = BlueprintPaths::H2HSimultaneousGameMode});
                },
                [id = match->id](const H2HMatchSessionUpdatedEvent& event) {
                    return event.matchSession && event.matchSession->matchInfo->id == id;
                });
        }))
        .catchError(detached([mode](const Failure& failure) {
            if (mode.isPending()) mode.reject(failure);
        }));
    AutoPromiseTimer::instance()->WaitFor(longestWaitForMatch).then(detached([mode, listener] {
        if (mode.isPending()) mode.reject(NonFatalException("The server tells nothing of the match"));
    }));
    return mode;
}

void FeatureStart::h2h() {
    services.registerService<MatchServiceApi>(std::make_shared<MatchService>());
    services.registerService<H2HServiceApi>(std::make_shared<H2HService>());
    steps.activeMatches.push_back(findActiveMatch);
}

}
