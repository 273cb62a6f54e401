/*
 * Declares the service that fetches ranking entries as promises and keeps the player's latest and
 * lowest place for the climb. The top list is just a range that starts at rank 1.
 */
#pragma once
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class LeaderboardService final : public Object, public LeaderboardServiceApi {
public:
    LeaderboardService();
    Promise<UserLeaderboardRecord> getUserLeaderboardEntry() override;
    Promise<Entries> getTopLeaderboardEntries() override {
        return getLeaderboardEntriesRange(1, NUM_TOP_LEADERBOARD_ENTRIES);
    }
    Promise<Entries> getLeaderboardEntriesRange(int minRank, int maxRank) override;
    Promise<Entries> getLocalLeaderboardEntries() override;
    Promise<Entries> getFriendsLeaderboardEntries() override;
    // The last three numbers are what the match brought, not the player's totals.
    int calculatePreviousFriendsIndex(const Entries& friendsLeaderboard, const std::string& userId, int trophies,
                                      int wins, int losses) const override;
    std::optional<LeaderboardClimb> getClimb() const override;
    // Zero stands for no place, since ranks start at 1; the next climb is counted afresh.
    void forgetClimb() override { rankBefore = 0; }

private:
    template <class Command>
    Promise<Entries> ask(const typename Command::Params& params);
    ConnectionServiceApi& connection;
    int rankBefore = 0;  // the lowest since the player was told
    int rank = 0;
};

}
