/*
 * Fetches rankings over the connection and remembers how far the player has climbed. The queries
 * run a command and unwrap its result into a promise, the lists all through ask(). Apart from
 * them, the constructor listens for places that arrive as sideband data; getClimb() reads what was
 * gathered, and forgetClimb() must follow once the player was told, or the same climb is reported
 * again.
 */
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/leaderboards/PlaceBefore.h"
#include "features/social/FriendServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class LeaderboardService final : public Object, public LeaderboardServiceApi {
public:
    // Each match tells two places: that before it, and that behind it.
    LeaderboardService() : connection(getService<ConnectionServiceApi>()) {
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            if (!event.sidebandData || !event.sidebandData->updatedLeaderboardEntry) return;
            const auto& own = event.sidebandData->updatedLeaderboardEntry->userEntry;
            // A larger number is a lower place, so max keeps the worst. Places 50, 40 and 45 leave
            // rankBefore 50 and rank 45, a climb of 5. rank is set first because max reads the new
            // one.
            if (own) rank = own->rank, rankBefore = std::max(rankBefore, rank);
        });
    }

    Promise<UserLeaderboardRecord> getUserLeaderboardEntry() override {
        return connection.runCommand<GetUserLeaderboardEntryCommand>().then(
            this, [](const GetUserLeaderboardEntryCommand::Result& result) { return result.record; });
    }

    Promise<Entries> getTopLeaderboardEntries() override {
        return getLeaderboardEntriesRange(1, NUM_TOP_LEADERBOARD_ENTRIES);
    }
    Promise<Entries> getLeaderboardEntriesRange(int minRank, int maxRank) override {
        return ask<GetLeaderboardEntriesRangeCommand>({minRank, maxRank});
    }
    Promise<Entries> getLocalLeaderboardEntries() override {
        return ask<GetLocalLeaderboardEntriesCommand>({NUM_ENTRIES_ABOVE, NUM_ENTRIES_BELOW});
    }
    Promise<Entries> getFriendsLeaderboardEntries() override {
        const auto ids = getService<FriendServiceApi>().getFriendUserIds();
        // Uses the friends known at this moment; an empty list is sent as well.
        return ask<GetFriendsLeaderboardEntriesCommand>({{ids.begin(), ids.end()}});
    }

    // Works on a copy: takes the match's gains off the player's entry, sorts again and returns the
    // index from 0. A lost match with trophies of -8 adds 8 back. Throws std::invalid_argument
    // when userId is not in the list.
    int calculatePreviousFriendsIndex(const Entries& friendsLeaderboard, const std::string& userId, int trophies,
                                      int wins, int losses) const override {
        return placeBefore(friendsLeaderboard, userId, "userId not found in friends leaderboard",
                           [&](LeaderboardEntry& entry) {
                               entry.rowData.trophies -= trophies;
                               entry.rowData.wins -= wins;
                               entry.rowData.losses -= losses;
                           });
    }

    // Nothing before the first place is told, nor right after forgetClimb(), since no rank is
    // below a rankBefore of 0.
    std::optional<LeaderboardClimb> getClimb() const override {
        return rank < rankBefore ? std::optional(LeaderboardClimb{rank, rankBefore - rank}) : std::nullopt;
    }

    void forgetClimb() override { rankBefore = 0; }

private:
    // Command must have LeaderboardEntriesResult as its Result, as the callback takes no other.
    template <class Command>
    Promise<Entries> ask(const typename Command::Params& params) {
        return connection.runCommand<Command>(params).then(
            this, [](const LeaderboardEntriesResult& result) { return result.entries; });
    }

    ConnectionServiceApi& connection;
    int rankBefore = 0;  // the lowest since the player was told
    int rank = 0;
};

}

std::shared_ptr<LeaderboardServiceApi> makeLeaderboardService() { return std::make_shared<LeaderboardService>(); }

}
