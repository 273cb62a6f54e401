#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "models/RewardGrants.h"

namespace Game {

// Something about the player's cups has changed; a new subscriber hears it once.
struct UserCrestalCupUpdatedEvent : EventHubEvent {
    std::shared_ptr<const CrestalCupUserData> crestalCupUserData;  // null for a player who was never in a cup
};

// The tables of one cohort: of the whole cup and of its two parts.
struct CrestalCupLeaderboard {
    struct Entry {
        struct TournamentEntry {  // a tournament that has brought points
            std::string tournamentId, name, displayName, imageUrl;
            int stageIndex = 0, numStages = 1;
            int rank = 0, tournamentScore = 0, tiebreakerPoints = 0;
            int tournamentCrestalCupPoints = 0;
            static void describe(Fields<TournamentEntry>& f);
        };
        std::string userId;
        std::optional<int> crestalCupRank, tournamentRank, battleRank;  // without points there is none
        std::optional<int> crestalCupScore, tournamentScore, battleScore;
        static void describe(Fields<Entry>& f);
    };
    // In the order of their places. An empty slot is a player of whom the server has said nothing.
    using Entries = std::vector<std::optional<Entry>>;
    Entries topCrestalCupPlayers, userLocalCrestalCupPlayers;  // the best, and those around one of them
    Entries topTournamentPlayers, userLocalTournamentPlayers;
    Entries topBattlePlayers, userLocalBattlePlayers;
};

// What somebody has done in the two parts of a cup.
struct CrestalCupTournamentTrophies {
    std::string crestalCupId;
    std::optional<int> crestalCupTournamentRank, crestalCupTournamentScore;
    CrestalCupBracket bracket{};
    std::vector<CrestalCupLeaderboard::Entry::TournamentEntry> tournamentEntries;
    static void describe(Fields<CrestalCupTournamentTrophies>& f);
};
struct CrestalCupBattleTrophies {
    std::string crestalCupId;
    std::optional<int> crestalCupBattleRank, crestalCupBattleScore, totalBattles;
    CrestalCupBracket bracket{};
    std::int64_t firstPlaceFinishes = 0, topTenFinishes = 0, tiebreakerScore = 0;
    double avgZCPoints = 0, avgFinishPosition = 0, avgBattlesPerDay = 0, avgScore = 0;
    static void describe(Fields<CrestalCupBattleTrophies>& f);
};
struct CrestalCupRewards {
    BagRewardPreview bagRewardPreview;
    std::string rewardTableHash;
    static void describe(Fields<CrestalCupRewards>& f);
};

class CrestalCupServiceApi {
public:
    virtual ~CrestalCupServiceApi() = default;
    // Each of these asks the server anew.
    virtual Promise<CrestalCupLeaderboard> getCrestalCupLeaderboard(const std::string& crestalCupInstanceId,
                                                                    const std::string& userId) = 0;
    virtual Promise<CrestalCupTournamentTrophies> getCrestalCupTournamentTrophies(
        const std::string& userId, const std::string& crestalCupInstanceId) = 0;
    virtual Promise<CrestalCupBattleTrophies> getCrestalCupBattleTrophies(const std::string& userId,
                                                                          const std::string& crestalCupInstanceId) = 0;
    virtual Promise<CrestalCupRewards> getCrestalCupRewards(const std::string& crestalCupId,
                                                            CrestalCupBracket bracket) = 0;

    // The latest cup that is over and has something to claim; null when there is none.
    virtual const CrestalCupEntry* getNextCrestalCupEntryToDisplay() const = 0;
    // The first waiting grant that belongs to one of these rewards. With `checkForBagType` it is null when that grant
    // has no bag.
    virtual std::shared_ptr<CrestalCupRewardGrant> getPendingRewardGrant(const std::vector<std::int64_t>& rewardDefnIds,
                                                                         bool checkForBagType) const = 0;
};
std::shared_ptr<CrestalCupServiceApi> makeCrestalCupService();

}
