/*
 * Answers questions about leagues from three sources: commands to the server for a league's table,
 * the latest global game data for divisions and rewards, and messages that arrive unasked. The
 * constructor subscribes to those messages, and its handlers fill the state that the getters read.
 * Until the first game data arrives, the list of divisions is empty and looking up a division by
 * id throws.
 */
#include "account/UserServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/leaderboards/PlaceBefore.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class LeagueService final : public Object, public LeagueServiceApi {
public:
    LeagueService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        // The message may come more than once; the first one settles the promise and later ones
        // change nothing.
        connection.serverProxy()->topic<LeagueTopic>().subscribe<LeagueProcessingCompletedMessage>(
            this, [this](const LeagueProcessingCompletedMessage&) { processed.resolveIfPending(); });
        EventHub::instance()->subscribe<GlobalGameDataEvent>(
            this, [this](const GlobalGameDataEvent& event) { gameData = event.globalGameData; });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            // An update without league data leaves what the user already has untouched.
            if (!event.sidebandData || !event.sidebandData->leagueUserData) return;
            const auto user = users.getUser();
            const auto word = [](bool isTrue) { return isTrue ? "'True'" : "'False'"; };
            CrashManager::leaveBreadcrumb(std::string("LeagueService:handleSidebandData user!=null ") +
                                          word(user != nullptr) + " user.leagueUserData!=null " +
                                          word(user && user->leagueUserData) + " userService!=null 'True'");
            if (user) user->leagueUserData = event.sidebandData->leagueUserData;
        });
    }

    // Failures are not handled here: they are left to the caller, who attaches a catchError.
    Promise<LeagueLeaderboard> getLeagueLeaderboard(const std::string& leagueId) override {
        return connection.runCommand<GetLeagueLeaderboardCommand>({leagueId})
            .then(this, [](const GetLeagueLeaderboardCommand::Result& result) { return result.leaderboard; });
    }

    Promise<> initialLeagueProcessingCompletedPromise() const override { return processed; }
    int getMaxDivisions() const override { return 13; }  // whatever the game data lists

    const std::vector<LeagueDivisionDefn>& getLeagueDivisions() const override {
        // Static, because the method returns a reference, which must stay valid when there is no
        // game data to point into.
        static const std::vector<LeagueDivisionDefn> none;
        return gameData ? gameData->leagueDivisions : none;
    }

    // Throws for an unknown id, so callers must check or be sure of it. The reference points into
    // the game data's own list, which is what getDivisionIndex needs.
    const LeagueDivisionDefn& getDivisionById(int divisionId) const override {
        const auto& all = getLeagueDivisions();
        const auto found = std::ranges::find(all, divisionId, &LeagueDivisionDefn::id);
        if (found == all.end()) throw std::out_of_range("There is no division " + std::to_string(divisionId));
        return *found;
    }

    int getDivisionIndex(const LeagueDivisionDefn& division) const override {
        const auto& all = getLeagueDivisions();
        // Compares addresses, not ids: a copy of a division gives -1 even if its content is the
        // same.
        const auto found =
            std::ranges::find_if(all, [&](const LeagueDivisionDefn& each) { return &each == &division; });
        return found == all.end() ? -1 : int(found - all.begin());
    }

    // Each reward covers the next `max` ranks after the one before it. With max values of 1, 2 and
    // 3, rank 1 gets the first bag, ranks 2 and 3 the second, and ranks 4 to 6 the third. Lower
    // places have no entry in the map.
    Map<int, BagType> getMysteryBagsForRanks(int divisionId) const override {
        Map<int, BagType> bags;
        int rank = 0;
        for (const auto& reward : getDivisionById(divisionId).rewards)
            for (int i = 0; i < reward.max; ++i) bags[++rank] = reward.bagType;
        return bags;
    }

    int calculatePreviousRank(const LeagueLeaderboard& leaderboard, const std::string& userId, int coinsAdded,
                              int gamesPlayed) const override {
        // Takes the last gains back from the player's entry and sees where it would have stood:
        // 500 coins with 120 added count as 380. The 1 turns a place counted from 0 into a rank
        // counted from 1.
        return 1 + placeBefore(leaderboard.entries, userId, "userId not found in league leaderboard",
                               [&](LeagueLeaderboardEntry& entry) {
                                   entry.coins -= coinsAdded;
                                   entry.gamesPlayed -= gamesPlayed;
                               });
    }

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Unset until the first GlobalGameDataEvent, then replaced by each later one.
    GameData gameData;
    Promise<> processed{"the leagues that are over"};
};

}

std::shared_ptr<LeagueServiceApi> makeLeagueService() { return std::make_shared<LeagueService>(); }

}
