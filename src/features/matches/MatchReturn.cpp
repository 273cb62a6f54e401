/*
 * Joins the player's entry to a match, the news that it has started and a time limit into one
 * promise. Whichever of start, failed entry or time-out comes first settles it; the others then
 * find it no longer pending and change nothing.
 */
#include "features/matches/MatchReturn.h"

#include "core/Failures.h"
#include "core/tasks/TaskManager.h"
#include "features/matches/MatchServiceApi.h"

namespace Game {

static constexpr float longestWaitForMatch = 10;  // seconds, until the server has told how it stands

Promise<FlowManager::GameModeLaunchData> modeOfMatch(const Promise<std::shared_ptr<const MatchInfo>>& joined,
                                                     FlowManager::GameModeLaunchData its) {
    Promise<FlowManager::GameModeLaunchData> mode("the mode of a match");
    const auto listener = std::make_shared<Object>();
    joined
        .then(detached([mode, listener, its](const std::shared_ptr<const MatchInfo>& match) {
            EventHub::instance()->subscribe<MatchSessionUpdatedEvent>(
                listener.get(), [mode, its, id = match->id](const MatchSessionUpdatedEvent& event) {
                    const bool hasStarted =
                        event.matchSession->matchInfo->id == id && event.matchSession->log.last<MatchStartedEvent>();
                    if (hasStarted && mode.isPending()) mode.resolve(its);
                });
        }))
        .catchError(detached([mode](const Failure& failure) { mode.rejectIfPending(failure); }));
    // The time counts from the call, not from the entry: joining that takes 4 seconds leaves 6 for
    // the start. This callback also holds the listener, which the subscription has only as a raw
    // pointer.
    AutoPromiseTimer::instance()->WaitFor(longestWaitForMatch).then(detached([mode, listener] {
        mode.rejectIfPending(NonFatalException("The server tells nothing of the match"));
    }));
    return mode;
}

}
