/*
 * Turns the testers' requests into commands for the server. Plain requests go through run, which
 * drops the reply; resetUser and the two toggles of a match act on what comes back, and the
 * practice pin goes through the tournament service instead. The connection is looked up once, when
 * the service is made, and the other services at the moment they are needed.
 */
#include "debug/DebugService.h"

#include "account/AuthServiceApi.h"
#include "account/UserCommands.h"
#include "account/UserServiceApi.h"
#include "app/ReloadManager.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/battles/ScheduleBattle.h"
#include "features/h2h/MatchDebugOptions.h"
#include "features/leaderboards/SetStandings.h"
#include "features/social/ResetFriendData.h"
#include "features/store/FakeReward.h"
#include "features/tournaments/TournamentRatingHistory.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "presentation/audio/SoundManager.h"

namespace Game {

// The connection service has to exist before this one is made, because the reference can't be set
// later.
DebugService::DebugService() : connectionService(getService<ConnectionServiceApi>()) {
    registerCommand<GetFacebookAuthTokenCommand>();
}

// The player's data on this device belong to an account that has ended, so they are reset too.
Promise<bool> DebugService::resetUser() {
    return connectionService.runCommand<ResetUserCommand>().then([] {
        const auto user = getService<UserServiceApi>().getUser();
        // Asked after the reply and before the first reset: without a user or the permission,
        // nothing on the device changes and the caller gets false.
        if (!user || !user->hasPermission(UserPermission::SUPERUSER)) return false;
        if (auto* sounds = SoundManager::instance()) sounds->resetUserSettings();
        getService<AuthServiceApi>().resetAuthState();
        // Comes last, because the old account's sign-in has to be gone when the game starts anew.
        ReloadManager::reloadNextFrame("a tester begins as a new player");
        return true;
    });
}

// The time is taken at the call, so the line tells when it was written and not when it arrived.
Promise<> DebugService::serverLog(const std::string& message) { return run<LogCommand>({message, TimeUtil::now()}); }

// The braces fill the command's Params by position, here and in the calls below, so the values
// have to stand in the order of its fields.
Promise<> DebugService::setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount) {
    return run<SetUserValueCommand>({valueType, subType, amount});
}
Promise<> DebugService::fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) {
    return run<FakeRewardCommand>({valueType, subType, amount});
}
Promise<> DebugService::setLeagueProgress(int coinsEarned, int gamesPlayed) {
    return run<SetLeagueProgressDebugCommand>({coinsEarned, gamesPlayed});
}
Promise<> DebugService::scheduleBattleCommand(int secsUntilStart) {
    return run<ScheduleBattleCommand>({secsUntilStart});
}
Promise<> DebugService::resetFriendData() { return run<ResetFriendDataCommand>(); }
Promise<> DebugService::setTournamentRatingHistory(DivisionType division, const std::vector<float>& finalPercentiles) {
    return run<SetTournamentRatingHistoryCommand>({division, finalPercentiles});
}
// A rank without a value is passed on as such and doesn't become 0.
Promise<> DebugService::setCrestalCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) {
    return run<SetCrestalCupRanksCommand>({tourRank, battleRank});
}
Promise<> DebugService::endCrestalCup() { return run<EndCrestalCupCommand>(); }

// A reply can arrive well and still carry a failure. Throwing inside then rejects the caller's
// promise with the server's message; otherwise the toggle would look done.
static bool slowPlayOf(const SetH2HMatchDebugOptionsCommand::Result& result) {
    if (result.exception) throw std::runtime_error(result.exception->message);
    return result.cpuSlowPlayEnabled;
}
// Uses slowPlayOf for its check alone. The second step drops the bool, which says nothing about
// holing out.
Promise<> DebugService::toggleH2HDebugForceCpuHoleOut(const std::string& matchId) {
    using Command = SetH2HMatchDebugOptionsCommand;
    return connectionService.runCommand<Command>(Command::Params{matchId}.forceCpuHoleOutNextShot())
        .then(slowPlayOf)
        .then([](bool) {});
}
Promise<bool> DebugService::toggleH2HDebugCpuSlowPlay(const std::string& matchId) {
    using Command = SetH2HMatchDebugOptionsCommand;
    return connectionService.runCommand<Command>(Command::Params{matchId}.toggleEnableCpuSlowPlay()).then(slowPlayOf);
}

Promise<> DebugService::cancelPracticePin() { return getService<TournamentServiceApi>().sendPracticePinAction(false); }
Promise<> DebugService::usePracticePin() { return getService<TournamentServiceApi>().sendPracticePinAction(true); }

// Looks for the service at each call, so it may run before there is one. No promise goes back, so
// the caller doesn't learn whether the line arrived.
void DebugServiceApi::logInfo(const std::string& info) {
    if (auto* service = serviceIfAny<DebugServiceApi>()) service->serverLog(info).ifPossible();
}

}
