#include "features/leaderboards/leaderboards/LeaderboardService.h"

#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/leaderboards/PlaceBefore.h"
#include "features/social/FriendServiceApi.h"

namespace Game {

// Each match tells two places: that before it, and that behind it.
LeaderboardService::LeaderboardService() : connection(getService<ConnectionServiceApi>()) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (!event.sidebandData || !event.sidebandData->updatedLeaderboardEntry) return;
        const auto& own = event.sidebandData->updatedLeaderboardEntry->userEntry;
        if (own) rank = own->rank, rankBefore = std::max(rankBefore, rank);
    });
}

std::optional<LeaderboardClimb> LeaderboardService::getClimb() const {
    return rank < rankBefore ? std::optional(LeaderboardClimb{rank, rankBefore - rank}) : std::nullopt;
}

template <class Command>
Promise<LeaderboardServiceApi::Entries> LeaderboardService::ask(const typename Command::Params& params) {
    return connection.runCommand<Command>(params).then(
        this, [](const LeaderboardEntriesResult& result) { return result.entries; });
}

Promise<UserLeaderboardRecord> LeaderboardService::getUserLeaderboardEntry() {
    return connection.runCommand<GetUserLeaderboardEntryCommand>().then(
        this, [](const GetUserLeaderboardEntryCommand::Result& result) { return result.record; });
}
Promise<LeaderboardServiceApi::Entries> LeaderboardService::getLeaderboardEntriesRange(int minRank, int maxRank) {
    return ask<GetLeaderboardEntriesRangeCommand>({minRank, maxRank});
}
Promise<LeaderboardServiceApi::Entries> LeaderboardService::getLocalLeaderboardEntries() {
    return ask<GetLocalLeaderboardEntriesCommand>({NUM_ENTRIES_ABOVE, NUM_ENTRIES_BELOW});
}
Promise<LeaderboardServiceApi::Entries> LeaderboardService::getFriendsLeaderboardEntries() {
    const auto ids = getService<FriendServiceApi>().getFriendUserIds();
    return ask<GetFriendsLeaderboardEntriesCommand>({{ids.begin(), ids.end()}});
}

int LeaderboardService::calculatePreviousFriendsIndex(const Entries& friendsLeaderboard, const std::string& userId,
                                                      int trophies, int wins, int losses) const {
    return placeBefore(friendsLeaderboard, userId, "userId not found in friends leaderboard",
                       [&](LeaderboardEntry& entry) {
                           entry.rowData.trophies -= trophies;
                           entry.rowData.wins -= wins;
                           entry.rowData.losses -= losses;
                       });
}

}
