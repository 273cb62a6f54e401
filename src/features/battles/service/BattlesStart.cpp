/*
 * Registers battles with the game and adds their steps to the start. A player with an active match
 * is led back into it once the schedule has the battle; one who still waits for a match is led
 * back to the lobby before the menu. Both ways begin at the player's document, so it has to be
 * loaded first.
 */
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleMenu.h"
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/battles/service/BattleService.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/matches/MatchReturn.h"
#include "models/User.h"

namespace Game {

using GameMode = BootSteps::GameMode;

// Waits for the schedule, which comes a little later than the player's document.
static Promise<> scheduled(const std::string& battleId) {
    constexpr float longestWait = 10;  // seconds
    const Promise<> isThere("the schedule of battles");
    // The subscription gets a bare pointer. The timer's callback holds the shared one, which keeps
    // the listener alive after this function has returned.
    const auto listener = std::make_shared<Object>();
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(
        listener.get(), [isThere, battleId](const BattleScheduleUpdatedEvent& event) {
            // A schedule without this battle does not end the wait, as a later one may bring it.
            if (event.scheduledBattles && std::ranges::count(*event.scheduledBattles, battleId, &BattleInfo::id))
                isThere.resolveIfPending();
        });
    // The timer is not stopped when the schedule comes. It fires regardless, and rejectIfPending
    // then changes nothing.
    AutoPromiseTimer::instance()->WaitFor(longestWait).then(detached([isThere, listener] {
        isThere.rejectIfPending(NonFatalException("The player's battle is not scheduled"));
    }));
    return isThere;
}

// The way back into a battle that goes on with the player, if there is one. A player who is out, or whose battle cannot
// be loaded, comes home as always.
static Promise<GameMode> findActiveBattle() {
    const auto entry = getService<BattleServiceApi>().getCurrentActiveUserBattleEntry();
    if (!entry) return Promise<GameMode>::resolved(std::nullopt);
    const auto joined =
        scheduled(entry->battleId)
            .then(detached([id = entry->battleId] { return getService<BattleServiceApi>().playJoinedEvent(id); }))
            .then(detached([](const PlayBattleResult& result) { return result.matchInfo; }));
    // Joining comes before the check below, since whether the player is out or the match is
    // complete is read from the session.
    return modeOfMatch(joined, {.blueprintPath = battleGameMode, .loadingScreenPath = battleStageLoadingScreen})
        .then(detached([](const FlowManager::GameModeLaunchData& mode) {
            const auto battle = getService<BattleServiceApi>().getCurrentMatchSession();
            // An empty mode means that there is nothing to return to, just as when no entry was
            // found.
            return battle->isEliminated || battle->log.matchCompleteEvent() ? GameMode() : GameMode(mode);
        }));
}

// The way back into the lobby in which the player has waited: the battle would begin without them.
static Promise<> findLobby() {
    const auto& entries = player().battleUserData->activeEntries;
    // Neither a match ID nor an active match: the player has joined, but no match has been made
    // yet. The first such entry is taken.
    const auto waits = std::ranges::find_if(
        entries, [](auto& each) { return each.second.battleMatchId.empty() && !each.second.activeMatch; });
    if (waits == entries.end()) return Promise<>::resolved();
    return getService<BattleServiceApi>()
        .getBattleInfo(waits->first)
        .then(detached([division = waits->second.division](const BattleInfoPointer& battle) {
            if (battle->config->isComplete()) return Promise<>::resolved();
            return goToLobby({battle->config, division}).then([] {
                // Reaching the lobby rejects, while the early returns resolve. That is how the
                // caller can tell that the player was sent elsewhere.
                throw NonFatalException("The player is in the lobby of a battle");
            });
        }));
}

const Feature battlesFeature("battles", [](FeatureStart& game) {
    game.addService<BattleServiceApi, BattleService>();
    // Runs with the other features' searches for a match to return to.
    game.steps.activeMatches.push_back(findActiveBattle);
    game.links.addScreen("battles", battleHomeScreen, QSchoolUnlock::Battles);
    // The rewards are listed ahead of the lobby, because findLobby may lead the player away from
    // the menu.
    game.steps.beforeTheMenu.push_back({"battle rewards", [] { return BattleRewardsProcessor::processRewards(); }});
    game.steps.beforeTheMenu.push_back({.name = "a battle's lobby", .run = findLobby, .maySendElsewhere = true});
    addBattlesTo(game.menu);
});

}
