#include "features/leaderboards/league/LeagueService.h"

#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/leaderboards/PlaceBefore.h"
#include "features/leaderboards/league/LeagueCommands.h"

namespace Game {

LeagueService::LeagueService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    connection.serverProxy()->topic<LeagueTopic>().subscribe<LeagueProcessingCompletedMessage>(
        this, [this](const LeagueProcessingCompletedMessage&) { processed.resolveIfPending(); });
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { gameData = event.globalGameData; });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (!event.sidebandData || !event.sidebandData->leagueUserData) return;
        const auto user = users.getUser();
        const auto word = [](bool isTrue) { return isTrue ? "'True'" : "'False'"; };
        CrashManager::leaveBreadcrumb(std::string("LeagueService:handleSidebandData user!=null ") +
                                      word(user != nullptr) + " user.leagueUserData!=null " +
                                      word(user && user->leagueUserData) + " userService!=null 'True'");
        if (user) user->leagueUserData = event.sidebandData->leagueUserData;
    });
}

Promise<LeagueLeaderboard> LeagueService::getLeagueLeaderboard(const std::string& leagueId) {
    return connection.runCommand<GetLeagueLeaderboardCommand>({leagueId})
        .then(this, [](const GetLeagueLeaderboardCommand::Result& result) { return result.leaderboard; });
}

const std::vector<LeagueDivisionDefn>& LeagueService::getLeagueDivisions() const {
    static const std::vector<LeagueDivisionDefn> none;
    return gameData ? gameData->leagueDivisions : none;
}

const LeagueDivisionDefn& LeagueService::getDivisionById(int divisionId) const {
    const auto& all = getLeagueDivisions();
    const auto found = std::ranges::find(all, divisionId, &LeagueDivisionDefn::id);
    if (found == all.end()) throw std::out_of_range("There is no division " + std::to_string(divisionId));
    return *found;
}

int LeagueService::getDivisionIndex(const LeagueDivisionDefn& division) const {
    const auto& all = getLeagueDivisions();
    const auto found = std::ranges::find_if(all, [&](const LeagueDivisionDefn& each) { return &each == &division; });
    return found == all.end() ? -1 : int(found - all.begin());
}

Map<int, BagType> LeagueService::getMysteryBagsForRanks(int divisionId) const {
    Map<int, BagType> bags;
    int rank = 0;
    for (const auto& reward : getDivisionById(divisionId).rewards)
        for (int i = 0; i < reward.max; ++i) bags[++rank] = reward.bagType;
    return bags;
}

int LeagueService::calculatePreviousRank(const LeagueLeaderboard& leaderboard, const std::string& userId,
                                         int coinsAdded, int gamesPlayed) const {
    return 1 + placeBefore(leaderboard.entries, userId, "userId not found in league leaderboard",
                           [&](LeagueLeaderboardEntry& entry) {
                               entry.coins -= coinsAdded;
                               entry.gamesPlayed -= gamesPlayed;
                           });
}

}
